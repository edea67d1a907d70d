#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Text/Label.h"
#include "GameMechanics/Data/StreakData.h"

struct CardSettingsInfo;

// What a streak pays, and how many times.
class StreakRewardRenderer : public Component {
public:
    Ref<CanvasGroup> group;
    Ref<AtlasImage> picture;
    Ref<SceneObject> multiplierHolder;
    Ref<Label> amountLabel;

    // The surprise, if it is known, shows itself.
    void UpdateView(StreakRewardType type, bool isSuperCopter, const CardSettingsInfo* surprise);
    void UpdateMultiplier(int multiplier);
    void Shake();
    void Leave();  // all of it is on its way

    static std::string_view SpriteOf(StreakRewardType type, bool isSuperCopter);

private:
    int _prevMultiplier = 0;
};
