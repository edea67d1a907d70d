#pragma once

#include "Model/Tutorial/TutorialStep.h"
#include "View/Home/HomeStep.h"
#include "View/LiveEvents/LiveEventTutorialComponent.h"
#include "View/Popup/Popup.h"
#include "View/Tutorials/TutorialHighlight.h"

// The tutorial of an event that appears for the first time. An arrow leads the player from the home screen to
// its icon, and the event is explained in its popup.
//
//     static Routine ShowBlackJack(Ref<HomeScreenController> home, LevelOutcome) {
//         co_await GameTutorial::Show(home, {TutorialStep::BlackJackIntroduction, "BlackJack", CanStart, Prepare, Explain});
//     }
//     HOME_STEP(Tutorials, ShowBlackJack)
//
// If the player leaves before the end, the tutorial starts again with the next visit.
struct GameTutorial {
    TutorialStep Step;
    const char* Icon;  // name of the icon in HomeButtons.h
    bool (*CanStart)();
    void (*Prepare)();                          // prepares the event before its popup opens; may be null
    Answer<bool> (*Explain)(Ref<Popup> popup);  // returns whether the player has seen all of it

    static Routine Show(Ref<HomeScreenController> home, GameTutorial game);

    // Shows a hint in the popup until isDone() is true. Returns false if the popup was closed, or if another popup covers it.
    static Answer<bool> Hint(Ref<Popup> popup, TutorialInfo info, std::function<bool()> isDone);
    // Shows the next message in front of the popup until the player taps. Dims everything in the popup except brightParts. Returns false if
    // the popup was closed.
    static Answer<bool> ShowNextMessage(Ref<LiveEventTutorialComponent> messages, std::vector<Ref<SceneObject>> brightParts);
    // Adds the messages for ShowNextMessage() to the popup. `path` is the path of their template.
    static Ref<LiveEventTutorialComponent> AddMessages(Popup& popup, std::string_view path);
    static Routine Pause(float seconds);

    // Disables taps while it exists. For the moments between two hints.
    struct TouchBlocker {
        TouchBlocker();
        TouchBlocker(const TouchBlocker&) = delete;
        ~TouchBlocker();
    };
};
