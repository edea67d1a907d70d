#include "Engine/Templates/ComponentTable.h"
#include "View/Level/Mechanics/Propeller/FlyingObjectView.h"

// A copter that looks like a zeppelin. It keeps its size and turns its nose in the direction of its flight.
class ZeppelinView final : public FlyingObjectView {
private:
    void Init(float) override {}
    void UpdateRotation(Vector3 target) override {
        bool isLeft = IsTargetLeft(target);
        Object().SetLocalScale({isLeft ? 1.0f : -1.0f, 1, 1});
        Tilt(isLeft ? 10 : -10);
    }
};
COMPONENT(ZeppelinView, FlyingObjectView)
