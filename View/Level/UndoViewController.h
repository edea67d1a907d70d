#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "View/Level/ViewLock.h"

class LevelViewController;

// The undo button: there as long as a move can be taken back. An owned undo pays for it, or coins; each bought one makes
// the next of the same level dearer.
class UndoViewController : public Component {
public:
    Ref<AtlasImage> undoImage;
    Ref<SceneObject> amountHolder, priceHolder;
    Ref<Label> amountLabel, priceAmount;

    void Initialize(LevelViewController& level);
    bool UndoEnabled() const;
    void OnClick();

    ViewLock Lock{"UndoView"};

private:
    void OnActionsUpdated();
    void UpdateView();
    bool Pay();

    Ref<LevelViewController> _levelViewController;
    int32_t _currentPrice = 0;
};
