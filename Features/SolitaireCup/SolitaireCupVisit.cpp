#include "Features/SolitaireCup/SolitaireCupModel.h"
#include "Players/Compete.h"

VISIT(SolitaireCup, 3, [](auto& guest) { return Compete(guest, SolitaireCupModel::Instance()); })
