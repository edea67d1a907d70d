#pragma once

#include "Model/Competitions/MatchedCompetition.h"
#include "Model/Competitions/TeamCompetition.h"
#include "Players/Visit.h"

// A step of a visit to a competition: collects the prize of one that is over, looks at the invitation, and joins where one can.
bool Compete(Guest& guest, Competition& event);
bool Compete(Guest& guest, MatchedCompetition& event);
bool Compete(Guest& guest, TeamCompetition& event);
