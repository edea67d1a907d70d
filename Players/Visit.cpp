#include "Players/Visit.h"

ByPlace<Visit::Step>& Visit::All() {
    static auto& visits = *new ByPlace<Step>("visits");
    return visits;
}
