#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"
#include "View/Level/LevelPart.h"

// The undo button, visible as long as there is a move to undo. Costs an undo that the player owns, or coins. Each undo that is bought makes
// the next one in the same level more expensive.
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
