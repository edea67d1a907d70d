#pragma once

#include "Engine/Scene/Component.h"

class LevelViewController;

// Keeps the views of the waste, the cards that were drawn or played, in the same order as in the engine. Deactivates all but the top ones,
// because the others are covered.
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
