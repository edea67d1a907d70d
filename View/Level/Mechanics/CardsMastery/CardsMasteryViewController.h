#pragma once

#include "Engine/Templates/Template.h"
#include "View/Level/LevelPart.h"

// The points that a card has earned rise from where it lay.
class CardsMasteryViewController : public LevelPart {
public:
    TemplateRef flyingMultiplierCollection;

    void Initialize(LevelViewController& level) override;
    void OnBeforeStartViewAction(BaseUserAction& action) override;

private:
    Ref<LevelViewController> _levelViewController;
};
