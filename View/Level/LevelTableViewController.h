#pragma once

#include "View/Level/Cards/CardViewRenderer.h"
#include "View/Level/ViewLock.h"

#include <map>

// The table: a view for every element of the level, by id.
class LevelTableViewController : public Component {
public:
    Ref<SceneObject> myTransform;  // holds the views; scaled so that the board fits
    float largestScale = 1.45f;

    void Initialize(LevelViewController& level);
    bool IsOpeningFinished() const { return _isOpeningFinished; }
    int OriginalSiblingIndex() const { return _originalSiblingIndex; }

    Ref<TableViewRenderer> CreateTableViewRenderer(TableElement& element);
    Ref<TableViewRenderer> GetTableViewRendererById(int32_t id) const;  // none when there is no view
    Ref<CardViewRenderer> GetCardViewRendererById(int32_t id) const;

    // Turns every card up that lies free now.
    Routine RevealOpenCards();
    void AnimateMissingCards(const List<int32_t>& ids);

    void OnCardSpawned(CardViewRenderer& card, BaseUserAction& owner);
    void OnBeforeStartViewAction(BaseUserAction& action);
    void OnAfterEndViewAction(BaseUserAction& action);
    void OnFinishViewAction(BaseUserAction& action);
    void UpdateOnSiblingIndexChanged();
    void UpdateSiblingIndexesOnReturn();  // back into the order of the level

    bool CanPlayAction() const { return !Lock.IsHeld(); }
    ViewLock Lock{"TableView"};

private:
    void OnLayout() override;
    Routine IntroAnimation();
    std::map<int32_t, int> CreateDepthDictionary() const;
    template <class Call>
    void ForEachView(Call call);

    Ref<LevelViewController> _levelViewController;
    std::map<int32_t, Ref<TableViewRenderer>> _viewRenderers;  // also of views that have gone
    Rect _board;  // around all cards
    int _originalSiblingIndex = 0;
    bool _isOpeningFinished = false;
};
