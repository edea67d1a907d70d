#pragma once

#include "View/Level/Cards/CardViewRenderer.h"
#include "View/Level/ViewLock.h"

#include <map>

// The table: a view for every element of the level, by id.
class LevelTableViewController : public Component {
public:
    Ref<SceneObject> board;        // scaled so that all that is seen of the table fits
    Ref<SceneObject> myTransform;  // on the board: holds the views
    float largestScale = 1.45f;
    bool HoldsFaces = false;       // no card turns up yet

    void Initialize(LevelViewController& level);
    Routine IntroAnimation();
    void ShowAtRest();       // all of it at once, as it lies after the opening
    void FitTo(Rect seen);   // shows this much of the table, whatever lies there

    // Of a tall level only this much is seen, from its lowest card up to the window's top. Set before the opening.
    struct Window {
        float top = 0;
        float above = 0;  // room on the screen that the cards below it leave free
    };
    std::optional<Window> window;
    void ScrollTo(float offset, float duration);  // with all layers, in the table's units
    float ScrollOffset() const { return _scrollOffset; }

    // Above all cards of the table and above older layers, in the table's units: for what carries cards, or lies over them.
    Ref<SceneObject> AddLayer(std::string_view name);

    Ref<TableViewRenderer> CreateTableViewRenderer(TableElement& element);
    // A card that came onto the table during play, and one that never did after all.
    Ref<CardViewRenderer> ShowCard(Card& card, BaseUserAction& owner);
    void RemoveCard(const Card& card);
    Ref<CardViewRenderer> TakeOut(const Card& card);  // for whoever shows how it goes, and destroys it then
    void TurnDown(const List<int32_t>& covered);      // new cards lie on them, if they are still there
    // A view as if it had always been there.
    Ref<TableViewRenderer> CreateViewAtRest(TableElement& element);
    Ref<TableViewRenderer> GetTableViewRendererById(int32_t id) const;  // none when there is no view
    Ref<CardViewRenderer> GetCardViewRendererById(int32_t id) const;

    // Turns every card up that lies free now.
    Routine RevealOpenCards();
    void AnimateMissingCards(const List<int32_t>& ids);

    void UpdateViews();
    void OnCardSpawned(CardViewRenderer& card, BaseUserAction& owner);
    void OnBeforeStartViewAction(BaseUserAction& action);
    void OnAfterEndViewAction(BaseUserAction& action);
    void OnFinishViewAction(BaseUserAction& action);
    void OnShownBoosterInfo();
    void OnHideBoosterInfo();
    void UpdateOnSiblingIndexChanged();
    bool LiesHere(const TableViewRenderer& view) const;  // its element may have gone, but that hasn't been shown yet
    void UpdateSiblingIndexesOnReturn();  // back into the order of the level
    // Above waste and stock, as long as cards fly back from there.
    void RaiseAboveAll();
    void LowerAgain();

    bool CanPlayAction() const { return !Lock.IsHeld(); }
    ViewLock Lock{"TableView"};

private:
    static void PutToRest(TableViewRenderer& view);
    void OnLayout() override;
    void FitBoard();
    void PlaceBoard();
    void TurnOpenCardsUp();
    void TurnCoveredCardsDown();
    void ShowWhatIsMissing();
    std::map<int32_t, int> CreateDepthDictionary() const;
    template <class Call>
    void ForEachView(Call call);

    Ref<LevelViewController> _levelViewController;
    std::map<int32_t, Ref<TableViewRenderer>> _viewRenderers;  // also of views that have gone
    Rect _seen;  // around all that must fit on the screen
    float _scrollOffset = 0;
    int _raised = 0, _placeWhenLow = 0;
};
