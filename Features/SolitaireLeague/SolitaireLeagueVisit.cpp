#include "Engine/Singletons/MainThreadUtil.h"
#include "Features/SolitaireLeague/SolitaireLeagueModel.h"
#include "Players/Compete.h"

// A simulated player collects the prize of a finished Garden League, or joins the next one.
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
