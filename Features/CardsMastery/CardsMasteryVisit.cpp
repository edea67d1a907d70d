#include "Features/CardsMastery/CardsMasteryModel.h"
#include "Players/Progress.h"
#include "Players/Visit.h"

static bool ShowColor(SimulatedPlayer& player) {
    auto& mastery = CardsMasteryModel::Instance();
    if (!mastery.IsActive())
        return false;
    mastery.SetShownFirstTime();
    auto gifts = mastery.ClaimReached().gifts;
    player.Receive(gifts);
    return !gifts.empty();
}

VISIT(CardsMastery, ShowColor)
PROGRESS(CardsMastery, data.Get<std::optional<CardMastery>>(), ToJson(state.currentProgress))
