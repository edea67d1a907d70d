#pragma once

#include "Engine/Templates/Template.h"
#include "View/Level/LevelPart.h"

class ScrollLevelEffect;

// A flag at the top of a tall level, visible as long as there are more cards above the visible part. Ignores Show() until the level has
// opened.
class ScrollLevelFlagsContainerView : public Component {
public:
    Ref<SceneObject> flag;  // starts above the screen
    bool IgnoreUpdates = true;

    void Show(bool isShown);

private:
    void OnCreated() override { _hiddenY = flag->LocalPosition().y; }

    float _hiddenY = 0;
    bool _shown = false;
};

// A pattern of stitched peaks that moves upwards behind the cards.
class ScrollStartView : public Component {
public:
    float animationOffset = 150, animationDuration = 0.4f;
    Ref<SceneObject> scrollStartImage;

private:
    void OnEnabled() override;
    void OnDisabled() override;
};

// Shows in a tall level that there are more cards above the visible part: with a flag, and with a pattern that moves upwards. Also marks
// the upper end of the table.
class ScrollLevelEffectView final : public LevelPart {
public:
    TemplateRef banner;  // contains the flag
    Ref<SceneObject> startObject, endObject;
    float roomForFlag = 0;

    void Initialize(LevelViewController& level) override;
    void AnimateStartFlow() override;
    void UpdateView() override;

private:
    ScrollLevelEffect* _scrollLevelEffect = nullptr;
    Ref<ScrollLevelFlagsContainerView> _flag;
};
