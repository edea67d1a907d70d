#include "GameMechanics/Mechanics/Split/SplitCardAction.h"
#include "GameMechanics/Mechanics/Split/SplitCardEffect.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Split/SplitFlashEffectView.h"
#include "View/Level/Moves/MoveViews.h"

// The back of a card lights up where the played card lay, and separates into two cards. Their faces appear when the light fades.
static Routine ShowSplit(SplitCardAction& move, LevelViewController& level) {
    auto& table = *level.levelTableViewController;
    std::vector<Ref<SplitFlashEffectView>> flashes;
    for (auto& half : move.Halves) {
        auto view = table.ShowCard(*half.Card, move);
        view->TurnFaceDownInstant();
        view->Object().SetLocalPosition(move.SplitCardEffect.MyCard->GetPosition());
        auto flash = SceneObject::FromTemplate("UI/Level/CardEffects/SplitFlash", view->SquashTarget());
        flashes.push_back(flash->Get<SplitFlashEffectView>());
        flashes.back()->StartFlashAnimation(1);
    }
    co_await Seconds(0.15);

    // The player may have undone the move or already played one of the halves.
    auto forEachOnTable = [&](auto call) {
        for (auto& half : move.Halves)
            if (auto view = table.GetCardViewRendererById(half.Card->Id); view && half.Card->InTable())
                call(half, *view);
    };
    AudioManager::Instance().PlaySfx("Level/split_card_sfx");
    forEachOnTable([&](auto& half, auto& view) {
        table.TurnDown(half.BlockedElements);
        Tween::LocalMove(view.Object(), half.Card->GetPosition(), 0.3f).Ease(Ease::OutCubic);
    });
    co_await Seconds(0.3);
    forEachOnTable([&](auto&, auto& view) {
        if (view.CanReveal())
            view.TurnFaceUpInstant();
    });
    Tween fading;
    for (auto& flash : flashes)
        if (flash)
            fading = flash->EndFlashAnimation(0.5f);
    co_await fading;
    if (!move.IsTakenBack)
        co_await table.RevealOpenCards();
}
MOVE_VIEW(SplitCardAction, ShowSplit)

static Routine ShowSplitReturn(SplitCardUndoAction& move, LevelViewController& level) {
    auto& table = *level.levelTableViewController;
    for (auto& half : move.Step.Halves)
        if (auto view = table.TakeOut(*half.Card)) {
            auto card = Ref<SceneObject>(view->Object());
            view->DisableEventTrigger();
            view->StopMoving();
            card->SetParent(table.myTransform);
            Tween::LocalMove(card, move.Step.SplitCardEffect.MyCard->GetPosition(), 0.3f).Ease(Ease::OutCubic);
            Tween::Scale(card, 0, 0.3f).Ease(Ease::OutCubic).OnKill({*card, [card] { card->Destroy(); }});
        }
    co_await table.RevealOpenCards();
}
MOVE_VIEW(SplitCardUndoAction, ShowSplitReturn)
