#include "GameMechanics/CardEffects/CoverCardEffect.h"
#include "GameMechanics/UserActions/CoverCardAction.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/Cards/CardAnimations.h"
#include "View/Level/Effects/BaseCardEffectView.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Moves/MoveViews.h"

namespace {
Ref<CoverCardEffectView> FindCover(CardViewRenderer& card, CoverCardEffect& effect) {
    auto view = card.GetEffectView(effect.EffectType());
    return view ? view->Object().Find<CoverCardEffectView>() : Ref<CoverCardEffectView>();
}
}  // namespace

// The player has tapped a card that is covered, for example by ice. The top card of the waste pile spins to it, breaks a layer and leaves
// the screen.
static Routine ShowCover(CoverCardAction& move, LevelViewController& level) {
    auto coveredCard = level.GetCardViewRenderer(move.BaseCard.Id);
    if (!coveredCard)
        co_return;
    if (!move.Success()) {
        coveredCard->Refuse();
        co_return;
    }

    AudioManager::Instance().PlaySfx("Level/freeze_card_start");
    auto thrownCard = level.GetCardViewRenderer(move.WastedCard->Id);
    if (thrownCard) {
        co_await CardAnimations::ThrowAt(*thrownCard, coveredCard->Object().Position());
        if (move.IsUndone)
            co_return;
    }

    AudioManager::Instance().PlaySfx(move.SourceEffect.RemoveSfx());
    if (auto cover = FindCover(*coveredCard, move.SourceEffect))
        cover->OnPlay();

    if (thrownCard) {
        co_await CardAnimations::ThrowOff(*thrownCard, level.popHolder);
        if (thrownCard && !move.IsUndone)
            thrownCard->Object().SetActive(false);
    }
    if (move.HasEndViewDelay())
        co_await Seconds(0.2);
}
MOVE_VIEW(CoverCardAction, ShowCover)

// Shows the undo: the card that has broken the layer flies back to the covered card, where the layer reappears. Then it returns to the
// waste pile, from which it had come.
static Routine ShowCoverReturn(UndoCardCoverAction& move, LevelViewController& level) {
    auto coveredCard = level.GetCardViewRenderer(move.OriginalCard.Id);
    auto thrownCard = level.GetCardViewRenderer(move.WastedCard.Id);
    if (!coveredCard || !thrownCard)
        co_return;
    co_await CardAnimations::FlyBackToTable(*thrownCard, coveredCard->Object().Position(), level.stockViewController->wasteCardHolder);

    AudioManager::Instance().PlaySfx("Level/on_undo_played");
    if (auto cover = FindCover(*coveredCard, move.SourceEffect))
        cover->OnUndo(move);
    if (coveredCard->CanReveal())
        coveredCard->TurnFaceUp(0.25f, 0);
    if (thrownCard)
        CardAnimations::MoveToWaste(*thrownCard);
}
MOVE_VIEW(UndoCardCoverAction, ShowCoverReturn)
