#pragma once

#include "View/Areas/AreaPropAnimationBase.h"

// A piece made of several parts: its direct children, in their order.
class AreaPropAnimationGroup : public AreaPropAnimationBase {
protected:
    std::vector<Ref<AreaPropAnimationBase>> _props;

    static Tween Animate(AreaPropAnimationBase& prop, float speed) { return prop.CreateBuildTween(/*showParticle=*/false, speed); }

private:
    void OnCreated() override;
    void SetPicture(const std::string& ending) override;
    void ShowStart() override;
    void ShowEnd() override;
    void Stop() override;
};

// Builds all parts at the same time.
class AreaPropAnimationParallel : public AreaPropAnimationGroup {
    Tween Animate(float speed) override;
};

// Builds one part after the other.
class AreaPropAnimationSequence : public AreaPropAnimationGroup {
public:
    float intervalDuration = 0.3f;

private:
    Tween Animate(float speed) override;
};
