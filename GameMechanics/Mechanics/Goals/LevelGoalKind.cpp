#include "GameMechanics/Mechanics/Goals/LevelGoalKind.h"

#include "GameMechanics/CardEffects/BaseCardEffect.h"
#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Factory/FactoryElementSettings.h"
#include "GameMechanics/Mechanics/Juicer/JuicerSettings.h"
#include "GameMechanics/SolitaireEngine.h"
#include "Utility/Contains.h"
#include "Utility/Log.h"

#include <algorithm>

namespace {
// Returns whether the card counts for the goal to clear away all cards. A covered random card (RandomEffect) belongs to another goal, the
// random cards, until it is uncovered.
bool IsCounted(const Card& card) {
    switch (card.CardType()) {
    case CardType::Regular:
    case CardType::Joker:
    case CardType::DoubleJoker:
    case CardType::DoubleCard:
    case CardType::Domino:
    case CardType::StrictlyColor:
    case CardType::SuitlessCard: return card.IsOpen() || !card.GetEffect(CardEffectType::RandomEffect);
    default: return false;
    }
}

template <class Condition>
int CountCards(const SolitaireEngine& engine, Condition condition) {
    auto cards = engine.TableController.GetTableCards();
    return static_cast<int>(std::count_if(cards.begin(), cards.end(), condition));
}
int CountCards(const SolitaireEngine& engine) {
    return CountCards(engine, [](auto* card) { return IsCounted(*card); });
}
int CountWaterPots(const SolitaireEngine& engine) {
    return CountCards(engine, [](auto* card) {
        return card->CardType() == CardType::PairCard && card->SettingsInfo.PairCardType == PairCardType::WaterPot;
    });
}
int CountCoins(const SolitaireEngine& engine) { return static_cast<int>(engine.CoinsEarned); }

constexpr LevelGoalKind Kinds[] = {
    {LevelGoalsType::Card, "level_goal_card", {}, {}, {}, &CountCards},
    {LevelGoalsType::Bonus, "", {}, {}, {}, &CountCoins},
    {LevelGoalsType::Cactus, "level_goal_water_pot", {}, {}, CardType::PairCard, &CountWaterPots},
    {LevelGoalsType::RandomCard, "level_goal_random_card", CardEffectType::RandomEffect, {}, CardType::Random},
    {LevelGoalsType::CounterEffect, "level_goal_counter", CardEffectType::Counter},
    {LevelGoalsType::BoxEffect, "level_goal_box", CardEffectType::Box},
    {LevelGoalsType::Freeze, "level_goal_freeze", CardEffectType::Freeze},
    {LevelGoalsType::Airplane, "level_goal_runway", CardEffectType::Runway},
    {LevelGoalsType::Tied, "level_goal_tied", CardEffectType::Tied},
    {LevelGoalsType::PackedBox, "level_goal_packed_box", CardEffectType::PackedBox},
    {LevelGoalsType::Jelly, "level_goal_jelly", CardEffectType::Jelly},
    {LevelGoalsType::IceGenerator, "level_goal_ice_generator", CardEffectType::Generator, CardEffectType::Freeze},
    {LevelGoalsType::JellyMaker, "level_goal_jelly_maker", CardEffectType::Generator, CardEffectType::Jelly},
    {LevelGoalsType::Ivy, "level_goal_ivy", CardEffectType::Oyster},
    {LevelGoalsType::CardDealer, "level_goal_card_dealer", CardEffectType::CardDealer},
    {LevelGoalsType::MagicBox, "level_goal_magic_box", CardEffectType::MagicBox},
    {LevelGoalsType::MagicPackedBox, "level_goal_magic_packed_box", CardEffectType::MagicPackedBox},
    {LevelGoalsType::PaintRoller, "level_goal_paint_roller", CardEffectType::PaintRoller},
    {LevelGoalsType::Scarf, "level_goal_scarf", CardEffectType::Scarf},
    {LevelGoalsType::Bomb, "level_goal_bomb", CardEffectType::Bomb},
    {LevelGoalsType::Split, "level_goal_split", CardEffectType::Split},
    {.GoalsType = LevelGoalsType::BananaJuicer,
     .SpriteName = "level_goal_juicer_banana",
     .effect = CardEffectType::JuiceIngredient,
     .element = TableElementType::Juicer,
     .fruit = JuiceIngredientType::Banana},
    {.GoalsType = LevelGoalsType::StrawberryJuicer,
     .SpriteName = "level_goal_juicer_strawberry",
     .effect = CardEffectType::JuiceIngredient,
     .element = TableElementType::Juicer,
     .fruit = JuiceIngredientType::Strawberry},
    {.GoalsType = LevelGoalsType::Mailbox,
     .SpriteName = "level_goal_mailbox",
     .effect = CardEffectType::MailBoxIngredient,
     .element = TableElementType::Mailbox},
};

// Adds the kinds that meet the condition and aren't in the list yet.
template <class Condition>
void AddGoals(std::vector<const LevelGoalKind*>& goals, Condition condition) {
    for (auto& kind : Kinds) {
        bool isListed = Contains(goals, &kind);
        if (!isListed && condition(kind))
            goals.push_back(&kind);
    }
}

void AddGoalsForEffect(std::vector<const LevelGoalKind*>& goals, const CardEffectSettings& effect) {
    AddGoals(goals, [&](auto& kind) { return kind.element == TableElementType() && kind.MatchesEffect(effect); });
}
}  // namespace

