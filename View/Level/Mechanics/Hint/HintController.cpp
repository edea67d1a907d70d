#include "View/Level/Mechanics/Hint/HintController.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Bots/BestMove.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/Tutorial/TutorialModel.h"
#include "Model/User/UserModel.h"
#include "Settings/GeneralSettings.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Hint/HintCardEffectView.h"

COMPONENT(HintController, LevelPart)

HintController::Patience HintController::GetPatience() const {
    auto& settings = GeneralSettings::Instance();
    return {settings.hintEnabledTillUserLevel, settings.hintDelayInSeconds};
}

void HintController::Initialize(LevelViewController& level) {
    _levelViewController = level;
    HideHints();
}

void HintController::HideHints() {
    StopRoutines();
    if (auto* card = std::exchange(_hinted, nullptr))
        HintCardEffectView::DeactivateHint(*card, *_levelViewController);
    if (ProgressionModel::Instance().CurrentUserJourneyLevel() <= GetPatience().lastLevel)
        StartRoutine(WaitAndShow());
}

Routine HintController::WaitAndShow() {
    co_await Until([this] { return _levelViewController->AnimationIntroFinished; });
    co_await Seconds(GetPatience().seconds);
    while (!Show())
        co_await Seconds(1);
}

bool HintController::Show() {
    if (!UserModel::Instance().HintsEnabled() || !_levelViewController->ActiveActions().empty() || IsExplained())
        return false;
    auto* card = FindCard();
    auto view = card ? _levelViewController->GetCardViewRenderer(card->Id) : Ref<CardViewRenderer>();
    if (!view)
        return false;
    HintCardEffectView::AddOrReactivateHint(*card, *view);
    _hinted = card;
    return true;
}

bool HintController::IsExplained() const {
    auto& tutorials = TutorialModel::Instance();
    return tutorials.IsTutorialInProgress(TutorialStep::MechanicsIntroduction) ||
           tutorials.IsTutorialInProgress(TutorialStep::LevelMultipleOptionsAvailable);
}

Card* HintController::FindCard() { return FindBestCard(_levelViewController->SolitaireEngine()); }

// The search creates moves that are never played. GiveBack() removes them.
Card* HintController::FindBestCard(SolitaireEngine& engine) {
    auto mark = engine.GetMark();
    CardActions actions;
    BestMove::GetAvailableActions(engine, actions);
    auto* best = BestMove::GetBestCardAction(engine, actions).action;
    auto* card = best ? &best->BaseCard : nullptr;
    engine.GiveBack(mark);
    return card;
}

// A tap on a card that doesn't fit doesn't end the hint.
void HintController::OnBeforeStartViewAction(BaseUserAction& action) {
    auto* play = action.AsCardAction();
    if (!play || (play->Success() && play->HasUndo()))
        HideHints();
}

void HintController::OnLevelSettled() {
    HideHints();
    StopRoutines();
}
