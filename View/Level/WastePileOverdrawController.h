#pragma once

#include "Engine/Scene/Component.h"

class LevelViewController;

// Keeps the waste in the engine's order, and only its top cards switched on: nobody sees the others.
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
