#include "GameMechanics/Mechanics/Streak/StreakController.h"

#include "GameMechanics/Data/LevelConfig.h"
#include "GameMechanics/Mechanics/PowerUps/PowerUpDeckCard.h"
#include "GameMechanics/UserActions/PlayRegularCardAction.h"
#include "GameMechanics/Mechanics/Scarf/ScarfCardAction.h"
#include "GameMechanics/Mechanics/Streak/StreakAction.h"
#include "GameMechanics/SolitaireEngine.h"
#include "GameMechanics/UserActions/StockAction.h"
#include "Utility/Log.h"

#include <algorithm>
#include <numeric>

LEVEL_RULE(StreakController, LevelRulePlace::Streak)
LEVEL_RULE(NextCardStreakController, LevelRulePlace::NextCardStreak)

StreakController::StreakController(SolitaireEngine& engine) : LevelRule(engine) {}

void StreakController::OnDealt() {
    auto& level = Engine.LevelConfig().LevelStreakSettings;
    Initialize(level.StreakEnabled, level.Streaks);
}

void NextCardStreakController::OnDealt() {
    auto& level = Engine.LevelConfig().LevelStreakSettings;
    Initialize(level.NextStreakEnabled, level.NextCardStreaks);
}

// Prepares the streaks of the level. A streak may pay random cards, in the order of StreakRandomCards.
void StreakController::Initialize(bool isEnabled, const std::vector<OneStreakData>& streaks) {
    if (!isEnabled || streaks.empty())
        return;

    _settings = streaks;
    if (ExtraPropellerAmount > 0)  // a gift adds copters to the streak that pays copters, so the player should reach it soon
        MoveCoptersToFirstStreak();

    auto& randomCards = Engine.LevelConfig().LevelStreakSettings.StreakRandomCards;
    _randomCards = randomCards;
    // This level uses the copy in its old order. Shuffle the list in the configuration for the next level, so that the player gets other
    // cards there: when this level ends, LevelModel reads the list and passes it on.
    CardRandomnessProvider(Engine.StartSeed).Shuffle(randomCards);
}

// Moves the copters to the first streak. Most levels end before the streak that pays copters, so a gift
// that adds copters would be worthless.
void StreakController::MoveCoptersToFirstStreak() {
    auto copters = std::find_if(_settings.begin(), _settings.end(),
                                [](auto& streak) { return streak.Reward.RewardType == StreakRewardType::Propeller; });
    if (copters != _settings.end())
        std::swap(copters->Reward, _settings.front().Reward);
}

int StreakController::SlotCount(const StreakSnapshot& snapshot) const {
    return std::max(1, _settings[static_cast<size_t>(snapshot.RewardIndex)].cardsNeeded - ReducedStreakSize);
}

// Returns the factor for the reward. It is StartingMultiplier() if all cards of the streak have the same colour, otherwise 1. If the reward
// is copters, ExtraCopters() adds those of Mom's Gift, a bonus for wins in a row. It returns 0 for other rewards.
int StreakController::CalculateCurrentMultiplier() const {
    if (CurrentSnapshot.Colors.empty())
        return 1;  // only for the display: a reward is paid when all slots are filled

    CardColor commonColor = CardColor::Mixed;  // matches both colours
    for (auto color : CurrentSnapshot.Colors) {
        if (color == CardColor::Mixed || color == commonColor)
            continue;
        bool areColorsDifferent = commonColor != CardColor::Mixed;
        if (areColorsDifferent)
            return 1 + ExtraCopters();
        commonColor = color;
    }
    return StartingMultiplier() + ExtraCopters();
}

const CardSettingsInfo* StreakController::GetNextRandom() const {
    if (_randomCards.empty())
        return nullptr;
    size_t next = _randomCardsLeft.empty() ? _randomCards.size() - 1 : _randomCardsLeft.back();
    return &_randomCards[next];
}

// The player has filled the last slot: pays the reward, and starts the next streak of the level.
StreakRewardAssigned StreakController::ClaimStreak() {
    auto reward = Reward();
    StreakRewardAssigned assigned{reward.RewardType, CalculateCurrentMultiplier() * reward.Amount, {}, {}};

    auto& stock = Engine.StockController;
    switch (reward.RewardType) {
    case StreakRewardType::Coins: Engine.CoinsEarned += assigned.amount; break;
    case StreakRewardType::Wildcard:
    case StreakRewardType::DoubleJoker: {
        auto type = reward.RewardType == StreakRewardType::Wildcard ? CardType::Wildcard : CardType::DoubleJoker;
        for (int i = 0; i < assigned.amount; ++i) {
            auto& card = Engine.CreateCard(type);
            stock.AddCardToStock(card, /*randomize=*/false);
            assigned.Cards.push_back(&card);
        }
        break;
    }
    case StreakRewardType::ExtraCard:
        // randomize: puts the cards to random places in the stock. Then addOnEnd doesn't matter.
        for (auto* card : stock.GenerateCardsToStock(assigned.amount, CardsSource::Streak, /*randomize=*/true, /*addOnEnd=*/true))
            assigned.Cards.push_back(card);
        break;
    case StreakRewardType::Random:
        assigned.randomCardsLeftBefore = _randomCardsLeft;
        AddRandomCards(assigned.amount, assigned.Cards);
        break;
    case StreakRewardType::Propeller: break;  // StreakAction sends the copters
    }

    CurrentSnapshot = {(CurrentSnapshot.RewardIndex + 1) % static_cast<int32_t>(_settings.size()), {}};
    return assigned;
}

