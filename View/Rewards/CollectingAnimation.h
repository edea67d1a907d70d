#pragma once

#include "View/Rewards/ItemDisplayer.h"

ENUM(ExpansionMode, int32_t, UPWARD, EXPLOSION)

// A coin, a star or the like that flies into a counter. It springs out of its place, slows down and jumps to the counter, which then shows
// the amount that it brings. Created by CollectingEffectController.
class CollectingAnimation : public Component {
public:
    float initialRevealDuration = 0;  // seconds before it moves
    float moveUpFactor = 8, moveHorizontalFactor = 3;  // units per fixed step at the beginning
    float scaleDiminutionFactor = 2;                   // 2: arrives at half its size
    float expansionDuration = 1, animationSpeed = 2;   // the spread takes expansionDuration / animationSpeed seconds
    float jumpDuration = 0;                            // 0: depends on the distance
    std::string SoundName = "collect_coin";
    bool vibrate = false;
    Vector3 targetScale{1.2f, 1.2f, 1.2f};  // the target grows to this scale, then returns to 1

    struct Flight {
        HeldAmount held;  // what it brings to the counter
        Ref<SceneObject> target;
        ::ExpansionMode expansionMode = ::ExpansionMode::UPWARD;
        bool playAudio = true;
    };
    void Fly(Flight flight);

protected:
    int64_t Quantity() const { return _flight.held.Amount(); }  // 0 after it has arrived
    virtual void OnExpansionDone() {}

private:
    void OnUpdate() override;
    void OnDisabled() override;
    void OnDestroyed() override { DeliverAmount(); }
    void DeliverAmount() { _flight.held = {}; }  // the counter shows it from now on
    Routine StartAnimation();
    Routine MoveAwayFromStart();

    Flight _flight;
    bool _isFlying = false;
};
