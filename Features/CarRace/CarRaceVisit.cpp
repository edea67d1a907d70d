#include "Features/CarRace/CarRaceModel.h"
#include "Players/Compete.h"

VISIT(CarRace, [](auto& guest) { return Compete(guest, CarRaceModel::Instance()); })
