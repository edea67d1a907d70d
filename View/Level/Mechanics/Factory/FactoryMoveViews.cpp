#include "GameMechanics/Mechanics/Factory/FactoryElementAction.h"
#include "Services/Audio/AudioManager.h"
#include "Settings/AnimationSettings.h"
#include "View/Level/Effects/AcquiredEffectView.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Factory/FactoryViewRenderer.h"
#include "View/Level/Moves/MoveViews.h"

// A factory is a belt with a machine that puts an effect, such as ice, on cards that pass it. Shows the effect as soon as the card has
// passed the machine. Cards that don't get that far show the effect when the belt has stopped.
static Routine ShowProducts(FactoryElementAction& move, LevelViewController& level) {
    if (move.AcquiredTargets.empty())
        co_return;

    AudioManager::Instance().PlaySfx("Level/factory_produce");
    auto factory = level.FindView<FactoryViewRenderer>(move.FactoryElement);
    List<const AcquiredEffect*> hiddenEffects;
    for (auto& effect : move.AcquiredTargets)
        hiddenEffects.push_back(&effect);

    constexpr float SecondsBetweenChecks = 0.05f;
    for (float time = 0; !hiddenEffects.empty() && !move.IsUndone; time += SecondsBetweenChecks) {
        bool hasBeltStopped = time >= AnimationSettings::Instance().maxFactoryScrollDuration;
        for (size_t i = hiddenEffects.size(); i-- > 0;) {  // backwards, because the loop removes entries
            auto card = level.GetCardViewRenderer(hiddenEffects[i]->NewEffect->MyCard->Id);
            bool mustWait = !hasBeltStopped && card && factory && !factory->HasPassed(*card);
            if (mustWait)
                continue;

            if (auto view = AcquiredEffectView::Show(*hiddenEffects[i], level)) {
                view->Object().SetLocalScale(0);
                Tween::Scale(view->Object(), 1, 0.4f);
            }
            hiddenEffects.erase(&hiddenEffects[i]);
        }
        co_await Seconds(SecondsBetweenChecks);
    }
}
MOVE_VIEW(FactoryElementAction, ShowProducts)

// Removes the effects that the factory has put on the cards.
static Routine ReturnProducts(FactoryElementUndoAction& move, LevelViewController& level) {
    for (auto& acquired : move.Step.AcquiredTargets)
        AcquiredEffectView::ShowUndo(acquired, level);
    co_return;
}
MOVE_VIEW(FactoryElementUndoAction, ReturnProducts)
