#include "Features/SolitaireCup/SolitaireCupModel.h"
#include "Players/Compete.h"

VISIT(SolitaireCup, [](auto& guest) { return Compete(guest, SolitaireCupModel::Instance()); })
