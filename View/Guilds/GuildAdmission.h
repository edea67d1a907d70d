#pragma once

#include "Engine/Text/Label.h"

struct GuildInfo;

// Two settings with arrows: who may join a team, and from which level on.
class GuildAdmission : public Component {
public:
    Ref<Label> guildTypeLabel, requiredLevelLabel;

    void SetFrom(const GuildInfo& guild);
    void WriteTo(GuildInfo& guild) const;

private:
    void OnCreated() override;
    void OnGuildTypeLeftArrowClick() { ChangeGuildType(-1); }
    void OnGuildTypeRightArrowClicked() { ChangeGuildType(1); }
    void OnRequiredLevelArrowLeftClick();
    void OnRequiredLevelRightArrowClick();
    void ChangeGuildType(int by);
    void UpdateGuildTypeLabel();
    void UpdateRequiredLevel();

    int _guildTypeIndex = 0;
    int32_t _requiredLevel = 0;
};
