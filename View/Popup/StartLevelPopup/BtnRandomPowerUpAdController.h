#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Scene/CanvasGroup.h"
#include "GameMechanics/Data/RewardType.h"
#include "View/Common/VideoAdImageController.h"

// Offers a power-up for watching a video. Shows the possible power-ups in turn; the player gets the one that is visible when the button is
// tapped.
class BtnRandomPowerUpAdController : public Component {
public:
    Ref<CanvasGroup> canvasGroup;
    Ref<VideoAdImageController> videoAdImageController;
    Ref<AtlasImage> imgPowerUp;

    bool CanShow() const;
    void StartAnimation();
    RewardType GetCurrentChoice() const { return _possibleChoices.at(_index); }

private:
    static std::vector<RewardType> FindUsablePowerUps();
    Routine ShowPowerUpsInTurn();

    RunningRoutine _cycle;
    size_t _index = 0;
    std::vector<RewardType> _possibleChoices;
};
