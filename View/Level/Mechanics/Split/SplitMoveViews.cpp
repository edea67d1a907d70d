#include "GameMechanics/Mechanics/Split/SplitCardAction.h"
#include "GameMechanics/Mechanics/Split/SplitCardEffect.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Split/SplitFlashEffectView.h"
#include "View/Level/Moves/MoveViews.h"

// A card with scissors on it isn't gone when it is played: two new cards take its place. The back of a card lights up where the played card
// lay, and separates into the two new cards. Their faces appear when the light fades.
static Routine ShowSplit(SplitCardAction& move, LevelViewController& level) {
    auto& table = *level.levelTableViewController;
    std::vector<Ref<SplitFlashEffectView>> flashes;
    for (auto& half : move.Halves) {
        auto view = table.ShowCard(*half.Card, move);
        view->TurnFaceDownInstant();
        view->Object().SetLocalPosition(move.SplitCardEffect.MyCard->GetPosition());
        auto flash = SceneObject::FromTemplate("UI/Level/CardEffects/SplitFlash", view->SquashTarget())->Get<SplitFlashEffectView>();
        flash->StartFlashAnimation(1);
        flashes.push_back(flash);
    }
    co_await Seconds(0.15);

    // Returns an empty Ref if the player has undone the move, or has already played this half.
    auto findOnTable = [&table](const Card& half) {
        return half.InTable() ? table.GetCardViewRendererById(half.Id) : Ref<CardViewRenderer>();
    };
    AudioManager::Instance().PlaySfx("Level/split_card_sfx");
    for (auto& half : move.Halves) {
        auto view = findOnTable(*half.Card);
        if (!view)
            continue;
        table.TurnCardsFaceDown(half.BlockedElements);
        Tween::LocalMove(view->Object(), half.Card->GetPosition(), 0.3f).Ease(Ease::OutCubic);
    }
    co_await Seconds(0.3);

    for (auto& half : move.Halves) {
        auto view = findOnTable(*half.Card);
        if (view && view->CanReveal())
            view->TurnFaceUpInstant();
    }
    Tween lastFlash;
    for (auto& flash : flashes)
        if (flash)
            lastFlash = flash->EndFlashAnimation(0.5f);
    co_await lastFlash;
    if (!move.IsUndone)
        co_await table.RevealOpenCards();
}
MOVE_VIEW(SplitCardAction, ShowSplit)

// The two new cards move together again and disappear. The undo of the played card brings the old card back there.
static Routine ShowSplitReturn(SplitCardUndoAction& move, LevelViewController& level) {
    auto& table = *level.levelTableViewController;
    for (auto& half : move.Step.Halves) {
        auto view = table.DetachView(*half.Card);
        if (!view)
            continue;
        view->DisableEventTrigger();
        view->StopMoving();

        auto card = Ref<SceneObject>(view->Object());
        card->SetParent(table.myTransform);
        Tween::LocalMove(card, move.Step.SplitCardEffect.MyCard->GetPosition(), 0.3f).Ease(Ease::OutCubic);
        Tween::Scale(card, 0, 0.3f).Ease(Ease::OutCubic).OnKill({*card, [card] { card->Destroy(); }});
    }
    co_await table.RevealOpenCards();
}
MOVE_VIEW(SplitCardUndoAction, ShowSplitReturn)
