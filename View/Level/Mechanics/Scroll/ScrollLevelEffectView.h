#pragma once

#include "Engine/Templates/Template.h"
#include "View/Level/LevelPart.h"

class ScrollLevelEffect;

// A flag that comes down from above as long as there is more to come. It follows the level only once that has been opened.
class ScrollLevelFlagsContainerView : public Component {
public:
    Ref<SceneObject> flag;  // begins at its upper place, out of sight
    bool IgnoreUpdates = true;

    void Show(bool isShown);

private:
    void OnCreated() override { _hiddenAt = flag->LocalPosition().y; }

    float _hiddenAt = 0;
    bool _shown = false;
};

// Peaks that run upwards behind the cards.
class ScrollStartView : public Component {
public:
    float animationOffset = 150, animationDuration = 0.4f;
    Ref<SceneObject> scrollStartImage;

private:
    void OnEnabled() override;
    void OnDisabled() override;
};

// Of a tall level: the flag, the peaks that run, and what marks the table's upper end.
class ScrollLevelEffectView final : public LevelPart {
public:
    TemplateRef banner;  // with the flag
    Ref<SceneObject> startObject, endObject;
    float roomForFlag = 0;

    void Initialize(LevelViewController& level) override;
    void AnimateStartFlow() override;
    void UpdateView() override;

private:
    ScrollLevelEffect* _scrollLevelEffect = nullptr;
    Ref<ScrollLevelFlagsContainerView> _flag;
};