bool LevelGoalKind::MatchesEffect(const CardEffectSettings& settings) const {
    if (effect != settings.EffectType)
        return false;
    bool isFruitMatching = fruit == JuiceIngredientType() || fruit == settings.JuiceIngredientType;
    bool isProductMatching =
        thrownEffect == CardEffectType() || (settings.GeneratorSettings && settings.GeneratorSettings->EffectType == thrownEffect);
    return isFruitMatching && isProductMatching;
}

bool LevelGoalKind::MatchesElement(const TableElementSettings& settings) const {
    return element == settings.ElementType &&
           (fruit == JuiceIngredientType() || fruit == static_cast<const JuicerSettings&>(settings).IngredientType);
}

// Returns how many things of this kind the player still has to clear away, for example cards with ice, or letters.
int LevelGoalKind::Count(const SolitaireEngine& engine) const {
    if (count)
        return count(engine);

    int sum = 0;
    for (auto* card : engine.TableController.GetTableCards()) {
        auto* cardEffect = card->GetEffect(effect);
        if (cardEffect && MatchesEffect(cardEffect->MySettings))
            sum += cardEffect->GoalCount();
    }
    return sum;
}

const LevelGoalKind& LevelGoalKind::Of(LevelGoalsType type) {
    return *std::find_if(std::begin(Kinds), std::end(Kinds), [&](auto& kind) { return kind.GoalsType == type; });
}

// Returns what players have to clear away in this level: the cards, and every kind of obstacle that the level file contains.
std::vector<const LevelGoalKind*> LevelGoalKind::FindAllLevelGoals(const LevelSettingsInput& level) {
    std::vector goals{&Of(LevelGoalsType::Card)};
    for (auto& element : level.Board.allTableObjects) {
        switch (element->ElementType) {
        case TableElementType::Card: {
            auto& card = static_cast<const CardSettingsInfo&>(*element);
            AddGoals(goals, [&](auto& kind) { return kind.card == card.CardType; });
            for (auto& effect : card.EffectsList)
                AddGoalsForEffect(goals, effect);
            break;
        }

        // These elements put their effects onto cards only during play.
        case TableElementType::Factory:
            AddGoalsForEffect(goals, static_cast<const FactoryElementSettings&>(*element).ProductSettings);
            break;
        case TableElementType::Bush: AddGoalsForEffect(goals, CardEffectSettings::CreateDefaultSettings(CardEffectType::Oyster)); break;

        default: AddGoals(goals, [&](auto& kind) { return kind.MatchesElement(*element); });
        }
    }
    return goals;
}

// Returns a fault if the level has more than four goals, or an empty text.
std::string LevelGoalKind::FindFault(const LevelSettingsInput& level) {
    auto goals = FindAllLevelGoals(level);
    if (goals.size() < 5)
        return {};

    std::string names;
    for (auto* goal : goals)
        names += Compose(names.empty() ? "" : ", ", NameOf(goal->GoalsType));
    return Compose("Level has too many goals(", goals.size(), ")\n", names);
}
