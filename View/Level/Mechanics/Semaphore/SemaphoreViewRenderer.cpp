#include "View/Level/Mechanics/Semaphore/SemaphoreViewRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/UserActions/PlayRegularCardAction.h"
#include "GameMechanics/Mechanics/Semaphore/InterceptAction.h"
#include "GameMechanics/Mechanics/Semaphore/SemaphoreCloudElement.h"
#include "Services/Audio/AudioManager.h"
#include "Settings/AnimationSettings.h"
#include "Settings/VisualSettings.h"
#include "View/Level/Cards/CardAnimations.h"
#include "View/Level/Moves/MoveViews.h"

#include <algorithm>

COMPONENT(SemaphoreViewRenderer, TableViewRenderer, canvasGroup, balls)
COMPONENT(SemaphoreConditionViewRenderer, Component, ballBackground, conditionImage)

static constexpr float BallDuration = 0.4f;

void SemaphoreConditionViewRenderer::Initialize(const CardFilter& condition, int colour) {
    constexpr int Colours = 4;
    ballBackground->SetSprite(Compose("ball_", 1 + colour % Colours));
    conditionImage->SetSprite(VisualSettings::GetBallImageName(condition));
}

void SemaphoreViewRenderer::Initialize() {
    for (auto& condition : Data->SettingsInfo.Conditions) {
        auto ball = balls->Add();
        ball->SetLocalRotation(Quaternion::Of({0, 0, -Data->SettingsInfo.rotation.z}));  // upright, even if the needle isn't
        int colour = Data->Id + static_cast<int>(IndexOf(condition));
        ball->Get<SemaphoreConditionViewRenderer>()->Initialize(condition.CardFilter, colour);
    }
}

// Shows a ball of yarn for each condition that no card has met yet.
void SemaphoreViewRenderer::UpdateView() {
    FadingElementViewRenderer::UpdateView();
    for (auto& condition : Data->SettingsInfo.Conditions)
        balls->Show(IndexOf(condition), condition.Active, BallDuration);
}

void SemaphoreViewRenderer::OnFinishedOpening() {
    FadingElementViewRenderer::OnFinishedOpening();
    Owner()->MoveToFront();  // above its cloud, which may come later in the level file
}

size_t SemaphoreViewRenderer::IndexOf(const InterceptCondition& condition) const {
    return static_cast<size_t>(&condition - Data->SettingsInfo.Conditions.data());
}

// Lets the card jump to the target position, and spins it on its way.
static Tween JumpOnto(CardViewRenderer& card, Vector3 target, Ref<SceneObject> holder) {
    auto& animations = AnimationSettings::Instance();
    auto& object = card.Object();
    card.StopMoving();
    object.SetParent(holder);

    float distance = (target - object.Position()).Length();
    float duration = std::max(distance / animations.landingJumpSpeed, animations.minLandingDuration);
    Tween::Rotate(object, {0, 0, 720}, duration, RotateMode::AddWorld);
    CardAnimations::AnimateShadow(card, duration);
    return Tween::Jump(object, target, animations.cardJumpPower, 1, duration);
}

// A semaphore is a row of balls of yarn. Each ball shows a condition, and catches the first played card that meets it. If a ball catches
// this card, the card jumps there on its way to the waste, and the ball disappears.
Routine SemaphoreViewRenderer::Catch(PlayRegularCardAction& play, Ref<CardViewRenderer> card, LevelViewController& level) {
    if (!play.Intercept)
        co_return;
    auto& step = *play.Intercept;
    auto semaphore = level.FindView<SemaphoreViewRenderer>(step.Semaphore);
    if (!semaphore)
        co_return;

    size_t ball = semaphore->IndexOf(*step.TargetCondition);  // there is a ball for each condition, in the same order
    bool isCarried = play.ForceActionSource == ForceActionSource::Propeller || play.ForceActionSource == ForceActionSource::PowerUp;
    if (card && !isCarried)
        co_await JumpOnto(*card, semaphore->balls->Sign(ball)->Position(), level.popHolder);
    if (!semaphore || play.IsUndone)
        co_return;

    AudioManager::Instance().PlaySfx("Level/semaphore_pop");
    semaphore->balls->Show(ball, /*isOpen=*/false, BallDuration);

    // With the last ball, the semaphore and the cloud that it has held leave the table.
    for (auto& removed : step.RemovedElements)
        if (auto view = level.GetTableViewRenderer(removed.Element->Id))
            view->UpdateView();
}

// Turns the cards face down that the cloud hides again. The ball and the cloud come back in UpdateView().
static Routine ShowBallReturn(InterceptUndoAction& move, LevelViewController& level) {
    if (!move.Step.RemovedElements.empty())
        level.levelTableViewController->TurnCardsFaceDown(move.Step.Semaphore.Cloud().SettingsInfo.BlockingElements);
    co_return;
}
MOVE_VIEW(InterceptUndoAction, ShowBallReturn)
