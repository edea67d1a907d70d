#include "View/Tutorials/GameTutorial.h"

#include "Engine/Input/Input.h"
#include "View/Common/CanvasUtil.h"
#include "View/Home/HomeScreenController.h"
#include "View/Tutorials/RunningTutorial.h"

// Introduces an event to a player who hasn't seen it yet: points at its icon on the home screen until the player opens it, then explains
// the event in its popup.
Routine GameTutorial::Show(Ref<HomeScreenController> home, GameTutorial game) {
    constexpr bool AlsoForOldSaves = true;  // otherwise players who had started before the game had this event wouldn't see its tutorial
    auto canStart = [&game] { return RunningTutorial::CanStart(game.Step, AlsoForOldSaves) && game.CanStart(); };
    if (!canStart())
        co_return;

    co_await home->WaitForPlayer();
    auto icon = home->icons->Find(game.Icon);
    if (!canStart() || !icon || !icon->IsActive())
        co_return;  // the event has ended, or the player has opened it already

    RunningTutorial tutorial(game.Step, AlsoForOldSaves);
    if (game.Prepare)
        game.Prepare();
    co_await TutorialHighlight::Show({.Target = icon, .AnchorPosition = AnchorPosition::RightCenter, .BlocksOtherTouches = true},
                                     [&game] { return PopupManager::Instance().NumOfPopups() > 0 || !game.CanStart(); });

    auto popup = PopupManager::Instance().TopPopup();
    if (!popup)
        co_return;
    bool hasSeenAll = co_await game.Explain(popup);
    if (hasSeenAll)
        tutorial.MarkAsSeen();
}

// Points at a part of the popup. Returns false if the popup was closed, or if another popup lies over it.
Answer<bool> GameTutorial::Hint(Ref<Popup> popup, TutorialInfo info, std::function<bool()> isDone) {
    if (!popup || PopupManager::Instance().TopPopup() != popup)
        co_return false;
    co_return co_await TutorialHighlight::Show(std::move(info), std::move(isDone));
}

// Adds the messages that ShowNextMessage() shows one after the other. They are destroyed together with the popup.
Ref<LiveEventTutorialComponent> GameTutorial::AddMessages(Popup& popup, std::string_view path) {
    auto messages = SceneObject::FromTemplate(path, popup.mainHolder);
    CanvasUtil::AddCanvasAndRaycaster(*messages, PopupManager::AbovePopups);
    return messages->Get<LiveEventTutorialComponent>();
}

// Shows the next message of a tutorial in front of a popup, until the player taps. Everything else in the popup is dimmed, except
// brightParts. Returns false if the popup was closed.
Answer<bool> GameTutorial::ShowNextMessage(Ref<LiveEventTutorialComponent> messages, std::vector<Ref<SceneObject>> brightParts) {
    if (!messages)
        co_return false;

    std::vector<Ref<Canvas>> canvases;  // draw the bright parts in front of the dimming
    int order = PopupManager::AbovePopups;
    for (auto& part : brightParts)
        canvases.push_back(CanvasUtil::AddCanvas(*part, ++order));
    Finally removeCanvases([&canvases] {
        for (auto& canvas : canvases)
            CanvasUtil::RemoveCanvasAndRaycaster(canvas, /*raycaster=*/{});
    });

    co_await messages->ShowNextStep();
    bool isPopupStillOpen = static_cast<bool>(messages);  // the messages are destroyed together with the popup
    co_return isPopupStillOpen;
}

// Waits between two hints. The player can't tap anything meanwhile.
Routine GameTutorial::Pause(float seconds) {
    TouchBlocker blocker;
    co_await Seconds(seconds);
}

GameTutorial::TouchBlocker::TouchBlocker() { Input::SetEnabled(false); }
GameTutorial::TouchBlocker::~TouchBlocker() { Input::SetEnabled(true); }
