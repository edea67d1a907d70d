/*
 * Creates the list of visits on first use, even during static initialization.
 */
#include "Players/Visit.h"

Registrations<Visit::Step>& Visit::All() {
    static auto& visits = *new Registrations<Step>(EnumeratorNames<VisitOrder>());
    return visits;
}
