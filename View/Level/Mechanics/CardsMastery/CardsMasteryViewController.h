#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Templates/Template.h"
#include "Engine/Text/Label.h"
#include "View/Level/LevelPart.h"

// "+12" on a card of the colour that counts.
class CardsMasteryPoints : public Component {
public:
    Ref<AtlasImage> backgroundImage;
    Ref<Label> amountLabel;
};

// The points that a card has earned rise from where it lay.
class CardsMasteryViewController : public LevelPart {
public:
    TemplateRef flyingMultiplierCollection;

    void Initialize(LevelViewController& level) override;
    void OnBeforeStartViewAction(BaseUserAction& action) override;

private:
    Ref<LevelViewController> _levelViewController;
};
