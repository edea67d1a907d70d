#pragma once

#include "Model/Competitions/MatchedCompetition.h"
#include "Model/Competitions/TeamCompetition.h"
#include "Players/Visit.h"

// One step of a visit to a competition (see Visit). Collects the prize if the competition is over and returns true. Otherwise looks at the
// invitation, joins if possible, and returns false.
bool Compete(SimulatedPlayer& player, Competition& event);
bool Compete(SimulatedPlayer& player, MatchedCompetition& event);
bool Compete(SimulatedPlayer& player, TeamCompetition& event);
