#include "GameMechanics/Mechanics/MegaDealer/MegaDealerAction.h"
#include "Services/Audio/AudioManager.h"
#include "Services/Haptics/VibrationManager.h"
#include "View/Level/Cards/DealtCards.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/MegaDealer/MegaDealerViewRenderer.h"
#include "View/Level/Moves/MoveViews.h"

// A box deals new cards onto the table after some moves. Until then, a card rises out of it, a little with each move. Now this card reaches
// the top, the box is squashed, and the new cards jump out. Then the next card starts to rise.
static Routine ShowMegaDeal(MegaDealerAction& move, LevelViewController& level) {
    auto box = level.FindView<MegaDealerViewRenderer>(move.MegaDealer);
    if (!box || move.CreatedCards.empty())
        co_return;

    box->UpdateForSpawn();  // raises the card to the top
    co_await Seconds(0.2);
    co_await box->Squash();
    if (move.IsUndone || !box)
        co_return;

    DealtCards::Start start{
        .position = box->spawnPosition->Position(), .scale = box->cardHolder->LocalScale().x, .hidesWaitingCards = true};
    DealtCards::Jump(level, move, move.CreatedCards, start, 0.1f, 0.6f);
    AudioManager::Instance().PlaySfx("Level/mega_dealer_pop");
    box->StartFromBeginning();  // puts the next card at the bottom
    box->UpdateView();  // shows how many moves are left until the next deal
    co_await Seconds(0.45);
    if (!move.IsUndone)
        co_await level.levelTableViewController->RevealOpenCards();
}
MOVE_VIEW(MegaDealerAction, ShowMegaDeal)

// The cards fly back into the box.
static Routine ShowMegaDealReturn(MegaDealerUndoAction& move, LevelViewController& level) {
    auto box = level.FindView<MegaDealerViewRenderer>(move.Step.MegaDealer);
    if (box && !move.Step.CreatedCards.empty()) {
        VibrationManager::Vibrate();
        float scale = box->cardHolder->WorldScale().x / level.popHolder->WorldScale().x;
        DealtCards::ShowUndo(level, move.Step.CreatedCards, box->topCardPosition, scale);
    }
    co_await level.levelTableViewController->RevealOpenCards();
}
MOVE_VIEW(MegaDealerUndoAction, ShowMegaDealReturn)
