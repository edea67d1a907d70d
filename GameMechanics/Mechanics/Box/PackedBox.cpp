#include "GameMechanics/Mechanics/Box/PackedBox.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/UserActions/CoverCardAction.h"
#include "Utility/Log.h"

CARD_EFFECT(PackedBox, PackedBox)

static CardEffectSettings SettingsOfBox(CardEffectType type, const CardEffectSettings& packed) {
    auto settings = CardEffectSettings::CreateDefaultSettings(type);
    settings.BoxEffectSettings = packed.BoxEffectSettings;
    return settings;
}

PackedBox::PackedBox(CardEffectSettings& settings, Card& card, CardEffectType inside)
    : CoverCardEffect(settings, card),
      _boxSettings(SettingsOfBox(inside, settings)),
      BoxCardEffect(static_cast<::BoxCardEffect&>(*CardEffectFactory::CreateEffect(_boxSettings, card))) {}

bool PackedBox::IsActive() const { return BaseCardEffect::IsActive() && MyCard->InTable() && (IsPacked() || BoxCardEffect.IsActive()); }

std::string PackedBox::Describe() const { return Compose(IsPacked() ? "packed, " : "unpacked, ", BoxCardEffect.Describe()); }

// Doesn't initialise the box inside. So this box starts open or closed exactly as the level file says, never at random.
void PackedBox::OnInitialized() {
    if (MySettings.isRandomColor)
        MySettings.CardFiltersList.CardFilters = {MyCard->Controller.RandomnessProvider.GetRandomFilter(MySettings.RandomCardFilterType)};
}

bool PackedBox::CanPlayOnCard(Card& card) { return CardUtil::IsWildcardOrMatching(card, MySettings.CardFiltersList); }

void PackedBox::ChangeOwner(Card& newOwner) {
    CoverCardEffect::ChangeOwner(newOwner);
    BoxCardEffect.ChangeOwner(newOwner);
}

void PackedBox::Reactivate() {
    CoverCardEffect::Reactivate();
    BoxCardEffect.Reactivate();
}

void PackedBox::Deactivate() {
    CoverCardEffect::Deactivate();
    BoxCardEffect.Deactivate();
}

// The box doesn't count the move that unwraps it.
void PackedBox::OnUserAction(BaseUserAction& action) {
    if (IsPacked())
        return;

    auto* cardAction = action.AsCardAction();
    bool isOnThisCard = cardAction && &cardAction->BaseCard == MyCard;
    auto* coverAction = isOnThisCard ? dynamic_cast<CoverCardAction*>(cardAction) : nullptr;
    bool hasUnwrappedBox = coverAction && &coverAction->SourceEffect == this;
    if (!hasUnwrappedBox)
        BoxCardEffect.OnUserAction(action);
}

void PackedBox::OnBuyWildcard(BuyWildcardAction& action) {
    if (!IsPacked())
        BoxCardEffect.OnBuyWildcard(action);
}

// Returns a fault for the designer of the level, or an empty text. But a wrapping with several layers is no fault: corrects the settings of
// the level, so that it can be played.
std::string PackedBox::ValidateWrapping(const CardEffectSettings& settings, std::string_view errorName, std::string_view filterName) {
    if (settings.Parameter > 1) {
        LogError(Compose(errorName, " parameter was bigger than 1, overriding..."));
        const_cast<CardEffectSettings&>(settings).Parameter = 1;
    }

    if (settings.isRandomColor) {
        bool isKnown = settings.RandomCardFilterType == RandomCardFilterType::RandomColor ||
                       settings.RandomCardFilterType == RandomCardFilterType::RandomSuit;
        return isKnown ? "" : "Not supported color rigged type!";
    }
    return settings.CardFiltersList.CardFilters.empty() ? Compose("Card Filter not set for ", filterName) : "";
}

std::string PackedBox::Validate(const CardEffectSettings& settings, const LevelSettingsInput& level, const CardSettingsInfo& owner) {
    if (auto fault = ValidateWrapping(settings, "Packed box", "PackedBox"); !fault.empty())
        return fault;
    if (owner.ContainsEffect(CardEffectType::Box))
        return "Can not have Packed Box and Box on same card!";
    return ::BoxCardEffect::Validate(settings, level, owner);
}
