#pragma once

#include "View/LiveEvents/EventIcon.h"

// The pond beside the room, with a lantern that swings: how long a run lasts yet, or when the next one may begin.
class WalkingPathBtnController : public EventIcon {
public:
    Ref<SceneObject> lantern;

private:
    void OnStarted() override;
    std::optional<std::string> FindTimeLabel() const override;
    bool IsAnnounced() const override { return false; }
    void OnClick() override;
};
