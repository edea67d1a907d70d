#include "View/Level/Cards/DealtCards.h"

#include "Engine/Tweens/TweenExtensions.h"
#include "View/Level/LevelViewController.h"

namespace {
// Lets a new card jump from the element that deals it to its place on the table. It takes no taps until it has landed.
void JumpToItsPlace(CardViewRenderer& view, DealtCards::Start start, float delay, float duration) {
    auto card = Ref<SceneObject>(view.Object());
    view.TurnFaceDownInstant();
    view.DisableEventTrigger();
    card->SetPosition(start.position);
    card->SetLocalDegrees({0, 0, start.angle});
    bool isHidden = start.hidesWaitingCards && delay > 0;
    card->SetLocalScale(isHidden ? 0 : start.scale);

    auto& target = view.Data->GetSettings();
    Tween::LocalJump(card, target.position, 360, 1, duration)
        .Delay(delay)
        .OnStart({*card, [card, start] { card->SetLocalScale(start.scale); }})
        .OnKill({view, &CardViewRenderer::EnableEventTrigger});
    Tween::Scale(card, 1, 0.3f).Delay(delay);
    Tween::LocalRotate(card, target.rotation, duration / 2).Delay(delay + 0.15f);
}
}  // namespace

// An element of the table, for example a toaster, deals new cards. They lie on other cards, which turn face down.
void DealtCards::Jump(LevelViewController& level, BaseUserAction& move, const List<SpawnedCard>& cards, Start start, float interval,
                      float duration) {
    auto& table = *level.levelTableViewController;
    float delay = 0;
    for (auto& created : cards) {
        JumpToItsPlace(*table.ShowCard(*created.Card, move), start, delay, duration);
        table.TurnCardsFaceDown(created.BlockedElements);
        delay += interval;
    }
}

// An undo takes back the cards that an element has dealt: they fly back into it.
void DealtCards::ShowUndo(LevelViewController& level, const List<SpawnedCard>& cards, Ref<SceneObject> dealer, float scale) {
    for (auto& created : cards) {
        auto view = level.levelTableViewController->DetachView(*created.Card);
        if (!view)
            continue;
        view->DisableEventTrigger();
        view->StopMoving();
        view->TurnFaceDown(0.25f, 0);

        auto card = Ref<SceneObject>(view->Object());
        card->SetParent(level.popHolder);
        Tween::Scale(card, scale, 0.32f);
        auto jump = TweenExtensions::DoDynamicJump(card, card->Position(), dealer, 60, 1, 0.43f);
        jump.OnKill({*card, [card] { card->Destroy(); }});  // called when the card has arrived, or if the jump is stopped before
    }
}
