#pragma once

#include "View/LiveEvents/EventIcon.h"

// The icon of Across the Pond on the home screen, with a lantern that swings. Shows how long a run still
// lasts, or when the next one can begin.
class WalkingPathBtnController : public EventIcon {
public:
    Ref<SceneObject> lantern;

private:
    void OnStarted() override;
    std::optional<std::string> FindTimeLabel() const override;
    bool IsAnnounced() const override { return false; }
    void OnClick() override;
};
