#include "GameMechanics/Mechanics/Factory/FactoryElementAction.h"
#include "Services/Audio/AudioManager.h"
#include "Settings/AnimationSettings.h"
#include "View/Level/Effects/AcquiredEffectView.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Factory/FactoryViewRenderer.h"
#include "View/Level/Moves/MoveViews.h"

// Shows the factory's effect on each card as soon as the card has passed the machine. Cards that don't get that far show the effect when
// the belt has stopped.
static Routine ShowProducts(FactoryElementAction& move, LevelViewController& level) {
    if (move.AcquiredTargets.empty())
        co_return;
    AudioManager::Instance().PlaySfx("Level/factory_produce");
    auto factory = level.FindView<FactoryViewRenderer>(move.FactoryElement);
    List<const AcquiredEffect*> waiting;
    for (auto& acquired : move.AcquiredTargets)
        waiting.push_back(&acquired);
    constexpr float Step = 0.05f;
    for (float time = 0; !waiting.empty() && !move.IsTakenBack; time += Step) {
        bool isOver = time >= AnimationSettings::Instance().maxFactoryScrollDuration;
        for (size_t i = waiting.size(); i-- > 0;) {
            auto card = level.GetCardViewRenderer(waiting[i]->NewEffect->MyCard->Id);
            if (!isOver && card && factory && !factory->HasPassed(*card))
                continue;
            if (auto effect = AcquiredEffectView::Show(*waiting[i], level)) {
                effect->Object().SetLocalScale(0);
                Tween::Scale(effect->Object(), 1, 0.4f);
            }
            waiting.erase(&waiting[i]);
        }
        co_await Seconds(Step);
    }
}
MOVE_VIEW(FactoryElementAction, ShowProducts)

static Routine TakeProductsBack(FactoryElementUndoAction& move, LevelViewController& level) {
    for (auto& acquired : move.Step.AcquiredTargets)
        AcquiredEffectView::TakeBack(acquired, level);
    co_return;
}
MOVE_VIEW(FactoryElementUndoAction, TakeProductsBack)
