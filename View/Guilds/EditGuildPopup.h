#pragma once

#include "Engine/Text/InputField.h"
#include "Records/Guilds/GuildInfo.h"
#include "View/Guilds/GuildAdmission.h"
#include "View/Popup/Popup.h"

// Lets the leader change the description of the team and who may join. The name and the emblem can't be changed.
class EditGuildPopup : public Popup {
public:
    Ref<Label> guildName;
    Ref<AtlasImage> logoImage;
    Ref<InputField> descriptionInputField;
    Ref<GuildAdmission> admission;

    static Ref<EditGuildPopup> Show(std::shared_ptr<GuildInfo> guildInfo);  // changes guildInfo if the player saves

private:
    void OnClose() override { descriptionInputField->Leave(); }
    void OnSaveClicked();

    std::shared_ptr<GuildInfo> _guildInfo;
};
