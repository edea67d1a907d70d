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

// The screen of one level. It deals the cards, turns taps into moves, and ends the level when it is won, lost or left. The scene is loaded
// again for each level, so nothing has to be reset.
class LevelViewController : public Component {
public:
    Ref<LevelTableViewController> levelTableViewController;
    Ref<LevelStockViewController> stockViewController;
    Ref<::CameraShake> CameraShake;
    Ref<SceneObject> popHolder;  // above all cards: for effects, and for cards that leave the table
    Ref<SceneObject> levelEffectsHolder, overtTopHolderOverlay;  // drawn directly below and directly above the table
    Ref<WonLevelAction> wonLevelAction;
    Ref<SceneObject> cat;

    bool AnimationIntroFinished = false;

    bool HasEngine() const { return _engine != nullptr; }
    ::SolitaireEngine& SolitaireEngine() const;  // throws if the level hasn't been dealt yet
    ::LevelConfig& LevelConfig() const { return SolitaireEngine().LevelConfig(); }
    const std::vector<BaseUserAction*>& ActiveActions() const { return _moves.ActiveActions(); }
    bool IsShownByMove(const TableElement& element) const { return _moves.IsAnimating(element); }
    ViewLock UndoLock{"UndoView"};

    // ---- Parts of the screen and other listeners
    template <class Part>
    Ref<Part> FindPart() const {
        for (auto& part : _parts)
            if (auto* found = dynamic_cast<Part*>(part.Find()))
                return *found;
        return {};
    }
    // Calls the listener until it is removed or destroyed. A listener that is added during an event is called from the next event on.
    void AddListener(Ref<ILevelListener> listener) { _listeners.push_back(listener); }
    void RemoveListener(const ILevelListener& listener);

    // ---- Moves
    void OnCardClicked(CardViewRenderer& card);
    void ExecuteUserAction(BaseUserAction& action) { _moves.ExecuteUserAction(action); }
    void OnBeforeStartViewAction(BaseUserAction& action);
    void OnAfterEndViewAction(BaseUserAction& action);
    void UpdateViews();
    void OnMoveFinished();

    // ---- End of the level
    // A level is settled once, when it is won, lost or left. After that no move starts.
    bool IsSettled() const { return _isSettled; }
    void QuitLevel(QuitReason reason);
    void OnEndGameClicked();  // the player has tapped the white flag
    bool HasPlayableCard() const;  // true if a card of the table can be played now
    // Returns the picture of a tool that the player owns and that can still help, or an empty Ref. The player is out of moves if there is
    // no such tool, the stock is empty, and HasPlayableCard() is false.
    Ref<SceneObject> FindUsableTool() const;

    // ---- Purchases
    void OnBoughtCards(const List<Card*, 16>& cards);
    void OpenShop(PaymentReason paymentReason);  // called when the player lacks coins; the level continues afterwards

    // ---- For the views of moves
    Ref<TableViewRenderer> GetTableViewRenderer(int32_t id) const;
    Ref<CardViewRenderer> GetCardViewRenderer(int32_t id) const;
    template <class View>
    Ref<View> FindView(const TableElement& element) const {
        return dynamic_cast<View*>(GetTableViewRenderer(element.Id).Find());
    }
    void AnimateMissingCards(const List<int32_t>& ids);
    void PlayCardClicked();
    void PlayCardEffect(const CardViewRenderer& card);  // plays the particle burst where the card lies
    // Plays an effect above a card. The point {0, 0} is the card's lower left corner, {1, 1} its upper right one.
    void PlayBurst(const TemplateRef& burst, CardViewRenderer& card, Vector2 pointOnCard);
    void ShakeCamera(float duration) { CameraShake->ShakeCamera(duration); }

    void EnableInteractions();
    void DisableInteractions();

protected:
    void CreateEngine(std::unique_ptr<LevelContext> context, ::LevelConfig config);  // creates no views yet

private:
    void OnStarted() override;
    void OnDestroyed() override;
    Routine Open();
    Routine Deal();
    void OnDealFailed();
    void StartStatistics();
    void CreateLevelEffectViews();
    template <class Call>
    void NotifyListeners(Call call);
    Routine ShowResult(LevelEndResultState result);
    void ProcessEndState(LevelEndResultState& result);

    LevelMoves _moves{*this};
    std::unique_ptr<LevelContext> _context;
    std::unique_ptr<::LevelConfig> _config;
    std::unique_ptr<::SolitaireEngine> _engine;
    std::vector<Ref<LevelPart>> _parts;
    std::vector<Ref<ILevelListener>> _listeners;
    bool _isSettled = false;
};
