#pragma once

#include "Engine/Templates/Template.h"
#include "View/Level/LevelPart.h"

// Cookies fall out of the bar whose streak has brought them.
class CookieRushLevelViewController : public LevelPart {
public:
    TemplateRef flyingObject;

    void Initialize(LevelViewController& level) override;
    void OnBeforeStartViewAction(BaseUserAction& action) override;

private:
    void DropCookie(Vector3 from, float delay);

    Ref<LevelViewController> _levelViewController;
};
