#include "Features/CardsMastery/CardsMasteryModel.h"
#include "Players/Progress.h"
#include "Players/Visit.h"

static bool ClaimGifts(SimulatedPlayer& player) {
    auto& mastery = CardsMasteryModel::Instance();
    if (!mastery.IsActive())
        return false;

    mastery.SetShownFirstTime();
    auto gifts = mastery.ClaimReachedGifts().gifts;
    player.Receive(gifts);
    return !gifts.empty();
}

VISIT(CardsMastery, ClaimGifts)
PROGRESS(CardsMastery, data.Get<std::optional<CardMastery>>(), ToJson(state.currentProgress))
