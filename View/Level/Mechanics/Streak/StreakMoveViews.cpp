#include "GameMechanics/Mechanics/Streak/StreakAction.h"
#include "Services/Audio/AudioManager.h"
#include "Settings/AnimationSettings.h"
#include "View/Level/LevelCoinController.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Streak/StreakViewController.h"
#include "View/Level/Moves/MoveViews.h"

// The player has filled all slots of the streak bar, by playing or drawing enough cards in a row. The cards of the reward fly from the bar
// into the stock one after the other, or its coins to the coin counter. Copters are shown by their own moves.
static Routine ShowFullStreak(StreakAction& move, LevelViewController& level) {
    auto bar = move.WasCompleted() ? StreakViewController::Of(level, move.Streak) : Ref<StreakViewController>();
    if (!bar)
        co_return;
    AudioManager::Instance().PlaySfx("Level/streak_completed");
    co_await Seconds(0.5);

    for (auto* card : move.Reward->Cards) {
        if (move.IsUndone || !bar)
            co_return;
        bar->reward->Shake();
        MoveToStockParams flight;
        flight.Duration = AnimationSettings::Instance().moveCardFromStreakToStockDuration;
        // The second streak bar shows in advance which joker or wildcard it will bring, so this card flies face up. All others fly face
        // down.
        bool isSecondBar = bar->IsNextCard;  // the bar that counts drawn cards
        flight.ShowFaceUpInstant = isSecondBar && !card->AsRanked();
        flight.IsFromStreak = true;
        level.stockViewController->AddNewCardToStock(*card, bar->CurrentRewardPosition(), flight);
        co_await Seconds(0.5);
    }
    if (move.IsUndone || !bar)
        co_return;

    if (move.Reward->Cards.empty())
        bar->reward->Shake();
    if (auto coins = level.FindPart<LevelCoinController>())
        coins->Collect(move, bar->CurrentRewardPosition());
    bar->reward->Leave();
    co_await Seconds(0.5);
}
MOVE_VIEW(StreakAction, ShowFullStreak)

// The cards of the reward fly from the stock back to the streak bar.
static Routine ShowStreakReturn(StreakUndoAction& move, LevelViewController& level) {
    auto bar = StreakViewController::Of(level, move.Step.Streak);
    if (bar && move.Step.Reward)
        for (auto* card : move.Step.Reward->Cards)
            level.stockViewController->RemoveCardFromStock(*card, bar->CurrentRewardPosition());
    co_return;
}
MOVE_VIEW(StreakUndoAction, ShowStreakReturn)
