#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Images/RawImage.h"
#include "Engine/Layout/PanelRectExtensions.h"
#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Singletons/ActorSingletonPersistent.h"
#include "Engine/Text/Label.h"

#include <functional>

// What a hint points at, and its text.
struct TutorialInfo {
    Ref<SceneObject> Target;
    // The side of the target on which arrow and text appear. If there is no room, they appear on the opposite side.
    ::AnchorPosition AnchorPosition = ::AnchorPosition::TopCenter;
    std::string Message = {};                                       // key of the text; empty: only an arrow
    std::vector<std::string> Parameters = {};                       // of the text
    bool BlocksOtherTouches = false;                                      // only the target can be touched
    std::vector<Ref<SceneObject>> AlsoHighlighted = {};  // objects that stay bright, too; not covered by the text if possible
};

// The layer that shows hints, above all screens and popups. Shows one hint at a time. When the scene changes, the layer stays, but an open
// hint ends.
class TutorialOverlay : public ActorSingletonPersistent<TutorialOverlay> {
public:
    static constexpr int SortingOrder = 1040;

    bool IsOpen() const { return Object().ChildCount() > 0; }
    void CloseAll() { Object().DestroyChildren(); }

private:
    void OnCreated() override;
};

// A hint: an arrow that bounces beside its target, and Tansy, the guide, who explains it. If there is a text, or
// if only the target can be touched, everything else is dimmed.
class TutorialHighlight : public Component {
public:
    Ref<CanvasGroup> canvasGroup;
    Ref<RawImage> raycastImage;
    Ref<SceneObject> tutorialArrow, arrowImage, tutorialMessage;
    Ref<Label> messageLabel;

    // Shows a hint until isOver() is true, and returns true then. Returns false if the hint ends earlier: the target was destroyed,
    // or can't be seen any more (hidden, moved away, on another page, below a popup), or all hints were closed. Restores everything
    // in any case. If another hint is open, waits until it is over.
    static Answer<bool> Show(TutorialInfo info, std::function<bool()> isOver);
    // Like Show(), but ends with a tap anywhere. For texts that the player must read: if a popup interrupts the hint, it is shown again
    // afterwards.
    static Answer<bool> ShowUntilTap(TutorialInfo info);
    static std::function<bool()> TapAnywhere();  // returns an isOver for Show(): true after a touch, except in the first moment

    Ref<SceneObject> Target() const { return _info.Target; }
    // For automatic players. Taps the target of a hint if nothing else can be tapped. With alsoOptional, taps the target of any hint.
    // Returns false if there is no such hint.
    static bool Follow(bool alsoOptional = false);

private:
    void Initialize(const TutorialInfo& info);
    void OnLateUpdate() override { Place(); }
    void Place();
    void PlaceArrow(Vector3 tip);
    void PlaceMessage(Vector3 arrowTip);

    TutorialInfo _info;
    Vector3 _direction;  // direction from the target to arrow and text
    Rect _screen;  // the safe area for which _direction was chosen
    uint64_t _lastPress = 0;  // frame of the last touch when _direction was chosen
};
