#pragma once

#include "View/LiveEvents/EventIcon.h"

// The icon of the event Across the Pond on the home screen, with a lantern that swings. Shows the remaining time of the player's run, or
// when the next run can begin.
class WalkingPathBtnController : public EventIcon {
public:
    Ref<SceneObject> lantern;

private:
    void OnStarted() override;
    std::optional<std::string> FindTimeLabel() const override;
    bool IsAnnounced() const override { return false; }
    void OnClick() override;
};
