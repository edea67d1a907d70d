#pragma once

#include "Model/Tutorial/TutorialStep.h"
#include "View/Home/HomeStep.h"
#include "View/LiveEvents/LiveEventTutorialComponent.h"
#include "View/Popup/Popup.h"
#include "View/Tutorials/TutorialHighlight.h"

// A game that is there for the first time: an arrow leads from home to its icon, and what it is about is shown in its popup.
//
//     static Routine ShowBlackJack(Ref<HomeScreenController> home, HomeNews) {
//         co_await GameTutorial::Show(home, {TutorialStep::BlackJackIntroduction, "BlackJack", CanStart, Prepare, Explain});
//     }
//     HOME_STEP(Tutorials, ShowBlackJack)
//
// Whoever leaves half-way sees it again with the next visit.
struct GameTutorial {
    TutorialStep Step;
    const char* Icon;  // in home's left column
    bool (*CanStart)();
    void (*Prepare)();                          // the game, before its popup opens; may be none
    Answer<bool> (*Explain)(Ref<Popup> popup);  // whether the player has seen all of it

    static Routine Show(Ref<HomeScreenController> home, GameTutorial game);

    // In the popup, until the condition holds. False: the popup has gone, or something lies on it.
    static Answer<bool> Hint(Ref<Popup> popup, TutorialInfo info, std::function<bool()> isDone);
    // The next message over the popup, which is dimmed but for these parts.
    static Answer<bool> Tell(Ref<LiveEventTutorialComponent> messages, std::vector<Ref<SceneObject>> parts);
    static Ref<LiveEventTutorialComponent> AddMessages(Popup& popup, std::string_view path);
    static Routine Pause(float seconds);

    // Nothing can be touched while this lives: for moments between two hints.
    struct Watching {
        Watching();
        Watching(const Watching&) = delete;
        ~Watching();
    };
};
