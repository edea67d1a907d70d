#include "Engine/Singletons/MainThreadUtil.h"
#include "Features/SolitaireLeague/SolitaireLeagueModel.h"
#include "Players/Compete.h"

static bool PlayInLeague(SimulatedPlayer& player) {
    auto& league = SolitaireLeagueModel::Instance();
    if (Compete(player, league))
        return true;
    static RunningRoutine joining;
    if (league.ShouldJoin() && !joining.IsRunning())
        joining = MainThreadUtil::Run(league.JoinEvent());
    return false;
}

VISIT(SolitaireLeague, PlayInLeague)
