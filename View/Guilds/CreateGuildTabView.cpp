#include "View/Guilds/CreateGuildTabView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/Guilds/GuildsModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Payments/PaymentReason.h"
#include "Settings/GuildSettings.h"
#include "Settings/VisualSettings.h"
#include "Utility/Text/StringExtensions.h"
#include "View/Common/ShopUtil.h"
#include "View/Common/Toast.h"
#include "View/Guilds/ChooseEmblemPopup.h"
#include "View/Shop/ShopPopup.h"

COMPONENT(CreateGuildTabView, Component, nameInput, descriptionInput, emblemImage, admission, priceLabel, btnCreate, OnChooseEmblemClick,
          OnBtnCreateClicked)

void CreateGuildTabView::OnStarted() {
    nameInput->characterLimit = decltype(GuildInfo::name)::MaxLetters;
    descriptionInput->characterLimit = decltype(GuildInfo::description)::MaxLetters;
    emblemImage->SetSprite(VisualSettings::Instance().GetRandomEmblem());
    priceLabel->SetText(ShopUtil::GetCoinAmountLabel(GuildSettings::Instance().creationPrice));
}

void CreateGuildTabView::OnUpdate() { btnCreate->SetWaiting(GuildsModel::Instance().IsChangingGuild()); }

void CreateGuildTabView::OnChooseEmblemClick() { ChooseEmblemPopup::Show({*this, &CreateGuildTabView::OnSelectedEmblem}); }

// Creates a team from what the player has entered. First checks that its name is long enough and allowed, and that the player has the coins
// for it.
void CreateGuildTabView::OnBtnCreateClicked() {
    std::string name(StringUtil::Trim(nameInput->Text()));
    if (StringUtil::CountLetters(name) < 3) {
        nameInput->Focus();
        Toast::ShowTerm("Guilds/create_tab_short_name_toast");
        return;
    }
    if (WalletModel::Instance().Coins() < GuildSettings::Instance().creationPrice) {
        ShopPopup::Show(PaymentReason::GuildCreation);
        return;
    }

    // If characters have to be removed, show the player what is left before using it.
    auto allowedName = CleanPlayersText(StringUtil::RemoveNonAlphanumericCharacters(name), nameInput->characterLimit);
    if (allowedName.size() < name.size()) {
        nameInput->SetText(allowedName);
        Toast::ShowTerm("change_name_bad_character", /*seconds=*/1);
        return;
    }

    GuildInfo guild{.name = name,
                    .description = CleanPlayersText(descriptionInput->Text(), descriptionInput->characterLimit),
                    .logo = emblemImage->spriteName};
    admission->WriteTo(guild);
    GuildsModel::Instance().CreateGuild(std::move(guild));
}
