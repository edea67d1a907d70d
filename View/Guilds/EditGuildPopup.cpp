/*
 * Fills a form from a shared team record. Saving writes the form back into that same record, then
 * passes it to the model and closes the popup.
 */
#include "View/Guilds/EditGuildPopup.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Guilds/GuildsModel.h"
#include "Settings/VisualSettings.h"

COMPONENT(EditGuildPopup, Popup, guildName, logoImage, descriptionInputField, admission, OnSaveClicked)

// Fills the form with the team's present description and rules for joining.
Ref<EditGuildPopup> EditGuildPopup::Show(std::shared_ptr<GuildInfo> guildInfo) {
    auto popup = FromTemplate<EditGuildPopup>("UI/Popup/Guilds/EditGuildPopup");
    popup->guildName->SetText(guildInfo->name);
    popup->logoImage->SetSprite(VisualSettings::Instance().GetGuildEmblem(guildInfo->logo));
    // OnSaveClicked() reads this limit again when it cleans the text.
    popup->descriptionInputField->characterLimit = decltype(GuildInfo::description)::MaxLetters;
    popup->descriptionInputField->SetText(guildInfo->description);
    popup->admission->SetFrom(*guildInfo);
    // Moved last, because the lines above still read guildInfo, which is null after the move.
    popup->_guildInfo = std::move(guildInfo);
    return popup;
}

void EditGuildPopup::OnSaveClicked() {
    _guildInfo->description = CleanPlayersText(descriptionInputField->Text(), descriptionInputField->characterLimit);
    admission->WriteTo(*_guildInfo);
    GuildsModel::Instance().EditGuild(*_guildInfo);
    Close();
}
