#pragma once

#include "Engine/Scene/CanvasGroup.h"
#include "View/Level/LevelPart.h"
#include "View/Tutorials/RunningTutorial.h"

#include <optional>

class IntroductionCharacterComponent;

// The tutorial of the very first level. Tansy, the guide, introduces herself and explains the rule of the
// game. Then an arrow points at a card that fits, ten times.
class MechanicsIntroductionTutorial : public LevelPart {
public:
    Ref<SceneObject> settingsButton, coinsHolder;  // hidden until the end of this tutorial
    Ref<CanvasGroup> seat;                         // Tansy's seat at the table, empty while she greets the player

    void Initialize(LevelViewController& level) override;
    void OnLevelSettled() override;
    Routine Greet();  // call it before the cards are turned over

private:
    Routine Guide();
    Routine PointAtFittingCard(Card& wasteCard, Card& fitting);
    Card* FindFittingCard(Card& wasteCard) const;
    void StopSpeaking();
    void Leave();

    Ref<LevelViewController> _levelViewController;
    Ref<IntroductionCharacterComponent> _tansy;
    std::optional<RunningTutorial> _tutorial;
};
