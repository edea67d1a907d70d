#include "Features/TeamBattle/TeamBattleModel.h"
#include "Players/Compete.h"

VISIT(TeamBattle, [](auto& guest) { return Compete(guest, TeamBattleModel::Instance()); })
