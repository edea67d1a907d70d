#include "GameMechanics/Mechanics/MegaDealer/MegaDealerAction.h"
#include "Services/Audio/AudioManager.h"
#include "Services/Haptics/VibrationManager.h"
#include "View/Level/Cards/DealtCards.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/MegaDealer/MegaDealerViewRenderer.h"
#include "View/Level/Moves/MoveViews.h"

static Routine ShowMegaDeal(MegaDealerAction& move, LevelViewController& level) {
    auto box = level.FindView<MegaDealerViewRenderer>(move.MegaDealer);
    if (!box || move.CreatedCards.empty())
        co_return;

    box->UpdateForSpawn();
    co_await Seconds(0.2);
    co_await box->Squash();
    if (move.IsUndone || !box)
        co_return;

    DealtCards::Start start{
        .position = box->spawnPosition->Position(), .scale = box->cardHolder->LocalScale().x, .hidesWaitingCards = true};
    DealtCards::Jump(level, move, move.CreatedCards, start, 0.1f, 0.6f);
    AudioManager::Instance().PlaySfx("Level/mega_dealer_pop");
    box->StartFromBeginning();
    box->UpdateView();
    co_await Seconds(0.45);
    if (!move.IsUndone)
        co_await level.levelTableViewController->RevealOpenCards();
}
MOVE_VIEW(MegaDealerAction, ShowMegaDeal)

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
