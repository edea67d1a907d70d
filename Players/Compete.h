#pragma once

#include "Model/Competitions/MatchedCompetition.h"
#include "Model/Competitions/TeamCompetition.h"
#include "Players/EventVisit.h"

// A step of a visit to a competition: collects the prize of one that is over, looks at the invitation, and joins where one can.
bool Compete(EventGuest& guest, Competition& event);
bool Compete(EventGuest& guest, MatchedCompetition& event);
bool Compete(EventGuest& guest, TeamCompetition& event);
