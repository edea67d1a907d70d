#include "View/Tooltips/BonusRewardTooltip.h"

#include "Engine/Templates/ComponentTable.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/Wallet/BonusRewardsModel.h"
#include "Utility/Log.h"
#include "View/Tooltips/BonusEvent.h"

#include <algorithm>

COMPONENT(BonusRewardTooltip, TooltipPopup, lblMultiplier, background, eventsHolder, eventTemplate)
COMPONENT(BonusRewardTooltipSingleContainer, Component, lblMultiplier, icon)

Registrations<BonusEvent>& BonusEvent::All() {
    static auto& events = *new Registrations<BonusEvent>(EnumeratorNames<BonusEventOrder>());
    return events;
}

Ref<BonusRewardTooltip> BonusRewardTooltip::Show(const SceneObject& target, TooltipPosition position, int64_t coins) {
    auto tooltip = TooltipOverlay::Instance().Show("UI/Popup/BonusRewardTooltip")->Object().Get<BonusRewardTooltip>();
    tooltip->ShowEvents(coins);
    tooltip->ShowInternal(target, position);
    return tooltip;
}

// Lists by how much the points of the next level are multiplied in each event. Most events count both a bonus that the player has won for
// some time and the difficulty of the level, others only the bonus. If no event is listed, names the extra coins for winning the level.
void BonusRewardTooltip::ShowEvents(int64_t extraCoins) {
    auto banner = ProgressionModel::Instance().GetNextLevelBannerData();
    lblMultiplier->SetParameter("multiplier", std::to_string(banner.Multiplier));

    for (auto& [place, name, event] : BonusEvent::All()) {
        bool onlyBonusCounts = event.kind == BonusEvent::OnlyBonus;
        bool isBonusRunning = banner.IsRewardBonus;
        bool isMultiplied = !onlyBonusCounts || isBonusRunning;
        if (!isMultiplied || !event.isPlayerTakingPart())
            continue;

        auto row = SceneObject::FromTemplate(eventTemplate, eventsHolder)->Get<BonusRewardTooltipSingleContainer>();
        row->Object().SetName(name);
        row->icon->SetSprite(event.icon);
        int bonusAndDifficulty = banner.Multiplier;
        int multiplier = onlyBonusCounts ? BonusRewardsModel::Instance().GetRewardMultiplier() : bonusAndDifficulty;
        row->lblMultiplier->SetText(Compose("x", multiplier));
    }

    int eventCount = eventsHolder->ChildCount();
    if (eventCount <= 0) {
        lblMultiplier->SetParameter("coins", std::to_string(extraCoins));
        lblMultiplier->SetTerm(extraCoins > 0 ? "reward_bonus_only_coins" : "reward_bonus_no_events");
        return;
    }

    constexpr float MaxEventsInFullSize = 5;
    eventsHolder->SetLocalScale(std::min(1.0f, MaxEventsInFullSize / static_cast<float>(eventCount)));
    background->SetSprite("tooltip_rewards");
    background->SetNativeSize();
}
