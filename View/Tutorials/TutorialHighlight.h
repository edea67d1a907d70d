#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Images/RawImage.h"
#include "Engine/Layout/PanelRectExtensions.h"
#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Singletons/ActorSingletonPersistent.h"
#include "Engine/Text/Label.h"

#include <functional>

// What a hint points at, and what it says.
struct TutorialInfo {
    Ref<SceneObject> Target;
    ::AnchorPosition AnchorPosition = ::AnchorPosition::TopCenter;  // arrow and words stand there, or opposite if there is no room
    std::string Message = {};                                       // a term; none: a bare arrow
    std::vector<std::string> Parameters = {};                       // in it
    bool BlocksOthers = false;                                      // only the target can be touched
    std::vector<Ref<SceneObject>> OnTarget = {};                    // stays as bright as the target, and free of words if there is room
};

// Above all screens and popups. One hint at a time stands there; it outlives scenes, its hints don't.
class TutorialOverlay : public ActorSingletonPersistent<TutorialOverlay> {
public:
    static constexpr int SortingOrder = 1040;

    bool IsOpen() const { return Object().ChildCount() > 0; }
    void CloseAll() { Object().DestroyChildren(); }

private:
    void OnCreated() override;
};

// An arrow that bounces beside its target, and Tansy, who says what it is for. With words, or when nothing else can be touched,
// all but the target is dimmed.
class TutorialHighlight : public Component {
public:
    Ref<CanvasGroup> canvasGroup;
    Ref<RawImage> raycastImage;
    Ref<SceneObject> tutorialArrow, arrowImage, tutorialMessage;
    Ref<Label> messageLabel;

    // The one way to give a hint: it stands there until the condition holds, and answers whether it did. Otherwise the target has
    // gone, can't be seen any more (destroyed, hidden, slid away, on another page, under a popup), or something has closed all
    // hints. However it ends, everything is as before. Another one waits until this is over.
    static Answer<bool> Show(TutorialInfo info, std::function<bool()> isOver);
    // The same until a tap anywhere, for what must be read: whoever is asked something meanwhile sees it again afterwards.
    static Answer<bool> Tell(TutorialInfo info);
    static std::function<bool()> TapAnywhere();  // a finger comes down, but not in the first moment

    Ref<SceneObject> Target() const { return _info.Target; }
    // For those who play by themselves: taps where nothing else can be tapped, or wherever a hint points.
    static bool Follow(bool alsoByChoice = false);

private:
    void Initialize(const TutorialInfo& info);
    void OnLateUpdate() override { Place(); }
    void Place();

    TutorialInfo _info;
    Vector3 _away;            // from the target, on whose side all stands
    Rect _screen;             // for which that side was chosen
    uint64_t _lastPress = 0;  // of a finger, when it was
};
