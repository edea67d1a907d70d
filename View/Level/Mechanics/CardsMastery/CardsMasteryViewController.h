#pragma once

#include "Engine/Templates/Template.h"
#include "View/Level/LevelPart.h"

// Shows the points that a played card has earned for the CardsMastery event. They rise from where the card lay.
class CardsMasteryViewController : public LevelPart {
public:
    TemplateRef flyingMultiplierCollection;

    void Initialize(LevelViewController& level) override;
    void OnBeforeStartViewAction(BaseUserAction& action) override;

private:
    Ref<LevelViewController> _levelViewController;
};
