#include "View/BattlePass/BattlePassShow.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/BattlePass/BattlePassModel.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/Tutorial/TutorialModel.h"
#include "Model/UserStateModel.h"
#include "Records/Login/LoginMessages.h"
#include "Utility/Files/FileUtils.h"
#include "Utility/Resources.h"
#include "Utility/Time/GameTime.h"
#include "View/BattlePass/BattlePassPopup.h"
#include "View/BattlePass/BuyBattlePassPopup.h"

COMPONENT(BattlePassShow, Component, step, points, wonPoints, isOwned, isOffer, isNew)

// Creates a player with the given progress in the Season Pass, and opens its popup. Only developers see this.
void BattlePassShow::OnStarted() {
    auto& player = UserStateModel::Instance();
    player.Data = std::make_unique<UserData>();
    player.Initialize({});
    ProgressionModel::Instance().ReachLevel(40);  // high enough for the Season Pass
    if (!isNew)
        TutorialModel::Instance().FinishTutorial(TutorialStep::BattlePassIntroduction, /*saveInCompleted=*/true);

    auto calendar = Json::Parse(FileUtils::ReadFromFile(Resources::Folder() + "/Server", "events.json").value_or("{}"));
    auto& pass = BattlePassModel::Instance().Pass().emplace();
    pass.id = 1;
    pass.endTimestamp = GameTime::UtcNowTimestamp() + 1'119'600'000;  // 12 days and 23 hours, as an example
    pass.bought = isOwned;
    pass.settings.emplace();
    FromJson(calendar["battlePass"].Items().at(0)["record"]["settings"], *pass.settings);
    auto& progress = pass.battlePassProgress;
    progress.CurrentRewardIndex = step;
    progress.CurrentPoints = points;
    for (int i = 0; i < step - 1; ++i)  // the gift of the last reached step can still be collected
        progress.claimedFreeRewards.push_back(i);

    if (isOffer)
        BuyBattlePassPopup::Show(/*extraCardAmount=*/5);
    else
        BattlePassPopup::Show(wonPoints);
}
