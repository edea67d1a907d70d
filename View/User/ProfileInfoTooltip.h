#pragma once

#include "View/Tooltips/TooltipPopup.h"

struct User;

// A tooltip at a player's row. A tap on it opens the player's profile.
class ProfileInfoTooltip : public TooltipPopup {
public:
    static Ref<ProfileInfoTooltip> Show(const User& user, const SceneObject& source, TooltipPosition tooltipPosition);

private:
    bool CloseOnInsideClick() const override { return false; }
    void Click();

    int64_t _userId = 0;
};
