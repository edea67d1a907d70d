#pragma once

#include "View/Level/Cards/CardViewRenderer.h"
#include "View/Level/ViewLock.h"

#include <map>

// The table of a level. Holds the views of all its elements by their ids, scales them to fit the screen, and passes events on to them.
class LevelTableViewController : public Component {
public:
    Ref<SceneObject> board;  // scaled so that everything that must be visible fits
    Ref<SceneObject> myTransform;  // on the board: parent of the views
    float largestScale = 1.45f;
    bool KeepsCardsFaceDown = false;  // while true, no card turns face up

    void Initialize(LevelViewController& level);
    Routine IntroAnimation();
    void ShowWithoutAnimation();  // shows the whole table at once, as it looks after the opening
    void FitTo(Rect seen);  // makes this part of the table fill the screen, instead of the part where the elements lie

    // In a tall level, only a part of the table is visible: from its lowest card up to `top`. Set this before the opening.
    struct Window {
        float top = 0;
        float above = 0;  // space on the screen that stays free above the cards
    };
    std::optional<Window> window;
    void ScrollTo(float offset, float duration);  // moves all layers, too; the offset is in the units of the table
    float ScrollOffset() const { return _scrollOffset; }

    // Creates a layer above all cards and older layers, for views that carry cards or cover all of them. It uses the units of the table.
    Ref<SceneObject> AddLayer(std::string_view name);

    Ref<TableViewRenderer> CreateTableViewRenderer(TableElement& element);
    // ShowCard() creates the view of a card that came onto the table during play. RemoveCard() destroys it when an undo has removed the
    // card.
    Ref<CardViewRenderer> ShowCard(Card& card, BaseUserAction& owner);
    void RemoveCard(const Card& card);
    Ref<CardViewRenderer> DetachView(const Card& card);  // removes the view from the table's list; the caller animates and destroys it
    void TurnCardsFaceDown(const List<int32_t>& covered);  // turns covered cards face down, unless they have left the table
    // Creates the view of an element as it looks when all animations have ended. The caller keeps the view: it isn't added to this table.
    Ref<TableViewRenderer> CreateViewWithoutAnimation(TableElement& element);
    Ref<TableViewRenderer> GetTableViewRendererById(int32_t id) const;  // empty if there is no view
    Ref<CardViewRenderer> GetCardViewRendererById(int32_t id) const;

    // Turns all cards face up that nothing covers any more.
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
    bool IsOnTable(const TableViewRenderer& view) const;  // true until the view has left the table, which can be later than in the rules
    void UpdateSiblingIndexesOnReturn();  // restores the drawing order of the level
    // Draws the table above waste and stock while cards fly back from there to the table. Calls can be nested.
    void RaiseAboveAll();
    void LowerAgain();

    bool CanPlayAction() const { return !Lock.IsHeld(); }
    ViewLock Lock{"TableView"};

private:
    static void ShowCurrentState(TableViewRenderer& view);
    void OnLayout() override;
    void FitBoard();
    void PlaceBoard();
    void TurnOpenCardsUp();
    void TurnCoveredCardsDown();
    void CreateMissingViews();
    float FlyInByDepth(std::vector<Ref<TableViewRenderer>> views) const;
    // Returns for each element the length of the longest chain of elements that cover it.
    std::map<int32_t, int> CreateDepthDictionary() const;
    template <class Call>
    void ForEachView(Call call);

    Ref<LevelViewController> _levelViewController;
    std::map<int32_t, Ref<TableViewRenderer>> _viewRenderers;  // may contain views that were destroyed
    Rect _visibleArea;  // the part of the table that must fit on the screen, in the units of the table
    float _scrollOffset = 0;
    int _raiseCount = 0, _originalSiblingIndex = 0;
};
