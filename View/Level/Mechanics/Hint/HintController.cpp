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

// Ends the glow of the recommended card, and starts to wait for the next hint. Hints are only given in the first levels.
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

// Waits until the player has hesitated long enough. If no hint is possible then, tries again every second.
Routine HintController::WaitAndShow() {
    co_await Until([this] { return _levelViewController->AnimationIntroFinished; });
    co_await Seconds(GetHintLimits().seconds);

    bool isShown = Show();
    while (!isShown) {
        co_await Seconds(1);
        isShown = Show();
    }
}

// Makes the best card glow. Returns false if that isn't possible now, for example because a move is still being shown.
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

// Each move ends the hint. A tap on a card that doesn't fit isn't a move.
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
