#include "Players/EventVisit.h"

ByPlace<EventVisit::Step>& EventVisit::All() {
    static auto& visits = *new ByPlace<Step>("visits to events");
    return visits;
}
