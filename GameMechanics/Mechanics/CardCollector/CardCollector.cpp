#include "GameMechanics/Mechanics/CardCollector/CardCollector.h"

#include "GameMechanics/Cards/CardFactory.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/CardCollector/CardCollectorAction.h"
#include "Utility/Log.h"

CARD_TYPE(CardCollector, CardCollector)

static constexpr int MaxCards = 100;

void CardCollector::OnInitialized() {
    if (Settings().isRandomColor)
        _hitCondition = Controller.RandomnessProvider.GetRandomFilter(Settings().randomCardFilterType);
}

CardSettingsInfo CardCollector::ToCardSettingsInfo() const {
    auto released = CardSettingsInfo::CreateDefaultSettings(Settings().spawnCardType);
    released.JokerFilter = Settings().jokerSettings;
    return released;
}

std::string CardCollector::DescribeKind() const {
    return Compose(HitCount, " of ", Settings().hitCount, ' ', ToJson(HitCondition(), {.enumNames = true}));
}

// Returns whether the collector takes this card from the waste pile: a wildcard, or a card of the right colour or suit.
bool CardCollector::CanPlayOnOtherCardImplementation(Card& baseCard, bool) {
    if (ShouldSpawnCards())
        return false;
    if (baseCard.CardType() == ::CardType::Wildcard)
        return true;
    auto* filterable = baseCard.AsFilterable();
    return filterable && filterable->IsMatching(HitCondition());
}

BaseUserAction* CardCollector::CreateDefaultAction() {
    return &Controller.Make<CardCollectorAction>(*this, Controller.WastePileController.GetTopItem(), /*isAutoCreated=*/false);
}

// If only elements are left that the player needn't remove, the collector releases its new cards at once. It no longer waits until it has
// taken enough cards from the waste pile.
void CardCollector::AddLastAction(BaseUserAction& owner, List<BaseUserAction*>& actions) {
    for (auto* element : Controller.TableController.AllTableElements())
        if (element->IsInPlay() && !element->IgnoreForWinCondition())
            return;

    // The move that has removed the last other element lets all collectors act. Their own moves needn't do so again.
    auto* cardAction = owner.AsCardAction();
    bool isMoveOfCollector = cardAction && cardAction->BaseCard.CardType() == ::CardType::CardCollector;
    if (!isMoveOfCollector)
        actions.push_back(&Controller.Make<CardCollectorAction>(*this, /*wasteCard=*/nullptr, /*isAutoCreated=*/true));
}

// Returns a fault for the designer of the level, or an empty text. A collector takes cards that meet its condition (hitCount of them), and
// then releases spawnAmount new ones.
std::string CardCollector::Validate(const LevelSettingsInput&, const CardSettingsInfo& owner) {
    auto collector = owner.CardCollectorSettings.value_or(CardCollectorSettings());
    auto type = collector.spawnCardType;
    if (static_cast<int>(type) == 0)
        return "Invalid Card Type for Card Collector!";
    if (collector.spawnAmount < 1)
        return "You need bigger spawn amount for Card Collector";
    if (collector.hitCount < 1)
        return "Hit Count must be bigger than 0!";
    if (collector.spawnAmount > MaxCards)
        return Compose("A Card Collector can release at most ", MaxCards, " cards!");
    if (!collector.isRandomColor && !collector.hitCondition)
        return "You need to define the hit condition of Card Collector!";

    switch (type) {
    case ::CardType::TrashCan:
    case ::CardType::TransformJoker:
    case ::CardType::Broom: return "Can not choose Booster for Card Collector Spawner!";
    case ::CardType::Random:
    case ::CardType::PairCard:
    case ::CardType::CardCollector:
    case ::CardType::PerfectFitPowerUp: return Compose("A Card Collector can not release ", NameOf(type), "!");
    default: break;
    }

    if (!CardFactory::HasKind(type))
        return Compose("A Card Collector can not release an unknown kind of card, ", NameOf(type), "!");
    for (auto& effect : owner.EffectsList)
        if (effect.EffectType != CardEffectType::SemaphoreCloudHiddenEffect)  // a cloud may hide the collector
            return "You can not apply effects on Card Collector!";
    return {};
}
