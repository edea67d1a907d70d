#pragma once

#include "Engine/Templates/Template.h"
#include "View/Level/LevelPart.h"

// Shows the cookies that a full streak has earned for the CookieRush event. They fall out of the streak bar.
class CookieRushLevelViewController : public LevelPart {
public:
    TemplateRef flyingObject;

    void Initialize(LevelViewController& level) override;
    void OnBeforeStartViewAction(BaseUserAction& action) override;

private:
    void DropCookie(Vector3 from, float delay);

    Ref<LevelViewController> _levelViewController;
};
