#include "GameMechanics/Mechanics/MailBox/MailBox.h"

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/MailBox/MailBoxIngredientCardEffect.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/TableElements/TableElementFactory.h"
#include "Utility/Log.h"

TABLE_ELEMENT(Mailbox, MailBox, MailBoxSettings)

// Returns whether this is a letter for this mailbox. In a level with two mailboxes, the letters of one can have a colour as their seal, and
// those of the other a suit.
bool MailBox::IsMine(const BaseCardEffect& ingredient) const {
    auto& letter = ingredient.MySettings;
    if (letter.EffectType != CardEffectType::MailBoxIngredient || letter.MailBoxIngredientType != SettingsInfo.Ingredient)
        return false;

    auto& seal = letter.CardFiltersList.CardFilters.front();
    return SettingsInfo.CardFilterType == RandomCardFilterType::RandomColor ? seal.IsColorFilter() : seal.IsSuitFilter();
}

// Puts letters onto random cards. The mailbox leaves the table when the player has sent all letters back.
void MailBox::OnInitialized() {
    PlaceMyCardEffects(SettingsInfo.Amount, EffectGiver::Mailbox);
    CollectingElement::OnInitialized();
}

BaseCardEffect& MailBox::CreateIngredientCardEffect(Card& card) {
    auto& settings = Controller.Make<CardEffectSettings>(CardEffectSettings::CreateDefaultSettings(CardEffectType::MailBoxIngredient));
    settings.MailBoxIngredientType = SettingsInfo.Ingredient;
    settings.CardFiltersList.CardFilters = {Controller.RandomnessProvider.GetRandomFilter(SettingsInfo.CardFilterType)};
    return Controller.Make<MailBoxIngredientCardEffect>(settings, card);
}

std::string MailBoxSettings::Validate(const LevelSettingsInput&) const {
    if (Amount <= 0)
        return Compose("Invalid amount for Mailbox (", Amount, ")");
    return Ingredient == MailBoxIngredientType::Mail ? std::string() : Compose("Invalid Ingredient (", NameOf(Ingredient), ")");
}
