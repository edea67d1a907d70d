#include "Engine/Scene/World.h"
#include "GameMechanics/CardEffects/CoverCardEffect.h"
#include "GameMechanics/UserActions/CoverCardAction.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/Cards/CardAnimations.h"
#include "View/Level/Effects/BaseCardEffectView.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Moves/MoveViews.h"

namespace {
constexpr Vector3 TwoTurns{0, 0, 720};

Ref<CoverCardEffectView> FindCover(CardViewRenderer& card, CoverCardEffect& effect) {
    auto view = card.GetEffectView(effect.EffectType());
    return view ? view->Object().Find<CoverCardEffectView>() : Ref<CoverCardEffectView>();
}

Tween FlyTo(CardViewRenderer& card, Vector3 place, float duration) {
    CardAnimations::AnimateShadow(card, duration);
    return Tween::Move(card.Object(), place, duration);
}
}  // namespace

// The waste card whirls to the covered one, breaks a layer, and is gone.
static Routine ShowCover(CoverCardAction& move, LevelViewController& level) {
    auto covered = level.GetCardViewRenderer(move.BaseCard.Id);
    if (!covered)
        co_return;
    if (!move.Success()) {
        if (move.BaseCard.IsOpen() && move.BaseCard.InTable())
            covered->ShakeCard(0.4f, 10, 95);
        co_return;
    }
    AudioManager::Instance().PlaySfx("Level/freeze_card_start");
    auto thrown = level.GetCardViewRenderer(move.WastedCard->Id);
    if (thrown) {
        thrown->DisableEventTrigger();
        thrown->StopMoving();  // it may only just have been drawn
        Tween::Rotate(thrown->Object(), TwoTurns, 0.4f, RotateMode::AddWorld);
        co_await FlyTo(*thrown, covered->Object().Position(), 0.6f);
        if (move.IsTakenBack)
            co_return;
    }
    AudioManager::Instance().PlaySfx(move.SourceEffect.RemoveSfx());
    if (auto cover = FindCover(*covered, move.SourceEffect))
        cover->OnPlay();
    if (thrown) {
        Tween::Rotate(thrown->Object(), TwoTurns, 0.3f, RotateMode::AddWorld);
        thrown->Object().SetParent(level.popHolder);
        co_await FlyTo(*thrown, {-200, World::Get().ScreenSize().y + 300}, 1);
        if (thrown && !move.IsTakenBack)
            thrown->Object().SetActive(false);
    }
    if (move.HasEndViewDelay())
        co_await Seconds(0.2);
}
MOVE_VIEW(CoverCardAction, ShowCover)

// It comes back the same way and leaves the layer where it was.
static Routine ShowCoverReturn(UndoCardCoverAction& move, LevelViewController& level) {
    auto covered = level.GetCardViewRenderer(move.OriginalCard.Id);
    auto thrown = level.GetCardViewRenderer(move.WastedCard.Id);
    if (!covered || !thrown)
        co_return;
    auto object = Ref<SceneObject>(thrown->Object());
    thrown->StopMoving();
    object->SetParent(level.stockViewController->wasteCardHolder);
    object->SetActive(true);
    Tween::Rotate(object, TwoTurns, 0.6f, RotateMode::AddWorld);
    Tween::Scale(object, 1, 0.6f);
    co_await FlyTo(*thrown, covered->Object().Position(), 0.6f);

    AudioManager::Instance().PlaySfx("Level/on_undo_played");
    if (auto cover = FindCover(*covered, move.SourceEffect))
        cover->OnUndo(move);
    if (covered->CanReveal())
        covered->TurnFaceUp(0.25f, 0);
    if (!thrown)
        co_return;
    object->SetActive(true);
    Tween::LocalRotate(object, {}, 0.6f);
    Tween::LocalMove(object, {}, 0.6f);
    CardAnimations::AnimateShadow(*thrown, 0.6f);
}
MOVE_VIEW(UndoCardCoverAction, ShowCoverReturn)
