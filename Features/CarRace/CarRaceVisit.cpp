#include "Features/CarRace/CarRaceModel.h"
#include "Players/Compete.h"

VISIT(CarRace, [](auto& player) { return Compete(player, CarRaceModel::Instance()); })
