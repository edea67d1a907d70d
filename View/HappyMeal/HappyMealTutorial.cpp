// The tutorial of the Secret Recipe, shown when the event appears for the first time.

#include "View/HappyMeal/HappyMealDeck.h"
#include "View/HappyMeal/HappyMealPopup.h"
#include "View/Home/HomeOrder.h"
#include "View/Tutorials/GameTutorial.h"

#include <algorithm>

static HappyMealModel& Model() { return HappyMealModel::Instance(); }

// Returns true if no jar stands on the shelf that the player fills.
static bool IsShelfEmpty() {
    auto& choices = Model().State()->Stage.CurrentChoices.Choices;
    return std::ranges::none_of(choices, [](auto& choice) { return choice.Jar.CanShow(); });
}

// Lets the player put one jar after the other on the shelf, until it is full. Then the game checks the jars.
static Answer<bool> LetPlayerFillShelf(Ref<Popup> popup) {
    auto board = popup->Object().Find<HappyMealPopup>();
    if (!board)
        co_return false;

    co_await GameTutorial::Pause(0.5f);
    auto deck = Model().State()->Stage.Deck;  // a copy, because the last jar changes the deck
    for (size_t i = 0; i < deck.size() && Model().Currency() > 0; ++i) {
        auto jar = board ? board->deckContainer->FindJar(deck[i].Jar) : Ref<HappyMealDeckJarRenderer>();
        if (!jar)
            co_return false;

        std::string message = i == 0 ? "HappyMeal/Use your spice Jars to prepare right meal!" : "";
        auto isPicked = [before = Model().Currency()] { return Model().Currency() < before; };  // the player pays for each jar
        bool hasPickedJar =
            co_await GameTutorial::Hint(popup, {.Target = jar->Object(), .Message = message, .BlocksOtherTouches = true}, isPicked);
        if (!hasPickedJar)
            co_return false;
        co_await GameTutorial::Pause(0.6f);
    }
    co_return true;
}

// Starts the tutorial when the player is at home and the game has begun.
static Routine ShowHappyMeal(Ref<HomeScreenController> home, LevelOutcome) {
    // Wait until the shelf is empty: the player has paid for the jars that stand there, and the tutorial would remove them.
    auto canStart = [] { return Model().ShowEvent() && IsShelfEmpty(); };
    auto prepare = [] { Model().RigForTutorial(); };
    co_await GameTutorial::Show(home, {.Step = TutorialStep::HappyMealIntroduction,
                                       .Icon = "HappyMeal",
                                       .CanStart = canStart,
                                       .Prepare = prepare,
                                       .Explain = LetPlayerFillShelf});
}
HOME_STEP(Tutorials, ShowHappyMeal)
