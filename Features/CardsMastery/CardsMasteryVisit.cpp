#include "Features/CardsMastery/CardsMasteryModel.h"
#include "Players/Progress.h"
#include "Players/Visit.h"

// Looks at the event and collects its gifts.
static bool ClaimGifts(SimulatedPlayer& player) {
    auto& mastery = CardsMasteryModel::Instance();
    if (!mastery.IsActive())
        return false;

    mastery.SetShownFirstTime();  // as if the player had seen the introduction; changes nothing if it was already set
    auto gifts = mastery.ClaimReachedGifts().gifts;
    player.Receive(gifts);
    return !gifts.empty();
}

VISIT(CardsMastery, ClaimGifts)
PROGRESS(CardsMastery, data.Get<std::optional<CardMastery>>(), ToJson(state.currentProgress))
