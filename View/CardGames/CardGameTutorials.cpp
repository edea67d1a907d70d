// The tutorials of both card games. Each is shown when its game appears for the first time.

#include "Features/CardGames/LuckyGuessEventModel.h"
#include "View/CardGames/BlackJackEventPopup.h"
#include "View/CardGames/LuckyGuessEventPopup.h"
#include "View/Home/HomeOrder.h"
#include "View/LiveEvents/LiveEventPopups.h"
#include "View/Tutorials/GameTutorial.h"

// ---- Higher or Lower

static Answer<bool> ShowInfo(Ref<Popup> popup) {
    auto table = popup->Object().Find<LuckyGuessEventPopup>();
    if (!table)
        co_return false;
    co_await GameTutorial::Pause(0.5f);
    co_return co_await GameTutorial::Hint(popup,
                                          {.Target = table->btnInfo, .AnchorPosition = AnchorPosition::RightCenter, .BlocksOthers = true},
                                          [] { return !!PopupManager::Instance().GetPopup<LiveEventTutorialPopup>(); });
}

static Routine ShowLuckyGuess(Ref<HomeScreenController> home, LevelOutcome) {
    auto canStart = [] { return LuckyGuessEventModel::Instance().IsActive(); };
    co_await GameTutorial::Show(home, {TutorialStep::LuckyGuess, "LuckyGuess", canStart, nullptr, ShowInfo});
}

// ---- Twenty-One

static const RankDeck& Table() { return BlackJackModel::Instance().State()->Table; }

// Leads the player through one round: a card, the sum, another card, cashing out.
static Answer<bool> PlayOneHand(Ref<Popup> popup) {
    auto table = popup->Object().Find<BlackJackEventPopup>();
    if (!table)
        co_return false;
    auto point = [popup](Ref<SceneObject> target, AnchorPosition side, const char* message, std::function<bool()> isDone) {
        return GameTutorial::Hint(popup, {.Target = target, .AnchorPosition = side, .Message = message, .BlocksOthers = true},
                                  std::move(isDone));
    };
    auto holds = [](size_t cards) { return [cards] { return Table().size() == cards; }; };
    using enum AnchorPosition;
    co_await GameTutorial::Pause(0.5f);
    if (!co_await point(table->btnDeal, TopCenter, "BlackJack/deal_card_tutorial", holds(1)))
        co_return false;
    co_await GameTutorial::Pause(1.5f);
    if (!co_await point(table->sumLabel->Object().Parent(), BottomCenter, "BlackJack/sum_tutorial", TutorialHighlight::TapAnywhere()))
        co_return false;
    co_await GameTutorial::Pause(0.5f);
    if (!co_await point(table->btnDeal, TopCenter, "BlackJack/deal_card_tutorial_again", holds(2)))
        co_return false;
    co_await GameTutorial::Pause(2);
    co_return co_await point(table->btnCashOut, TopCenter, "BlackJack/cashout_tutorial", holds(0));
}

static Routine ShowBlackJack(Ref<HomeScreenController> home, LevelOutcome) {
    // Wait until no cards lie on the table: the player has paid for them, and the tutorial would remove them.
    auto canStart = [] { return BlackJackModel::Instance().IsActive() && Table().empty(); };
    auto prepare = [] { BlackJackModel::Instance().RigForTutorial(); };
    co_await GameTutorial::Show(home, {TutorialStep::BlackJackIntroduction, "BlackJack", canStart, prepare, PlayOneHand});
}

HOME_STEP(Tutorials, ShowLuckyGuess)
HOME_STEP(Tutorials, ShowBlackJack)
