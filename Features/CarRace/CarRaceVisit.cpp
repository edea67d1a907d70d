#include "Features/CarRace/CarRaceModel.h"
#include "Players/Compete.h"

VISIT(CarRace, 8, [](auto& guest) { return Compete(guest, CarRaceModel::Instance()); })
