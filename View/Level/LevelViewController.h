#pragma once

#include "Engine/Effects/SmallEffects.h"
#include "Engine/Templates/Template.h"
#include "GameMechanics/SolitaireEngine.h"
#include "View/Level/LevelAudioController.h"
#include "View/Level/LevelMoves.h"
#include "View/Level/LevelStockViewController.h"
#include "View/Level/LevelTableViewController.h"
#include "View/Level/UndoViewController.h"

#include <memory>

// The screen of one level: it deals, lets the player play, and settles the end. Its scene lives as long as the run.
class LevelViewController : public Component {
public:
    Ref<LevelTableViewController> levelTableViewController;
    Ref<LevelStockViewController> stockViewController;
    Ref<UndoViewController> undoViewController;
    Ref<LevelAudioController> levelAudioController;
    Ref<::CameraShake> CameraShake;
    Ref<SceneObject> popHolder;  // above all cards: effects, and cards on their way off the table

    bool AnimationIntroFinished = false;

    bool HasEngine() const { return _engine != nullptr; }
    ::SolitaireEngine& SolitaireEngine() const;  // throws before the level is there
    ::LevelConfig& LevelConfig() const { return SolitaireEngine().LevelConfig(); }
    const std::vector<BaseUserAction*>& ActiveActions() const { return _moves.ActiveActions(); }

    // ---- moves
    void OnCardClicked(CardViewRenderer& card);
    void ExecuteUserAction(BaseUserAction& action) { _moves.ExecuteUserAction(action); }
    void OnBeforeStartViewAction(BaseUserAction& action);
    void OnAfterEndViewAction(BaseUserAction& action);
    void OnMoveFinished();

    // ---- the end. Won, lost or left: a level is settled once, and then no move starts any more.
    bool IsSettled() const { return _isSettled; }
    void QuitLevel(QuitReason reason);
    void OnEndGameClicked();

    // ---- for the views of moves
    Ref<TableViewRenderer> GetTableViewRenderer(int32_t id) const;
    Ref<CardViewRenderer> GetCardViewRenderer(int32_t id) const;
    void AnimateMissingCards(const List<int32_t>& ids);
    void PlayCardEffect(Vector3 position, Quaternion rotation);
    // Over a place on a card: 0, 0 is its lower left corner, 1, 1 the upper right one.
    void PlayBurst(const TemplateRef& burst, CardViewRenderer& card, Vector2 place);
    void ShakeCamera(float duration) { CameraShake->ShakeCamera(duration); }

    void EnableInteractions();
    void DisableInteractions();

private:
    void OnStarted() override;
    void OnDestroyed() override;
    Routine Open();
    Routine EndLevel(LevelEndResultState result);
    void ProcessEndState(LevelEndResultState& result);

    LevelMoves _moves{*this};
    std::unique_ptr<LevelSurroundings> _surroundings;
    std::unique_ptr<::LevelConfig> _config;
    std::unique_ptr<::SolitaireEngine> _engine;
    bool _isSettled = false;
};
