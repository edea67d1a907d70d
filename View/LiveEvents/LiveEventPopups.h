#pragma once

#include "Engine/Text/Label.h"
#include "View/Popup/Popup.h"

// Explains an event: its pictures appear one after the other before the room alone, and then a tap closes it. Each event has a
// template of its own.
class LiveEventTutorialPopup : public Popup {
public:
    std::vector<Ref<SceneObject>> elements;  // in the order in which they appear

    static Ref<LiveEventTutorialPopup> Show(std::string_view path, Callback<> callback);
    // At the info button of an event's popup, which is out of sight until all is explained. What moves there goes on.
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

// Announces an event, and with which level it begins.
class LiveEventPreviewPopup : public Popup {
public:
    Ref<Label> lockLabel;

    static Ref<LiveEventPreviewPopup> Show(std::string_view path, int wonLevels);

private:
    void OnBtnBeatClicked();
};
