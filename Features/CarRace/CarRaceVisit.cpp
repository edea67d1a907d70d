#include "Features/CarRace/CarRaceModel.h"
#include "Players/Compete.h"

EVENT_VISIT(CarRace, 8, [](auto& guest) { return Compete(guest, CarRaceModel::Instance()); })
