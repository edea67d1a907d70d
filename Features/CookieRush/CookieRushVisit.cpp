#include "Features/CookieRush/CookieRushModel.h"
#include "Players/Compete.h"

VISIT(CookieRush, 5, [](auto& guest) { return Compete(guest, CookieRushModel::Instance()); })
