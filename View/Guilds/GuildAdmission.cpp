#include "View/Guilds/GuildAdmission.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Guilds/GuildsModel.h"
#include "Model/Progression/ProgressionModel.h"
#include "Utility/Log.h"
#include "Utility/Text/StringExtensions.h"
#include "View/Common/Toast.h"

#include <algorithm>
#include <iterator>

COMPONENT(GuildAdmission, Component, guildTypeLabel, requiredLevelLabel, OnGuildTypeLeftArrowClick, OnGuildTypeRightArrowClicked,
          OnRequiredLevelArrowLeftClick, OnRequiredLevelRightArrowClick)

void GuildAdmission::OnCreated() {
    UpdateGuildTypeLabel();
    UpdateRequiredLevel();
}

void GuildAdmission::SetFrom(const GuildInfo& guild) {
    auto known = std::find(std::begin(GuildTypes), std::end(GuildTypes), guild.guildType);
    _guildTypeIndex = known == std::end(GuildTypes) ? 0 : static_cast<int>(known - std::begin(GuildTypes));
    _requiredLevel = guild.requiredLevel;
    OnCreated();
}

void GuildAdmission::WriteTo(GuildInfo& guild) const {
    guild.guildType = GuildTypes[_guildTypeIndex];
    guild.requiredLevel = _requiredLevel;
}

void GuildAdmission::ChangeGuildType(int by) {
    constexpr int Count = std::size(GuildTypes);
    _guildTypeIndex = (_guildTypeIndex + by + Count) % Count;
    UpdateGuildTypeLabel();
}

void GuildAdmission::UpdateGuildTypeLabel() { guildTypeLabel->SetTerm(Compose("Guilds/guild_type_", GuildTypes[_guildTypeIndex])); }

void GuildAdmission::OnRequiredLevelArrowLeftClick() {
    if (_requiredLevel < GuildsModel::RequiredUserLevelIncrement)
        return;
    _requiredLevel -= GuildsModel::RequiredUserLevelIncrement;
    UpdateRequiredLevel();
}

// The required number of won levels can't be higher than the player's own.
void GuildAdmission::OnRequiredLevelRightArrowClick() {
    int32_t next = _requiredLevel + GuildsModel::RequiredUserLevelIncrement;
    if (next >= ProgressionModel::Instance().CurrentUserJourneyLevel())
        return Toast::Show(StringExtensions::SwapPlaceholders(Words::Translate("Guilds/required_level_toast"), {std::to_string(next)}));
    _requiredLevel = next;
    UpdateRequiredLevel();
}

void GuildAdmission::UpdateRequiredLevel() { requiredLevelLabel->SetText(std::to_string(_requiredLevel)); }
