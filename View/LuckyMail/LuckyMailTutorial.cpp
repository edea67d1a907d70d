// The tutorial of the Lucky Mail, shown when the event appears for the first time.

#include "Features/LuckyMail/LuckyMailModel.h"
#include "View/Home/HomeOrder.h"
#include "View/LuckyMail/LuckyMailPopup.h"
#include "View/Tutorials/GameTutorial.h"

// Explains the letters. Shows red ones, which always contain a gift, as an example, unless the player's own letters are red anyway.
static Answer<bool> ExplainLetters(Ref<Popup> popup) {
    auto mail = popup->Object().Find<LuckyMailPopup>();
    if (!mail)
        co_return false;

    {
        GameTutorial::TouchBlocker blocker;
        co_await Until([mail] { return !mail || mail->CanChoose(); });
    }
    if (!mail)
        co_return false;

    auto messages = GameTutorial::AddMessages(*mail, "UI/LuckyMail/LuckyMailTutorialComponent");
    auto showNextMessage = [=] { return GameTutorial::ShowNextMessage(messages, {mail->mailBoxView->Object(), mail->mailHolder}); };
    bool isPopupOpen = co_await showNextMessage();
    if (!isPopupOpen)
        co_return false;

    bool areLettersRed = LuckyMailModel::Instance().CurrentLevelSettings().IsBonus();
    bool isExampleNeeded = !areLettersRed;
    if (isExampleNeeded) {
        GameTutorial::TouchBlocker blocker;
        co_await mail->ShowExample();
    }

    for (int i = 0; i < 2; ++i) {
        isPopupOpen = co_await showNextMessage();
        if (!isPopupOpen)
            co_return false;
    }
    messages->Object().Destroy();

    if (isExampleNeeded) {
        GameTutorial::TouchBlocker blocker;
        co_await mail->ShowOwnMails();
    }
    co_return true;
}

static Routine ShowLuckyMail(Ref<HomeScreenController> home, LevelOutcome) {
    auto canStart = [] {
        auto& mail = LuckyMailModel::Instance();
        return mail.CanClaim() && !mail.HasClaimedAny() && !mail.Info()->Run;
    };
    co_await GameTutorial::Show(
        home, {.Step = TutorialStep::LuckyMail, .Icon = "LuckyMail", .CanStart = canStart, .Prepare = nullptr, .Explain = ExplainLetters});
}
HOME_STEP(Tutorials, ShowLuckyMail)
