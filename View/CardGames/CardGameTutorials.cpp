// The tutorials of both card games. Each is shown when its game appears for the first time.

#include "Features/CardGames/LuckyGuessEventModel.h"
#include "View/CardGames/BlackJackEventPopup.h"
#include "View/CardGames/LuckyGuessEventPopup.h"
#include "View/Home/HomeOrder.h"
#include "View/LiveEvents/LiveEventPopups.h"
#include "View/Tutorials/GameTutorial.h"

// ---- Higher or Lower

// Points at the button that explains the game, until the player taps it. Returns false if the player has closed the game instead.
static Answer<bool> LetPlayerOpenInfo(Ref<Popup> popup) {
    auto table = popup->Object().Find<LuckyGuessEventPopup>();
    if (!table)
        co_return false;

    co_await GameTutorial::Pause(0.5f);
    auto isInfoOpen = [] { return !!PopupManager::Instance().GetPopup<LiveEventTutorialPopup>(); };
    co_return co_await GameTutorial::Hint(
        popup, {.Target = table->btnInfo, .AnchorPosition = AnchorPosition::RightCenter, .BlocksOtherTouches = true}, isInfoOpen);
}

static Routine ShowLuckyGuess(Ref<HomeScreenController> home, LevelOutcome) {
    auto canStart = [] { return LuckyGuessEventModel::Instance().IsActive(); };
    co_await GameTutorial::Show(
        home,
        {.Step = TutorialStep::LuckyGuess, .Icon = "LuckyGuess", .CanStart = canStart, .Prepare = nullptr, .Explain = LetPlayerOpenInfo});
}

// ---- Twenty-One

static const RankDeck& Table() { return BlackJackModel::Instance().State()->Table; }

// Returns a condition that is true while this number of cards lies on the table.
static std::function<bool()> HasCards(size_t count) {
    return [count] { return Table().size() == count; };
}

// Leads the player through one round: a card, the sum, another card, cashing out.
static Answer<bool> LetPlayerPlayRound(Ref<Popup> popup) {
    auto table = popup->Object().Find<BlackJackEventPopup>();
    if (!table)
        co_return false;

    using enum AnchorPosition;
    auto showHint = [popup](Ref<SceneObject> target, AnchorPosition side, const char* message, std::function<bool()> isDone) {
        return GameTutorial::Hint(popup, {.Target = target, .AnchorPosition = side, .Message = message, .BlocksOtherTouches = true},
                                  std::move(isDone));
    };

    co_await GameTutorial::Pause(0.5f);
    bool hasDealt = co_await showHint(table->btnDeal, TopCenter, "BlackJack/deal_card_tutorial", HasCards(1));
    if (!hasDealt)
        co_return false;

    co_await GameTutorial::Pause(1.5f);
    auto sumHolder = table->sumLabel->Object().Parent();
    bool hasSeenSum = co_await showHint(sumHolder, BottomCenter, "BlackJack/sum_tutorial", TutorialHighlight::TapAnywhere());
    if (!hasSeenSum)
        co_return false;

    co_await GameTutorial::Pause(0.5f);
    bool hasDealtAgain = co_await showHint(table->btnDeal, TopCenter, "BlackJack/deal_card_tutorial_again", HasCards(2));
    if (!hasDealtAgain)
        co_return false;

    co_await GameTutorial::Pause(2);
    co_return co_await showHint(table->btnCashOut, TopCenter, "BlackJack/cashout_tutorial", HasCards(0));
}

// Explains Twenty-One with a round that the player can't lose.
static Routine ShowBlackJack(Ref<HomeScreenController> home, LevelOutcome) {
    // Wait until no cards lie on the table: the player has paid for them, and the tutorial would remove them.
    auto canStart = [] { return BlackJackModel::Instance().IsActive() && Table().empty(); };
    auto prepare = [] { BlackJackModel::Instance().RigForTutorial(); };
    co_await GameTutorial::Show(home, {.Step = TutorialStep::BlackJackIntroduction,
                                       .Icon = "BlackJack",
                                       .CanStart = canStart,
                                       .Prepare = prepare,
                                       .Explain = LetPlayerPlayRound});
}

HOME_STEP(Tutorials, ShowLuckyGuess)
HOME_STEP(Tutorials, ShowBlackJack)
