#include "Features/Areas/AreasModel.h"
#include "Players/Progress.h"
#include "Players/Visit.h"

// Moves the player to the next room if the current room is finished, then buys one piece of furniture. If the player has enough stars for
// all missing pieces, sometimes buys all of them at once.
static bool BuildPiece(SimulatedPlayer& player) {
    auto& rooms = AreasModel::Instance();
    if (rooms.CanStartNextArea()) {
        rooms.StartNextArea(rooms.CurrentAreaData());  // replaces the data of the finished room
        rooms.SaveState();
    }

    bool buysAll = rooms.CanFullyComplete() && player.random.Range(0, 2) == 0;
    if (buysAll && player.AgreesToPay(rooms.GetUncompletedTasksSumStars(), RewardType::Stars)) {
        rooms.AutoCompleteFully();
        player.Receive(rooms.ShowNewTasks().Rewards);
        return true;
    }

    for (int id : rooms.CurrentAreaData().activeTasks) {
        auto* piece = rooms.CurrentAreaData().GetTaskSettings(id);
        if (piece && player.AgreesToPay(piece->Price, RewardType::Stars)) {
            rooms.ClaimTask(*piece, piece->AutoComplete().ChoiceId);  // in its first variant
            player.Receive(rooms.ShowNewTasks().Rewards);             // gifts for the room, if this was its last piece
            return true;
        }
    }
    return false;
}

VISIT(Rooms, BuildPiece)
PROGRESS(Rooms, data.Get<AreasData>(), ToJson(state))
