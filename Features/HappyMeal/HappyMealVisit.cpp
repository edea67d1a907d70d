#include "Features/HappyMeal/HappyMealModel.h"
#include "Model/Wallet/WalletData.h"
#include "Players/Progress.h"
#include "Players/Visit.h"
#include "Utility/Log.h"

#include <algorithm>

// Chooses a jar that the player hasn't tried yet at the next free place.
static HappyMealJar Choose(const HappyMealCurrentStage& stage) {
    auto& places = stage.CurrentChoices.Choices;
    auto free = static_cast<size_t>(std::find_if(places.begin(), places.end(), [](auto& choice) { return !choice.Jar.CanShow(); }) -
                                    places.begin());
    std::optional<HappyMealJar> best;
    for (auto& [jar, isUsed] : stage.Deck)
        if (!isUsed && (!best || std::none_of(stage.PrevChoices.begin(), stage.PrevChoices.end(),
                                              [&](auto& before) { return before.Choices[free].Jar == jar; })))
            best = jar;
    return best.value();
}

static bool Cook(SimulatedPlayer& player) {
    auto& recipe = HappyMealModel::Instance();
    if (!recipe.ShowEvent() || recipe.Currency() <= 0)
        return false;
    int page = recipe.State()->StageIndex;
    auto result = recipe.PickJar(Choose(recipe.State()->Stage));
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
