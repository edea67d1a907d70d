#include "Features/CookieRush/CookieRushModel.h"
#include "Players/Compete.h"

VISIT(CookieRush, [](auto& guest) { return Compete(guest, CookieRushModel::Instance()); })
