#pragma once

#include "Engine/Scene/Component.h"

class LevelViewController;

// Keeps the waste in the engine's order. Deactivates all cards except the top ones, because they are covered.
class WastePileOverdrawController : public Component {
public:
    int MaxVisibleChildrens = 5;

    void UpdateChildrenSiblingIndex();
    void UpdateOverdraw();

private:
    void OnStarted() override;
    void OnChildrenChanged() override;

    Ref<LevelViewController> _levelViewController;
    bool _isUpdating = false;
};
