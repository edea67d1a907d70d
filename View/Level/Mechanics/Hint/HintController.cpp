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

HintController::HintLimits HintController::GetHintLimits() const {
    auto& settings = GeneralSettings::Instance();
    return {settings.hintEnabledTillUserLevel, settings.hintDelayInSeconds};
}

void HintController::Initialize(LevelViewController& level) {
    _levelViewController = level;
    HideHints();
}

void HintController::HideHints() {
    StopRoutines();
    if (_hintedCard) {
        auto* card = _hintedCard;
        _hintedCard = nullptr;
        HintCardEffectView::DeactivateHint(*card, *_levelViewController);
    }

    bool isEnabledInLevel = ProgressionModel::Instance().CurrentUserJourneyLevel() <= GetHintLimits().lastLevel;
    if (isEnabledInLevel)
        StartRoutine(WaitAndShow());
}

Routine HintController::WaitAndShow() {
    co_await Until([this] { return _levelViewController->AnimationIntroFinished; });
    co_await Seconds(GetHintLimits().seconds);

    bool isShown = Show();
    while (!isShown) {
        co_await Seconds(1);
        isShown = Show();
    }
}

bool HintController::Show() {
    if (!UserModel::Instance().HintsEnabled() || !_levelViewController->ActiveActions().empty() || HasTutorialNow())
        return false;
    auto* card = FindCard();
    auto view = card ? _levelViewController->GetCardViewRenderer(card->Id) : Ref<CardViewRenderer>();
    if (!view)
        return false;

    HintCardEffectView::AddOrReactivateHint(*card, *view);
    _hintedCard = card;
    return true;
}

bool HintController::HasTutorialNow() const {
    auto& tutorials = TutorialModel::Instance();
    return tutorials.IsTutorialInProgress(TutorialStep::MechanicsIntroduction) ||
           tutorials.IsTutorialInProgress(TutorialStep::LevelMultipleOptionsAvailable);
}

Card* HintController::FindCard() { return FindBestCard(_levelViewController->SolitaireEngine()); }

// The search creates moves that are never played. RestoreMark() removes them.
Card* HintController::FindBestCard(SolitaireEngine& engine) {
    auto mark = engine.GetMark();
    CardActions actions;
    BestMove::GetAvailableActions(engine, actions);
    auto* bestAction = BestMove::GetBestCardAction(engine, actions).action;
    auto* card = bestAction ? &bestAction->BaseCard : nullptr;
    engine.RestoreMark(mark);
    return card;
}

// A tap on a card that doesn't fit doesn't end the hint.
void HintController::OnBeforeStartViewAction(BaseUserAction& action) {
    auto* play = action.AsCardAction();
    bool hasFailed = play && !(play->Success() && play->HasUndo());
    if (!hasFailed)
        HideHints();
}

void HintController::OnLevelSettled() {
    HideHints();
    StopRoutines();
}
