#include "View/Level/Mechanics/Goals/LevelGoalViewController.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Mechanics/Goals/LevelGoalsController.h"
#include "Model/Level/LevelModel.h"
#include "Model/Login/DynamicSettingsModel.h"
#include "View/Common/Toast.h"
#include "View/Level/LevelViewController.h"

#include <algorithm>

COMPONENT(LevelGoalViewController, LevelPart, goalsGrid, title, coinEffect, OnClick)

namespace {
// Returns the size of the cell for each goal. With more than three goals, the cells are smaller.
Vector2 GetCellSize(size_t totalGoals) {
    constexpr Vector2 SizesByCount[] = {{77, 114}, {77, 114}, {77, 114}, {61, 89}, {48, 72}, {59.5f, 88.4f}};
    return SizesByCount[std::min(totalGoals, std::size(SizesByCount)) - 1];
}
}  // namespace

// Shows a picture for each goal of the level, that is, for everything that the player must clear. A bonus level has a single goal instead:
// to earn coins, which fly there.
void LevelGoalViewController::Initialize(LevelViewController& level) {
    _levelViewController = level;
    auto& goals = level.SolitaireEngine().Rule<LevelGoalsController>().Goals;
    bool isBonus = level.LevelConfig().LevelJourneySettings.UserDifficulty == LevelDifficulty::Bonus;
    title->SetActive(!isBonus);
    goalsGrid->cellSize = isBonus ? Vector2{184, 104} : GetCellSize(goals.size());

    auto path = isBonus ? "UI/Level/Goals/LevelGoalBonus" : "UI/Level/Goals/LevelGoalRenderer";
    for (auto& goal : goals) {
        auto view = SceneObject::FromTemplate(path, goalsGrid->Object())->Get<LevelGoalRenderer>();
        _levelGoalRenderers.push_back(view);
        view->Initialize(*goal.Kind, goalsGrid->cellSize.x);
    }

    if (auto* bonusGoal = dynamic_cast<LevelBonusGoalRenderer*>(_levelGoalRenderers.front().Find())) {
        coinEffect->itemDisplayer = bonusGoal->itemDisplayer;
        coinEffect->scaleObjectOnEnd = bonusGoal->coinImage->Object();
    }
}

void LevelGoalViewController::UpdateView() {
    auto& goals = _levelViewController->SolitaireEngine().Rule<LevelGoalsController>();
    goals.Sync();
    for (size_t i = 0; i < _levelGoalRenderers.size(); ++i)
        _levelGoalRenderers[i]->UpdateAmount(goals.Goals[i].Amount);
}

void LevelGoalViewController::OnClick() {
    if (!DynamicSettingsModel::Instance().EnabledBadLevelReporting())
        return;
    LevelModel::Instance().Statistics.ReportBadLevel(_levelViewController->SolitaireEngine());
    Toast::Show("Bad Level Reported!");
}
