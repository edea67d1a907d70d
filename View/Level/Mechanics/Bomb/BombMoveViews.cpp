#include "GameMechanics/Mechanics/Bomb/BombExplodeUserAction.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Moves/MoveViews.h"

// A bomb whose time is up explodes: its card disappears, and three new cards lie in its place. Nothing happens if the card had already left
// the table when the bomb should explode.
static Routine ShowExplosion(BombExplodeUserAction& move, LevelViewController& level) {
    auto bomb = level.GetCardViewRenderer(move.BombCard.Id);
    bool hasExploded = move.HasUndo();
    if (!hasExploded || !bomb)
        co_return;

    auto explosion = SceneObject::FromTemplate("Vfx/BombExplosion", level.popHolder);
    explosion->SetPosition(bomb->Object().Position());
    AudioManager::Instance().PlaySfx("Level/bomb_explode");
    level.ShakeCamera(0.2f);
    co_await Seconds(0.2);  // until the explosion covers the card
    if (move.IsUndone)
        co_return;

    bomb->Object().SetActive(false);
    auto& table = *level.levelTableViewController;
    for (auto& spawned : move.SpawnedCards) {
        table.ShowCard(*spawned.Card, move);
        table.TurnCardsFaceDown(spawned.BlockedElements);
    }
    co_await Seconds(0.3);
    if (!move.IsUndone)
        co_await table.RevealOpenCards();
}
MOVE_VIEW(BombExplodeUserAction, ShowExplosion)

// Removes the new cards and brings back the card with the bomb.
static Routine ShowExplosionReturn(BombExplodeUndoAction& move, LevelViewController& level) {
    auto& table = *level.levelTableViewController;
    for (auto& spawned : move.Step.SpawnedCards)
        table.RemoveCard(*spawned.Card);

    if (auto bomb = table.GetCardViewRendererById(move.Step.BombCard.Id)) {
        bomb->Object().SetActive(true);
        bomb->EnableEventTrigger();
    }
    auto& cardsBelowBomb = move.Step.OwnerBlockedElements;
    table.TurnCardsFaceDown(cardsBelowBomb);
    table.UpdateSiblingIndexesOnReturn();
    co_await table.RevealOpenCards();
}
MOVE_VIEW(BombExplodeUndoAction, ShowExplosionReturn)
