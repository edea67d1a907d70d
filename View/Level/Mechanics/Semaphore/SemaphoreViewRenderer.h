#pragma once

#include "GameMechanics/Mechanics/Semaphore/SemaphoreElement.h"
#include "View/Level/ConditionRow.h"
#include "View/Level/Mechanics/Semaphore/FadingElementViewRenderer.h"

class PlayRegularCardAction;

// A knitting needle with a ball of yarn for each card that it will catch.
class SemaphoreViewRenderer final : public FadingElementViewRenderer<SemaphoreElement> {
public:
    Ref<ConditionRow> balls;

    void Initialize() override;
    void UpdateView() override;
    void OnFinishedOpening() override;

    // Lets the card that is being played jump onto a ball of yarn, if one catches it. The ball then disappears, and with it the elements
    // that leave the table.
    static Routine Catch(PlayRegularCardAction& play, Ref<CardViewRenderer> card, LevelViewController& level);

private:
    size_t IndexOf(const InterceptCondition& condition) const;
};

// A ball of yarn. Its sign shows for which card it waits.
class SemaphoreConditionViewRenderer final : public Component {
public:
    Ref<AtlasImage> ballBackground, conditionImage;

    void Initialize(const CardFilter& condition, int colour);
};