// Adds the next cards of the list _randomCards to the stock, beginning with its last one. A card that fits an open card of the table goes
// on top, so that it is drawn next. The other ones go to random places.
void StreakController::AddRandomCards(int count, List<Card*>& cards) {
    auto tableCards = Engine.TableController.GetTableCards();
    for (int i = 0; i < count && !_randomCards.empty(); ++i) {
        if (_randomCardsLeft.empty()) {  // a new round begins
            _randomCardsLeft.resize(_randomCards.size());
            std::iota(_randomCardsLeft.begin(), _randomCardsLeft.end(), size_t(0));
        }
        auto& card = Engine.CreateCard(_randomCards[_randomCardsLeft.back()]);
        _randomCardsLeft.pop_back();

        bool fitsTable = std::any_of(tableCards.begin(), tableCards.end(), [&](auto* other) {
            return other->IsOpen() && card.CanPlayOnOtherCard(*other, /*checkOverrideEffects=*/true);
        });
        Engine.StockController.AddCardToStock(card, /*randomize=*/!fitsTable);
        cards.push_back(&card);
    }
}

// Restores the slots of the streak. If the undone move had filled the last slot, also takes the reward back.
void StreakController::OnUndo(const StreakSnapshot& before, const std::optional<StreakRewardAssigned>& reward) {
    CurrentSnapshot = before;
    if (!reward)
        return;
    if (reward->randomCardsLeftBefore)
        _randomCardsLeft = *reward->randomCardsLeftBefore;  // the cards that the next random rewards will bring
    // Cards get their ranks from a pool. In the real game, the ranks of the removed cards stay used up, so the next cards get other ones. A
    // solver returns them, because it must find the same ranks for each move that it tries.
    bool isSolver = Engine.OnlyLogic;
    for (auto* card : reward->Cards)
        Engine.StockController.DeleteCardFromStock(*card, /*addToRemainingPool=*/isSolver);
    if (reward->type == StreakRewardType::Coins)
        Engine.CoinsEarned -= reward->amount;
}

std::string StreakController::Describe() const {
    if (!IsEnabled())
        return "no streak";
    auto text = Compose("streak ", CurrentSnapshot.RewardIndex, ":");
    for (auto color : CurrentSnapshot.Colors)
        text += Compose(' ', NameOf(color));
    return Compose(text, ", surprises left ", _randomCardsLeft.size());
}

// ---- Which moves count

namespace {
StockAction* FindDraw(BaseUserAction& move) {
    auto* draw = move.AsStockAction();
    return draw && !draw->IsAutoCreated && !draw->IsInitialCard ? draw : nullptr;
}
PowerUpDeckCard* FindPowerUp(StockAction& draw) { return dynamic_cast<PowerUpDeckCard*>(draw.WasteCardResult.BaseCard); }
}  // namespace

// Returns what the move does to the streak of played cards. A card with a colour fills a slot. A card without one, for example a wildcard,
// changes nothing. Drawing a card empties the streak, but some power-ups don't.
StreakController::Change StreakController::FindChange(BaseUserAction& move) const {
    // A card with a scarf is played by a ScarfCardAction, most others by a PlayRegularCardAction.
    if (dynamic_cast<PlayRegularCardAction*>(&move) || dynamic_cast<ScarfCardAction*>(&move)) {
        auto* play = move.AsCardAction();
        auto* filterable = play->Success() ? play->BaseCard.AsFilterable() : nullptr;
        auto color = filterable ? filterable->GetCardColor() : std::nullopt;
        return color ? Change{Step::Fill, *color} : Change();
    }

    auto* draw = FindDraw(move);
    if (!draw)
        return {};
    auto* powerUp = FindPowerUp(*draw);
    bool emptiesStreak = !powerUp || powerUp->ShouldResetStreakOnStock();
    return {emptiesStreak ? Step::Reset : Step::Nothing};
}

// Returns what the move does to the streak of draws. Drawing a card fills a slot, but a power-up empties the streak. So does playing a
// card, unless it has no colour, for example a wildcard.
StreakController::Change NextCardStreakController::FindChange(BaseUserAction& move) const {
    if (auto* play = dynamic_cast<PlayRegularCardAction*>(&move)) {
        auto* filterable = play->Success() ? play->BaseCard.AsFilterable() : nullptr;
        bool hasColor =
            filterable && (filterable->IsMatching(CardUtil::RedColorFilter) || filterable->IsMatching(CardUtil::BlackColorFilter));
        return {hasColor ? Step::Reset : Step::Nothing};
    }

    auto* draw = FindDraw(move);
    if (!draw)
        return {};
    constexpr auto AnyColor = CardColor::Black;  // each filled slot needs a colour, but the reward of this streak doesn't depend on it
    return FindPowerUp(*draw) ? Change{Step::Reset} : Change{Step::Fill, AnyColor};
}

// Fills or empties the streak after a move of the player. Follow-up moves don't count, except those that are marked with AddsStreak.
void StreakController::AddAutoCompleteActions(BaseUserAction& owner, List<BaseUserAction*>& actions) {
    if (!IsEnabled())
        return;
    if (owner.IsChildAction()) {
        auto* play = dynamic_cast<PlayRegularCardAction*>(&owner);
        if (!play || !play->AddsStreak)
            return;
    }

    auto change = FindChange(owner);
    bool isStreakEmpty = CurrentSnapshot.Colors.empty();
    if (change.step == Step::Fill || (change.step == Step::Reset && !isStreakEmpty))
        actions.push_back(&Engine.Make<StreakAction>(*this, change));
}
