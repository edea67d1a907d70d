#include "Features/TeamBattle/TeamBattleModel.h"
#include "Players/Compete.h"

VISIT(TeamBattle, 6, [](auto& guest) { return Compete(guest, TeamBattleModel::Instance()); })
