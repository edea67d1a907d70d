#include "Features/TeamBattle/TeamBattleModel.h"
#include "Players/Compete.h"

VISIT(TeamBattle, [](auto& player) { return Compete(player, TeamBattleModel::Instance()); })
