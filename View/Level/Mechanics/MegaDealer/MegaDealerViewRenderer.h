#pragma once

#include "GameMechanics/Mechanics/MegaDealer/MegaDealer.h"
#include "View/Level/Cards/CardViewRenderer.h"
#include "View/Level/ProgressUnits.h"

// View of a mega dealer: a box that deals new cards. A card rises out of the box, a little with every move, and a row of marks shows how
// many moves are left.
class MegaDealerViewRenderer final : public ElementViewRenderer<MegaDealer> {
public:
    Ref<SceneObject> cardHolder, bottomCardPosition, topCardPosition, myPanelRect, btnPush;
    Ref<SceneObject> spawnPosition;  // above the rim, where the dealt cards start
    Ref<ProgressUnits> progressHolder;

    void Initialize() override;
    void UpdateView() override;
    void PrepareForOpening() override;
    void FlyIn(float delay) override;
    std::optional<Rect> VisibleRect() const override;

    void UpdateForSpawn();  // shows the card at the top and moves the button, before the box deals
    Tween Squash();
    void StartFromBeginning();  // lets the next card start at the bottom

private:
    struct State {
        int counter = 0, cap = 0;
        bool isShown = false;
        bool operator==(const State&) const = default;
    };

    void MoveCard(float height, float duration);  // height: 0 is the lowest position of the card, 1 the highest
    void Refill();

    std::optional<State> _shownState;  // the state that the view shows, or that a running animation leads to
};
