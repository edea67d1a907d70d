#include "View/Tutorials/GameTutorial.h"

#include "Engine/Input/Input.h"
#include "View/Common/CanvasUtil.h"
#include "View/Home/HomeScreenController.h"
#include "View/Tutorials/RunningTutorial.h"

Routine GameTutorial::Show(Ref<HomeScreenController> home, GameTutorial game) {
    auto canStart = [&game] { return RunningTutorial::CanStart(game.Step, /*isRecorded=*/true) && game.CanStart(); };
    if (!canStart())
        co_return;

    co_await home->WaitForPlayer();
    auto icon = home->icons->Find(game.Icon);
    if (!canStart() || !icon || !icon->IsActive())
        co_return;  // the event has ended, or the player has opened it already
    RunningTutorial tutorial(game.Step, /*isRecorded=*/true);
    if (game.Prepare)
        game.Prepare();
    co_await TutorialHighlight::Show({.Target = icon, .AnchorPosition = AnchorPosition::RightCenter, .BlocksOtherTouches = true},
                                     [&game] { return PopupManager::Instance().NumOfPopups() > 0 || !game.CanStart(); });

    auto popup = PopupManager::Instance().TopPopup();
    if (!popup)
        co_return;
    bool hasSeenAll = co_await game.Explain(popup);
    if (hasSeenAll)
        tutorial.End();
}

Answer<bool> GameTutorial::Hint(Ref<Popup> popup, TutorialInfo info, std::function<bool()> isDone) {
    if (!popup || PopupManager::Instance().TopPopup() != popup)
        co_return false;
    co_return co_await TutorialHighlight::Show(std::move(info), std::move(isDone));
}

Ref<LiveEventTutorialComponent> GameTutorial::AddMessages(Popup& popup, std::string_view path) {
    auto messages = SceneObject::FromTemplate(path, popup.mainHolder);
    CanvasUtil::AddCanvasAndRaycaster(*messages, PopupManager::AbovePopups);
    return messages->Get<LiveEventTutorialComponent>();
}

Answer<bool> GameTutorial::ShowMessages(Ref<LiveEventTutorialComponent> messages, std::vector<Ref<SceneObject>> parts) {
    if (!messages)
        co_return false;

    std::vector<Ref<Canvas>> canvases;  // draw the parts in front of the dimmed popup
    int order = PopupManager::AbovePopups;
    for (auto& part : parts)
        canvases.push_back(CanvasUtil::AddCanvas(*part, ++order));
    Finally removeCanvases([&canvases] {
        for (auto& canvas : canvases)
            CanvasUtil::RemoveCanvasAndRaycaster(canvas, {});
    });

    co_await messages->ShowNextStep();
    co_return static_cast<bool>(messages);
}

Routine GameTutorial::Pause(float seconds) {
    TouchBlocker blocker;
    co_await Seconds(seconds);
}

GameTutorial::TouchBlocker::TouchBlocker() { Input::SetEnabled(false); }
GameTutorial::TouchBlocker::~TouchBlocker() { Input::SetEnabled(true); }
