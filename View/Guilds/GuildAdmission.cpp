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

// Shows who may join this team. A type that this version of the game doesn't know is shown as the first one.
void GuildAdmission::SetFrom(const GuildInfo& guild) {
    auto type = std::find(std::begin(GuildTypes), std::end(GuildTypes), guild.guildType);
    bool isKnownType = type != std::end(GuildTypes);
    _guildTypeIndex = isKnownType ? static_cast<int>(type - std::begin(GuildTypes)) : 0;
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

// Requires more won levels of players who want to join the team, but not more than the player has won.
void GuildAdmission::OnRequiredLevelRightArrowClick() {
    int32_t nextLevel = _requiredLevel + GuildsModel::RequiredUserLevelIncrement;
    int32_t wonLevels = ProgressionModel::Instance().CurrentUserJourneyLevel() - 1;  // the current level isn't won yet
    if (nextLevel > wonLevels) {
        Toast::Show(StringExtensions::SwapPlaceholders(Words::Translate("Guilds/required_level_toast"), {std::to_string(nextLevel)}));
        return;
    }

    _requiredLevel = nextLevel;
    UpdateRequiredLevel();
}

void GuildAdmission::UpdateRequiredLevel() { requiredLevelLabel->SetText(std::to_string(_requiredLevel)); }
