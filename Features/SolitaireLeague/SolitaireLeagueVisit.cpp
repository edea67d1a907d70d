#include "Engine/Singletons/MainThreadUtil.h"
#include "Features/SolitaireLeague/SolitaireLeagueModel.h"
#include "Players/Compete.h"

static bool PlayInLeague(Guest& guest) {
    auto& league = SolitaireLeagueModel::Instance();
    if (Compete(guest, league))
        return true;
    static RunningRoutine joining;
    if (league.ShouldJoin() && !joining.IsRunning())
        joining = MainThreadUtil::Run(league.JoinEvent());
    return false;
}

VISIT(SolitaireLeague, PlayInLeague)
