#include "Features/HappyMeal/HappyMealModel.h"
#include "Model/Wallet/WalletData.h"
#include "Players/Progress.h"
#include "Players/Visit.h"
#include "Utility/Log.h"

#include <algorithm>

static bool WasTriedAt(size_t place, HappyMealJar jar, const HappyMealCurrentStage& stage) {
    auto& shelves = stage.PrevChoices;
    return std::any_of(shelves.begin(), shelves.end(), [&](auto& shelf) { return shelf.Choices[place].Jar == jar; });
}

// The player has to find out in which order the jars belong on the shelf. Chooses a jar from the tray that the player hasn't tried yet at
// the next free place. If all of them were tried there, chooses the first one.
static HappyMealJar ChooseJar(const HappyMealCurrentStage& stage) {
    auto& places = stage.CurrentChoices.Choices;
    auto isFree = [](auto& choice) { return !choice.Jar.CanShow(); };  // a free place has no jar that can be shown
    auto freePlace = static_cast<size_t>(std::find_if(places.begin(), places.end(), isFree) - places.begin());

    std::optional<HappyMealJar> chosenJar;
    for (auto& [jar, isOnShelf] : stage.Deck) {
        if (isOnShelf)
            continue;
        if (!chosenJar || !WasTriedAt(freePlace, jar, stage))
            chosenJar = jar;
    }
    return chosenJar.value();
}

// A simulated player puts one jar on the shelf. Returns false if there is no game, or if the player can't pay for a jar.
static bool Cook(SimulatedPlayer& player) {
    auto& recipe = HappyMealModel::Instance();
    if (!recipe.ShowEvent() || recipe.Currency() <= 0)
        return false;

    int page = recipe.State()->StageIndex;
    auto result = recipe.PickJar(ChooseJar(recipe.State()->Stage));
    if (result.NewStage) {
        auto gifts = result.MainRewards;
        gifts.push_back(result.Reward);
        player.Receive("page", recipe.Id(), page, gifts);
    }
    return true;
}

VISIT(HappyMeal, Cook)
PROGRESS(HappyMeal, data.Get<std::optional<HappyMealState>>(),
         Compose(state.StageIndex, ' ', state.TotalEarnedPoints, ' ', data.Get<WalletData>().HappyMealWallet.Amount))
