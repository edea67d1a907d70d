#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/PaperMerge/PaperMergeAction.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/Effects/AcquiredEffectView.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/PaperMerge/PaperMergeCardEffectView.h"
#include "View/Level/Moves/MoveViews.h"

static Ref<PaperMergeCardEffectView> FindPaper(CardViewRenderer& card) {
    auto view = card.GetEffectView(CardEffectType::PaperMerge);
    return view ? view->Object().Find<PaperMergeCardEffectView>() : Ref<PaperMergeCardEffectView>();
}

// Two cards have half a parcel each. The player taps one of them: the half of the other card flies there. Then both halves fade out, and a
// crate appears around the tapped card.
static Routine ShowPaperMerge(PaperMergeAction& move, LevelViewController& level) {
    auto tappedCard = level.GetCardViewRenderer(move.BaseCard.Id);
    if (!tappedCard)
        co_return;
    if (!move.Success()) {
        tappedCard->Refuse();
        co_return;
    }

    auto otherCard = level.GetCardViewRenderer(move.TargetCard->Id);
    auto otherPaper = otherCard ? FindPaper(*otherCard) : Ref<PaperMergeCardEffectView>();
    if (otherPaper) {
        AudioManager::Instance().PlaySfx("Level/paper_merge");
        co_await otherPaper->FlyTo(*tappedCard);
    }
    if (move.IsUndone || !tappedCard)
        co_return;

    if (otherPaper)
        otherPaper->Vanish();  // fades out here, and then returns to its own card
    if (auto ownPaper = FindPaper(*tappedCard))
        ownPaper->UpdateView();  // fades out, because the rules have already removed it
    auto crate = move.Crate ? AcquiredEffectView::Show(*move.Crate, level) : Ref<BaseCardEffectView>();
    if (!crate)
        co_return;
    crate->Object().SetLocalScale(0);
    co_await Tween::Scale(crate->Object(), 1, 0.4f);
}
MOVE_VIEW(PaperMergeAction, ShowPaperMerge)

// The player had put two halves of a parcel together on one card, where they became a crate (ShowPaperMerge). An undo removes the crate,
// and the half of the other card flies back there.
static Routine ShowPaperMergeReturn(PaperMergeUndoAction& move, LevelViewController& level) {
    if (move.Step.Crate)
        AcquiredEffectView::ShowUndo(*move.Step.Crate, level);

    auto tappedCard = level.GetCardViewRenderer(move.Step.BaseCard.Id);
    auto otherCard = level.GetCardViewRenderer(move.Step.TargetCard->Id);
    auto otherPaper = tappedCard && otherCard ? FindPaper(*otherCard) : Ref<PaperMergeCardEffectView>();
    if (otherPaper) {
        otherPaper->FlyBackFrom(*tappedCard);
        co_await Seconds(0.6);
    }
}
MOVE_VIEW(PaperMergeUndoAction, ShowPaperMergeReturn)
