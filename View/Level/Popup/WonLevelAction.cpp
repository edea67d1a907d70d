#include "View/Level/Popup/WonLevelAction.h"

#include "Engine/Frame/Time.h"
#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Services/Audio/AudioManager.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Popup/StockCoinReward.h"

#include <algorithm>

COMPONENT(WonLevelAction, Component, logoAnimationView, stockRewards, stockCoinReward, OnTap)

Routine WonLevelAction::StartFlow(LevelViewController& level) {
    Object().SetActive(true);
    StartRoutine(ShowStockRewards(level));
    return AnimateLogoFlow();
}

Routine WonLevelAction::AnimateLogoFlow() {
    auto& audio = AudioManager::Instance();
    audio.StopMusic();
    audio.PlaySfx("Level/won_jingle");
    audio.PlaySfx("Level/level_win_hit");
    co_await logoAnimationView->Animate();
    co_await FadeOut();
}

// Doesn't fade out the dark background, because the next popup has the same one.
Routine WonLevelAction::FadeOut() {
    constexpr float Duration = 0.15f;
    for (auto& part : {logoAnimationView->Object().Get<CanvasGroup>(), stockRewards->Get<CanvasGroup>()})
        TweenExtensions::DoGroupFade(part, 0, Duration);
    co_await Seconds(Duration);
    Object().SetActive(false);
}

// Returns the area of the row that the cards of the stock cover.
static Rect FindStockArea(const RowLayout& row) {
    auto area = row.Object().WorldRect();
    float worldScale = area.Size().x / row.Object().Size().x;
    area.min.x = std::max(area.min.x, area.max.x - row.PreferredSize().x * worldScale);
    return area;
}

// Shows one amount of coins after the other, beginning with the top card. The cards cover each other for the most part, so the amounts
// appear in turn at a few places over the stock. The more cards there are, the faster they follow each other. If the previous amount at a
// place hasn't faded by then, the next one replaces it.
Routine WonLevelAction::ShowStockRewards(Ref<LevelViewController> level) {
    constexpr double StartDelay = 0.3, MaxInterval = 0.22;
    constexpr float Gap = 8;
    auto& stock = level->SolitaireEngine().StockController;
    int cardCount = stock.CardCount();
    int columns = cardCount > 1 ? 2 : 1;
    int rows = cardCount > 2 ? 2 : 1;
    std::vector<Ref<StockCoinReward>> rewardsByPlace(static_cast<size_t>(columns * rows));

    double availableSeconds = logoAnimationView->Length() - StartDelay - StockCoinReward::Rest - StockCoinReward::Fade;
    double nextStart = Time::Now() + StartDelay;
    for (int i = 0; i < cardCount; ++i) {
        co_await Until([nextStart] { return Time::Now() >= nextStart; });
        nextStart += std::min(MaxInterval, availableSeconds / cardCount);

        auto& reward = rewardsByPlace[static_cast<size_t>(i) % rewardsByPlace.size()];
        if (reward)
            reward->Object().Destroy();
        reward = SceneObject::FromTemplate(stockCoinReward, stockRewards)->Get<StockCoinReward>();

        // Places are counted from the right, and from the top.
        auto placeSize = reward->Object().Size() + Vector2{Gap, Gap + StockCoinReward::Height};
        float placesRight = static_cast<float>(columns - 1) / 2 - static_cast<float>(i % columns);
        float placesUp = static_cast<float>(rows - 1) / 2 - static_cast<float>(i / columns % rows);
        auto centre = stockRewards->ToLocal(FindStockArea(*level->stockViewController->cardList).Centre());
        Vector3 offset{placeSize.x * placesRight, placeSize.y * placesUp - StockCoinReward::Height / 2, 0};
        reward->Object().SetLocalPosition(centre + offset);

        int cardIndex = cardCount - 1 - i;
        reward->SetAmount(stock.GetCoinsByIndex(cardIndex));
        StartRoutine(reward->StartAnimation());
    }
}
