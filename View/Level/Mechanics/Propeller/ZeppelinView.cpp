#include "Engine/Templates/ComponentTable.h"
#include "View/Level/Mechanics/Propeller/FlyingObjectView.h"

// Keeps its size and turns its nose to where it flies.
class ZeppelinView final : public FlyingObjectView {
private:
    void Init(float) override {}
    void UpdateRotation(Vector3 target) override {
        bool isLeft = LiesLeft(target);
        Object().SetLocalScale({isLeft ? 1.0f : -1.0f, 1, 1});
        Tilt(isLeft ? 10 : -10);
    }
};
COMPONENT(ZeppelinView, FlyingObjectView)
