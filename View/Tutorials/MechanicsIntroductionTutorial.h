#pragma once

#include "View/Level/LevelPart.h"
#include "View/Tutorials/RunningTutorial.h"

#include <optional>

class IntroductionCharacterComponent;

// The first level of all: Tansy says who she is, and tells the one rule. Then an arrow shows a card that fits, ten times.
class MechanicsIntroductionTutorial : public LevelPart {
public:
    Ref<SceneObject> settingsButton, coinsHolder;  // nobody needs them yet
    Ref<SceneObject> seat;                         // hers at the table, empty while she greets

    void Initialize(LevelViewController& level) override;
    void OnLevelSettled() override;
    Routine Greet();  // before the cards turn up

private:
    Routine Guide();
    Routine ShowCard(Card& top);
    Card* FindCard(Card& top) const;
    void StopSpeaking();
    void Leave();

    Ref<LevelViewController> _levelViewController;
    Ref<IntroductionCharacterComponent> _tansy;
    std::optional<RunningTutorial> _tutorial;
};
