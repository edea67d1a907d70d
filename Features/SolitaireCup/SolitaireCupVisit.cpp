#include "Features/SolitaireCup/SolitaireCupModel.h"
#include "Players/Compete.h"

EVENT_VISIT(SolitaireCup, 3, [](auto& guest) { return Compete(guest, SolitaireCupModel::Instance()); })
