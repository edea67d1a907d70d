#include "View/Level/LevelAudioController.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/UserActions/BaseUndoAction.h"
#include "Services/Audio/AudioManager.h"

#include <algorithm>

COMPONENT(LevelAudioController, LevelPart)

void LevelAudioController::PlayCardClicked() {
    _currentStreak = _currentStreak % TotalClickTonalPoints + 1;
    AudioManager::Instance().PlaySfx(Compose("Level/card_clicked_", _currentStreak));
}

void LevelAudioController::OnBeforeStartViewAction(BaseUserAction& action) {
    if (action.AsStockAction())
        _currentStreak = 0;
    else if (dynamic_cast<ReturnCardToTable*>(&action))
        _currentStreak = std::max(0, _currentStreak - 1);
}
