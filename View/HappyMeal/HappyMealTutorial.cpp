// The tutorial of the Secret Recipe, shown when the event appears for the first time.

#include "View/HappyMeal/HappyMealDeck.h"
#include "View/HappyMeal/HappyMealPopup.h"
#include "View/Home/HomeOrder.h"
#include "View/Tutorials/GameTutorial.h"

#include <algorithm>

static HappyMealModel& Model() { return HappyMealModel::Instance(); }

// Lets the player put one jar after the other on the shelf, until all of them are checked.
static Answer<bool> FillShelf(Ref<Popup> popup) {
    auto board = popup->Object().Find<HappyMealPopup>();
    if (!board)
        co_return false;
    co_await GameTutorial::Pause(0.5f);
    std::string message = "HappyMeal/Use your spice Jars to prepare right meal!";
    auto tray = Model().State()->Stage.Deck;  // a copy, because the last jar changes the deck
    for (size_t i = 0; i < tray.size() && Model().Currency() > 0; ++i) {
        auto jar = board ? board->deckContainer->FindJar(tray[i].Jar) : Ref<HappyMealDeckJarRenderer>();
        if (!jar)
            co_return false;
        auto isTaken = [left = Model().Currency()] { return Model().Currency() < left; };
        if (!co_await GameTutorial::Hint(popup, {.Target = jar->Object(), .Message = std::exchange(message, ""), .BlocksOthers = true},
                                         isTaken))
            co_return false;
        co_await GameTutorial::Pause(0.6f);
    }
    co_return true;
}

static Routine ShowHappyMeal(Ref<HomeScreenController> home, LevelOutcome) {
    // Wait until the shelf is empty: the player has paid for the jars that stand there, and the tutorial would remove them.
    auto canStart = [] {
        return Model().ShowEvent() &&
               std::ranges::none_of(Model().State()->Stage.CurrentChoices.Choices, [](auto& choice) { return choice.Jar.CanShow(); });
    };
    auto prepare = [] { Model().RigForTutorial(); };
    co_await GameTutorial::Show(home, {TutorialStep::HappyMealIntroduction, "HappyMeal", canStart, prepare, FillShelf});
}
HOME_STEP(Tutorials, ShowHappyMeal)
