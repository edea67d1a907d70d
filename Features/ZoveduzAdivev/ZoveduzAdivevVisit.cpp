#include "Features/ZoveduzAdivev/ZoveduzAdivevModel.h"
#include "Players/Progress.h"
#include "Players/Visit.h"
#include "Utility/Log.h"

// A simulated player does one thing in the event Redeze's Dreams, in which wins in a row lead to gifts: collects the gifts of an earlier
// event or of a reached stage, or opens the popup.
static bool Climb(SimulatedPlayer& player) {
    auto& dreams = ZoveduzAdivevModel::Instance();
    auto lastGifts = dreams.ConsumePendingAutoClaimRewards();
    if (!lastGifts.empty()) {
        player.Receive(lastGifts);
        return true;
    }
    if (!dreams.IsActive())
        return false;

    // The popup shows the invitation, or how the number of wins in a row has changed.
    if (!dreams.IsParticipating() || dreams.State()->DidNotSeeStreakChange()) {
        dreams.Join();  // changes nothing if the player takes part already
        dreams.OnPopupShown();
        return true;
    }

    auto stages = dreams.State()->Stages();
    for (auto& stage : stages) {
        auto gifts = dreams.ClaimReward(stage);
        if (!gifts.empty()) {
            player.Receive("dream", dreams.State()->id, stage.id, gifts);  // the ids show whether the player gets a stage's gifts twice
            return true;
        }
    }
    return false;
}

VISIT(ZoveduzAdivev, Climb)
// Compares the last reached stage instead of the streak, because a lost level changes only the streak.
PROGRESS(ZoveduzAdivev, data.Get<std::optional<ZoveduzAdivevState>>(),
         state.settings ? Compose(state.hasJoined, ' ', state.PreviousStageStreakGoal()) : "")
