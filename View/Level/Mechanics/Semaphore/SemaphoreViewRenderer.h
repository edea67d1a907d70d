#pragma once

#include "GameMechanics/Mechanics/Semaphore/SemaphoreElement.h"
#include "View/Level/ConditionRow.h"
#include "View/Level/Mechanics/Semaphore/FadingElementViewRenderer.h"

class PlayRegularCardAction;

// View of a Semaphore: a knitting needle with a ball of yarn for each card that it will catch.
class SemaphoreViewRenderer final : public FadingElementViewRenderer<SemaphoreElement> {
public:
    Ref<ConditionRow> balls;

    void Initialize() override;
    void UpdateView() override;
    void OnFinishedOpening() override;

    // If a ball of yarn catches the played card, lets the card jump onto the ball. Then the ball disappears, and with it the elements that
    // leave the table.
    static Routine Catch(PlayRegularCardAction& play, Ref<CardViewRenderer> card, LevelViewController& level);

private:
    size_t IndexOf(const InterceptCondition& condition) const;
};

// A ball of yarn. Its sign shows which card the ball will catch.
class SemaphoreConditionViewRenderer final : public Component {
public:
    Ref<AtlasImage> ballBackground, conditionImage;

    void Initialize(const CardFilter& condition, int colour);
};
