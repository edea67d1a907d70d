#include "Features/SolitaireCup/SolitaireCupModel.h"
#include "Players/Compete.h"

VISIT(SolitaireCup, [](auto& player) { return Compete(player, SolitaireCupModel::Instance()); })
