#include "GameMechanics/Mechanics/Juicer/Juicer.h"

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Data/LevelSettings.h"
#include "GameMechanics/Mechanics/Juicer/JuiceIngredientCardEffect.h"
#include "GameMechanics/TableElements/TableElementFactory.h"
#include "Utility/Log.h"

TABLE_ELEMENT(Juicer, Juicer, JuicerSettings)

Juicer::Juicer(SolitaireEngine& engine, JuicerSettings& settings) : CollectingElement(engine, settings), SettingsInfo(settings) {
    _totalAmount = settings.Amount;
}

bool Juicer::IsMine(const BaseCardEffect& ingredient) const {
    return ingredient.EffectType() == CardEffectType::JuiceIngredient &&
           ingredient.MySettings.JuiceIngredientType == SettingsInfo.IngredientType;
}

// Puts fruit onto random cards. If isRandom is false, the level file has already put it there.
void Juicer::OnInitialized() {
    if (SettingsInfo.isRandom)
        PlaceMyCardEffects(SettingsInfo.Amount, EffectGiver::Juicer);
    CollectingElement::OnInitialized();
}

RotatedRect Juicer::CreateRotatedRect() const { return RotatedRect::Around(GetPosition(), Size, SettingsInfo.RotationInRadians()); }

BaseCardEffect& Juicer::CreateIngredientCardEffect(Card& card) {
    auto& settings = Controller.Make<CardEffectSettings>(CardEffectSettings::CreateDefaultSettings(CardEffectType::JuiceIngredient));
    settings.JuiceIngredientType = SettingsInfo.IngredientType;
    return Controller.Make<JuiceIngredientCardEffect>(settings, card);
}

namespace {
bool HasFruit(const CardSettingsInfo& card, JuiceIngredientType type) {
    for (auto& effect : card.EffectsList)
        if (effect.EffectType == CardEffectType::JuiceIngredient)
            return effect.JuiceIngredientType == type;
    return false;
}
}  // namespace

// Returns a fault for the designer of the level, or an empty text. If isRandom is true, the juicer puts its fruit onto random cards when
// the level starts. Otherwise the level file must have as much fruit of each kind as all juicers for it together need.
std::string JuicerSettings::Validate(const LevelSettingsInput& level) const {
    // Without isRandom, the juicer may need no fruit. Then it leaves the table when the level starts.
    if (Amount < 0 || (isRandom && Amount == 0))
        return "Amount must be greater than zero";
    if (isRandom)
        return {};

    int64_t fruits = 0;
    int64_t neededFruits = 0;
    for (auto& element : level.Board.allTableObjects) {
        if (element->ElementType == TableElementType::Card && HasFruit(static_cast<const CardSettingsInfo&>(*element), IngredientType))
            ++fruits;
        if (element->ElementType == TableElementType::Juicer) {
            auto& juicer = static_cast<const JuicerSettings&>(*element);
            if (juicer.IngredientType == IngredientType)
                neededFruits += juicer.Amount;
        }
    }
    if (fruits == neededFruits)
        return {};
    return Compose("Juicer does not have enough ingredients on the table! (", NameOf(IngredientType), " (", fruits, " / ", neededFruits,
                   ")");
}
