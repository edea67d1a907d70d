#pragma once

#include "GameMechanics/Mechanics/MegaDealer/MegaDealer.h"
#include "View/Level/Cards/CardViewRenderer.h"
#include "View/Level/ProgressUnits.h"

// A box with a card that rises out of it from move to move, and a mark for each move that is left.
class MegaDealerViewRenderer final : public ElementViewRenderer<MegaDealer> {
public:
    Ref<SceneObject> cardHolder, bottomCardPosition, topCardPosition, myPanelRect, btnPush;
    Ref<SceneObject> spawnPosition;  // above the rim, where a card has come out
    Ref<ProgressUnits> progressHolder;

    void Initialize() override;
    void UpdateView() override;
    void PrepareForOpening() override;
    void FlyIn(float delay) override;
    std::optional<Rect> SeenRect() const override;

    void UpdateForSpawn();  // the card is up, and somebody pushes the button
    Tween Squash();
    void StartFromBeginning();  // with the next card

private:
    struct Look {
        int counter = 0, cap = 0;
        bool isShown = false;
        bool operator==(const Look&) const = default;
    };

    void MoveCard(float share, float duration);
    void Refill();

    std::optional<Look> _look;  // what it has or is changing to
};
