#include "Features/CookieRush/CookieRushModel.h"
#include "Players/Compete.h"

EVENT_VISIT(CookieRush, 5, [](auto& guest) { return Compete(guest, CookieRushModel::Instance()); })
