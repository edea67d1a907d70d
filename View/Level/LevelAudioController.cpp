#include "View/Level/LevelAudioController.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/UserActions/ReturnCardToTable.h"
#include "Services/Audio/AudioManager.h"

#include <algorithm>

COMPONENT(LevelAudioController, LevelPart)

// Loads the sounds that every level needs.
void LevelAudioController::OnStarted() {
    auto& audio = AudioManager::Instance();
    for (auto* sound : {"Level/start_level", "Level/buy_cards_roll", "Level/reveal_card", "Level/next_card"})
        audio.PrepareSfx(sound);
    for (int i = 1; i <= TotalClickTonalPoints; ++i)
        audio.PrepareSfx(Compose("Level/card_clicked_", i));
    for (auto* sound : {"Level/card_shake", "Level/on_undo_played"})
        audio.PrepareSfx(sound);
}

void LevelAudioController::PlayCardClicked() {
    _currentStreak = _currentStreak % TotalClickTonalPoints + 1;
    AudioManager::Instance().PlaySfx(Compose("Level/card_clicked_", _currentStreak));
}

// Decides which tone the next played card gets: it rises with each card in a row. A draw from the stock ends the row, and the undo of a
// played card takes back one step.
void LevelAudioController::OnBeforeStartViewAction(BaseUserAction& action) {
    if (action.AsStockAction())
        _currentStreak = 0;
    else if (dynamic_cast<ReturnCardToTable*>(&action))
        _currentStreak = std::max(0, _currentStreak - 1);
}
