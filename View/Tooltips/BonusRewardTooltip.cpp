#include "View/Tooltips/BonusRewardTooltip.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/BattlePass/BattlePassModel.h"
#include "Features/CardGames/BlackJackModel.h"
#include "Features/CardGames/LuckyGuessEventModel.h"
#include "Features/CookieRush/CookieRushModel.h"
#include "Features/HappyMeal/HappyMealModel.h"
#include "Features/HiddenGarden/HiddenGardenModel.h"
#include "Features/KittyEvent/KittyEventModel.h"
#include "Features/SolitaireCup/SolitaireCupModel.h"
#include "Features/SolitaireLeague/SolitaireLeagueModel.h"
#include "Features/TeamBattle/TeamBattleModel.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/Wallet/BonusRewardsModel.h"
#include "Utility/Log.h"

COMPONENT(BonusRewardTooltip, TooltipPopup, lblMultiplier, background, cupHolder, perfumeEventHolder, cookieRushHolder, gardenLeagueHolder,
          kittyHolder, teamBattleHolder, luckyGuessHolder, blackJackHolder, battlePassHolder, hiddenGardenHolder, happyMealHolder,
          eventsHolder)
COMPONENT(BonusRewardTooltipSingleContainer, Component, lblMultiplier, impactOnlyWithRewardBonus)

Ref<BonusRewardTooltip> BonusRewardTooltip::Show(const SceneObject& target, TooltipPosition position) {
    auto tooltip = TooltipOverlay::Instance().Show("UI/Popup/BonusRewardTooltip")->Object().Get<BonusRewardTooltip>();
    auto banner = ProgressionModel::Instance().GetNextLevelBannerData();
    tooltip->lblMultiplier->SetParameter("multiplier", std::to_string(banner.Multiplier));
    tooltip->ShowEvents();
    tooltip->ShowInternal(target, position);
    return tooltip;
}

void BonusRewardTooltip::ShowEvents() {
    auto& cup = SolitaireCupModel::Instance();
    constexpr float Room = 5;
    int shown = 0;
    for (auto [event, isOn] : {std::pair{cupHolder, cup.IsJoined() && !cup.IsScoreMultiplierCup()},
                               {perfumeEventHolder, cup.IsJoined() && cup.IsScoreMultiplierCup()},
                               {cookieRushHolder, CookieRushModel::Instance().IsJoined()},
                               {gardenLeagueHolder, SolitaireLeagueModel::Instance().IsJoined()},
                               {kittyHolder, KittyEventModel::Instance().IsJoined()},
                               {teamBattleHolder, TeamBattleModel::Instance().IsJoined()},
                               {luckyGuessHolder, LuckyGuessEventModel::Instance().IsActive()},
                               {blackJackHolder, BlackJackModel::Instance().IsActive()},
                               {hiddenGardenHolder, HiddenGardenModel::Instance().CanEarnGloves()},
                               {happyMealHolder, HappyMealModel::Instance().CanEarnJars()},
                               {battlePassHolder, BattlePassModel::Instance().ShowEvent()}}) {
        event->SetActive(isOn && event->IsActiveSelf());
        shown += event->IsActiveSelf();
    }
    if (shown > 0) {
        eventsHolder->SetLocalScale(std::min(1.0f, Room / static_cast<float>(shown)));
        background->SetSprite("tooltip_rewards");
        background->SetNativeSize();
    } else {
        lblMultiplier->SetTerm("reward_bonus_no_events");
    }
}

void BonusRewardTooltipSingleContainer::OnCreated() {
    auto banner = ProgressionModel::Instance().GetNextLevelBannerData();
    Object().SetActive(banner.IsRewardBonus || !impactOnlyWithRewardBonus);
    int multiplier = impactOnlyWithRewardBonus ? BonusRewardsModel::Instance().GetRewardMultiplier() : banner.Multiplier;
    lblMultiplier->SetText(Compose("x", multiplier));
}
