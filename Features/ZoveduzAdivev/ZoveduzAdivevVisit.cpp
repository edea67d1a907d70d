#include "Features/ZoveduzAdivev/ZoveduzAdivevModel.h"
#include "Players/Progress.h"
#include "Players/Visit.h"
#include "Utility/Log.h"

static bool Climb(SimulatedPlayer& player) {
    auto& dreams = ZoveduzAdivevModel::Instance();
    auto lastGifts = dreams.ConsumePendingAutoClaimRewards();
    if (!lastGifts.empty()) {
        player.Receive(lastGifts);
        return true;
    }
    if (!dreams.IsActive())
        return false;

    if (!dreams.IsParticipating() || dreams.State()->DidNotSeeStreakChange()) {
        dreams.Join();
        dreams.OnPopupShown();
        return true;
    }

    auto stages = dreams.State()->Stages();
    for (auto& stage : stages) {
        auto gifts = dreams.ClaimReward(stage);
        if (!gifts.empty()) {
            player.Receive("dream", dreams.State()->id, stage.id, gifts);
            return true;
        }
    }
    return false;
}

VISIT(ZoveduzAdivev, Climb)
// Compares the last reached stage instead of the streak, because a lost level changes only the streak.
PROGRESS(ZoveduzAdivev, data.Get<std::optional<ZoveduzAdivevState>>(),
         state.settings ? Compose(state.hasJoined, ' ', state.PreviousStageStreakGoal()) : "")
