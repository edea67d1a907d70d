#pragma once

#include "Engine/Text/Label.h"
#include "View/Popup/Popup.h"

// Explains an event. Hides the bars of the home screen, so that only the room is visible behind the popup, and shows one picture after the
// other. Then a tap closes the popup. Each event has its own template.
class LiveEventTutorialPopup : public Popup {
public:
    std::vector<Ref<SceneObject>> elements;  // in the order in which they appear

    static Ref<LiveEventTutorialPopup> Show(std::string_view path, Callback<> callback);
    // Call this for the info button of an event's popup. Hides `popup` until the explanation is closed, but doesn't stop its animations.
    static void ShowInsteadOf(Popup& popup, std::string_view path);

protected:
    void OnStart() override;
    void OnClose() override;

private:
    Routine Reveal();
    void OnTap();

    Callback<> _callback;
    bool _isAnimating = true;
    bool _hidesHome = false;
};

// Announces an event, and tells which level unlocks it.
class LiveEventPreviewPopup : public Popup {
public:
    Ref<Label> lockLabel;

    static Ref<LiveEventPreviewPopup> Show(std::string_view path, int wonLevels);

private:
    void OnBtnBeatClicked();
};
