#pragma once

#include "Engine/Text/InputField.h"
#include "Records/Guilds/GuildInfo.h"
#include "View/Guilds/GuildAdmission.h"
#include "View/Popup/Popup.h"

// What a leader can change about the team. Name and emblem stay.
class EditGuildPopup : public Popup {
public:
    Ref<Label> guildName;
    Ref<AtlasImage> logoImage;
    Ref<InputField> descriptionInputField;
    Ref<GuildAdmission> admission;

    static Ref<EditGuildPopup> Show(std::shared_ptr<GuildInfo> guildInfo);  // which is changed, if the player saves

private:
    void OnClose() override { descriptionInputField->Leave(); }
    void OnSaveClicked();

    std::shared_ptr<GuildInfo> _guildInfo;
};
