#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "View/Level/LevelPart.h"

// The undo button: there as long as a move can be taken back. An owned undo pays for it, or coins; each bought one makes
// the next of the same level dearer.
class UndoViewController : public LevelPart {
public:
    Ref<AtlasImage> undoImage;
    Ref<SceneObject> amountHolder, priceHolder;
    Ref<Label> amountLabel, priceAmount;

    void Initialize(LevelViewController& level) override;
    void UpdateView() override;
    bool UndoEnabled() const;
    void OnClick();

private:
    bool Pay();

    Ref<LevelViewController> _levelViewController;
    int32_t _currentPrice = 0;
};
