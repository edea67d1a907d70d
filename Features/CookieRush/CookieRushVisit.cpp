#include "Features/CookieRush/CookieRushModel.h"
#include "Players/Compete.h"

VISIT(CookieRush, [](auto& player) { return Compete(player, CookieRushModel::Instance()); })
