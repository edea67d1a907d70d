#include "View/CookieRush/CookieRushStartLevelController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/CookieRush/CookieRushModel.h"
#include "View/CookieRush/CookieRushIconController.h"

COMPONENT(CookieRushStartLevelController, CompetitionStartLevelBlock, imgOvenClosed)

MatchedCompetition& CookieRushStartLevelController::Event() const { return CookieRushModel::Instance(); }

void CookieRushStartLevelController::AnimateInvitation() { StartRoutine(CookieRushIconController::OpenOvenRepeatedly(imgOvenClosed)); }
