#include "GameMechanics/Mechanics/Bomb/BombCardEffect.h"

#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Bomb/BombExplodeUserAction.h"
#include "GameMechanics/SolitaireEngine.h"
#include "Utility/Log.h"

CARD_EFFECT(Bomb, BombCardEffect)

// Chooses the three cards that will replace this one when it explodes.
// Keep the order of these random draws: saved seeds must reproduce the same deal.
void BombCardEffect::OnInitialized() {
    auto& random = MyCard->Controller.RandomnessProvider;
    for (auto& card : CardsForSpawn)
        card = CreateSpawnCardSettingsInfo();
    random.Shuffle(CardsForSpawn);

    std::vector<CardRankInfo> deck;
    SuitHelper::AppendFullDeck(deck);
    random.Shuffle(deck);
    for (auto& card : CardsForSpawn) {
        card.RiggedCard = deck.back();
        deck.pop_back();
    }
}

CardSettingsInfo BombCardEffect::CreateSpawnCardSettingsInfo() const {
    constexpr float PossibleRotations[] = {-20, -15, -10, -25, 10, 15, 20, 25};
    auto settings = CardSettingsInfo::CreateDefaultSettings(CardType::Regular);
    settings.position = MyCard->SettingsInfo.position;
    settings.rotation = MyCard->SettingsInfo.rotation;
    settings.rotation.z += *MyCard->Controller.RandomnessProvider.GetRandom(PossibleRotations);
    return settings;
}

bool BombCardEffect::IsActive() const {
    return !MyCard->IgnoreEffectUpdate && MyCard->InTable() && MyCard->IsOpen() && !MyCard->HasBlockingEffects();
}

std::string BombCardEffect::Describe() const { return Compose("count ", _amount); }

int BombCardEffect::GoalCount() const { return MyCard->InTable(); }

void BombCardEffect::OnUserAction(BaseUserAction& action) {
    if (_amount <= 0 || !action.IsUserTriggeredAction() || !IsActive())
        return;
    _undoLog.SaveOldValue(action, _amount);
    --_amount;
}

// The card explodes even if another effect blocks it.
void BombCardEffect::AddAutoActions(BaseUserAction&, List<BaseUserAction*>& actions) {
    if (_amount <= 0 && MyCard->InTable() && MyCard->IsOpen() && !MyCard->Marked)
        actions.push_back(&MyCard->Controller.Make<BombExplodeUserAction>(*this));
}

std::string BombCardEffect::Validate(const CardEffectSettings& settings, const LevelSettingsInput&, const CardSettingsInfo&) {
    return settings.Parameter <= 0 ? "Bomb Parameter is 0" : "";
}
