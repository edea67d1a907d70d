#pragma once

#include "Engine/Effects/CameraShake.h"
#include "Engine/Images/AtlasImage.h"
#include "Engine/Templates/Template.h"
#include "GameMechanics/SolitaireEngine.h"
#include "View/Level/LevelMoves.h"
#include "View/Level/LevelPart.h"
#include "View/Level/LevelStockViewController.h"
#include "View/Level/LevelTableViewController.h"

#include <memory>

class WonLevelAction;
enum class PaymentReason : int32_t;

// The screen of one level: it deals, lets the player play, and settles the end. Its scene lives as long as the run.
class LevelViewController : public Component {
public:
    Ref<LevelTableViewController> levelTableViewController;
    Ref<LevelStockViewController> stockViewController;
    Ref<::CameraShake> CameraShake;
    Ref<SceneObject> popHolder;  // above all cards: effects, and cards on their way off the table
    Ref<SceneObject> levelEffectsHolder, overtTopHolderOverlay;  // right below the table, and right above it
    Ref<WonLevelAction> wonLevelAction;
    Ref<SceneObject> cat;

    bool AnimationIntroFinished = false;

    bool HasEngine() const { return _engine != nullptr; }
    ::SolitaireEngine& SolitaireEngine() const;  // throws before the level is there
    ::LevelConfig& LevelConfig() const { return SolitaireEngine().LevelConfig(); }
    const std::vector<BaseUserAction*>& ActiveActions() const { return _moves.ActiveActions(); }
    bool IsShownByMove(const TableElement& element) const { return _moves.IsShowing(element); }
    ViewLock UndoLock{"UndoView"};

    // ---- the parts of the screen, and whoever else listens
    template <class Part>
    Ref<Part> FindPart() const {
        for (auto& part : _parts)
            if (auto* found = dynamic_cast<Part*>(part.Find()))
                return *found;
        return {};
    }
    // Until it is removed or gone. Whoever joins from inside an event hears the next one.
    void AddListener(Ref<ILevelListener> listener) { _listeners.push_back(listener); }
    void RemoveListener(const ILevelListener& listener);

    // ---- moves
    void OnCardClicked(CardViewRenderer& card);
    void ExecuteUserAction(BaseUserAction& action) { _moves.ExecuteUserAction(action); }
    void OnBeforeStartViewAction(BaseUserAction& action);
    void OnAfterEndViewAction(BaseUserAction& action);
    void UpdateViews();
    void OnMoveFinished();

    // ---- the end. Won, lost or left: a level is settled once, and then no move starts any more.
    bool IsSettled() const { return _isSettled; }
    void QuitLevel(QuitReason reason);
    void OnEndGameClicked();  // the white flag
    bool CanTakeCard() const;  // some card of the table fits
    Ref<SceneObject> FindHelp() const;  // what the player has for whoever can take none; neither of them: out of moves

    // ---- purchases
    void OnBoughtCards(const List<Card*, 16>& cards);
    void OpenShop(PaymentReason paymentReason);  // for whoever lacks the coins; the level goes on afterwards

    // ---- for the views of moves
    Ref<TableViewRenderer> GetTableViewRenderer(int32_t id) const;
    Ref<CardViewRenderer> GetCardViewRenderer(int32_t id) const;
    template <class View>
    Ref<View> FindView(const TableElement& element) const {
        return dynamic_cast<View*>(GetTableViewRenderer(element.Id).Find());
    }
    void AnimateMissingCards(const List<int32_t>& ids);
    void PlayCardClicked();
    void PlayCardEffect(const CardViewRenderer& card);  // the burst where it lies
    // Over a place on a card: 0, 0 is its lower left corner, 1, 1 the upper right one.
    void PlayBurst(const TemplateRef& burst, CardViewRenderer& card, Vector2 place);
    void ShakeCamera(float duration) { CameraShake->ShakeCamera(duration); }

    void EnableInteractions();
    void DisableInteractions();

protected:
    void DealTo(std::unique_ptr<LevelSurroundings> surroundings, ::LevelConfig config);  // no view is made yet

private:
    void OnStarted() override;
    void OnDestroyed() override;
    Routine Open();
    Routine Deal();
    void OnDealFailed();
    void TellStatistics();
    void CreateLevelEffectViews();
    template <class Call>
    void TellListeners(Call call);
    Routine EndLevel(LevelEndResultState result);
    void ProcessEndState(LevelEndResultState& result);

    LevelMoves _moves{*this};
    std::unique_ptr<LevelSurroundings> _surroundings;
    std::unique_ptr<::LevelConfig> _config;
    std::unique_ptr<::SolitaireEngine> _engine;
    std::vector<Ref<LevelPart>> _parts;
    std::vector<Ref<ILevelListener>> _listeners;
    bool _isSettled = false;
};
