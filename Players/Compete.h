#pragma once

#include "Model/Competitions/MatchedCompetition.h"
#include "Model/Competitions/TeamCompetition.h"
#include "Players/Visit.h"

// Lets a simulated player take part in a competition, for use in a VISIT. If the competition is over, collects the prize and returns true.
// Otherwise looks at the invitation, joins if possible, and returns false.
bool Compete(SimulatedPlayer& player, Competition& event);
bool Compete(SimulatedPlayer& player, MatchedCompetition& event);
bool Compete(SimulatedPlayer& player, TeamCompetition& event);
