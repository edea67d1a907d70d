#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Text/Label.h"
#include "GameMechanics/Data/StreakData.h"

struct CardSettingsInfo;

// Shows the reward for a full streak bar, and its multiplier.
class StreakRewardRenderer : public Component {
public:
    Ref<CanvasGroup> group;
    Ref<AtlasImage> picture;
    Ref<SceneObject> multiplierHolder;
    Ref<Label> amountLabel;

    // surprise is the card that a random reward will bring; null if the player mustn't know it yet.
    void UpdateView(StreakRewardType type, bool isSuperCopter, const CardSettingsInfo* surprise);
    void UpdateMultiplier(int multiplier);
    void Shake();
    void Leave();  // fades out the picture, because the whole reward is on its way

    static std::string_view SpriteOf(StreakRewardType type, bool isSuperCopter);

private:
    int _prevMultiplier = 0;
};
