#pragma once

#include "GameMechanics/Mechanics/Semaphore/SemaphoreElement.h"
#include "View/Level/ConditionRow.h"
#include "View/Level/Mechanics/Semaphore/FadingElementViewRenderer.h"

class PlayRegularCardAction;

// A knitting needle with a ball of yarn for each condition.
class SemaphoreViewRenderer final : public FadingElementViewRenderer<SemaphoreElement> {
public:
    Ref<ConditionRow> balls;

    void Initialize() override;
    void UpdateView() override;
    void OnFinishedOpening() override;

    // The card that was played jumps onto its ball, if one of them waits for it. What leaves the table then goes with the ball.
    static Routine Catch(PlayRegularCardAction& play, Ref<CardViewRenderer> card, LevelViewController& level);

private:
    size_t IndexOf(const InterceptCondition& condition) const;
};

// A ball of yarn with what it waits for.
class SemaphoreConditionViewRenderer final : public Component {
public:
    Ref<AtlasImage> ballBackground, conditionImage;

    void Initialize(const CardFilter& condition, int colour);
};
