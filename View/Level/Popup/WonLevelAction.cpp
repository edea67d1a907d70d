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

// Both animations run at the same time. The level only waits for the main one, because it also ends the other.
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

// Returns the area that the cards of the stock cover. They lie at the right end of their row.
static Rect FindStockArea(const RowLayout& row) {
    auto area = row.Object().WorldRect();
    float worldScale = area.Size().x / row.Object().Size().x;
    area.min.x = std::max(area.min.x, area.max.x - row.PreferredSize().x * worldScale);
    return area;
}

// The amounts of coins over the stock appear in rows and columns. Returns the offset of a place from the centre of the stock. Place 0 is at
// the top right.
static Vector3 FindOffsetFromStock(int place, int columns, int rows, Vector2 amountSize) {
    constexpr float Gap = 8;
    constexpr float Rise = StockCoinReward::Height;  // an amount rises by this height while it is visible, so it needs more space
    float columnWidth = amountSize.x + Gap;
    float rowHeight = amountSize.y + Gap + Rise;

    float columnsToTheRight = static_cast<float>(columns - 1) / 2 - static_cast<float>(place % columns);
    float rowsUp = static_cast<float>(rows - 1) / 2 - static_cast<float>(place / columns);
    return {columnWidth * columnsToTheRight, rowHeight * rowsUp - Rise / 2, 0};
}

// When a level is won, each card left in the stock pays coins. Shows these amounts one after the other over the stock, beginning with the
// top card. At most four are visible at a time: the next one replaces the oldest one.
Routine WonLevelAction::ShowStockRewards(Ref<LevelViewController> level) {
    auto& stock = level->SolitaireEngine().StockController;
    int cardCount = stock.CardCount();
    if (cardCount == 0)
        co_return;

    int columns = cardCount > 1 ? 2 : 1;
    int rows = cardCount > 2 ? 2 : 1;
    std::vector<Ref<StockCoinReward>> visibleAmounts(static_cast<size_t>(columns * rows));

    // The more cards there are, the faster the amounts follow each other, so that all of them appear during the win animation.
    constexpr double StartDelay = 0.3, MaxInterval = 0.22;
    double availableSeconds = logoAnimationView->Length() - StartDelay - StockCoinReward::Rest - StockCoinReward::Fade;
    double interval = std::min(MaxInterval, availableSeconds / cardCount);

    double nextStart = Time::Now() + StartDelay;
    for (int i = 0; i < cardCount; ++i) {
        co_await Until([nextStart] { return Time::Now() >= nextStart; });
        nextStart += interval;

        int place = i % (columns * rows);
        auto& reward = visibleAmounts[static_cast<size_t>(place)];
        if (reward)
            reward->Object().Destroy();
        reward = SceneObject::FromTemplate(stockCoinReward, stockRewards)->Get<StockCoinReward>();

        auto stockCentre = stockRewards->ToLocal(FindStockArea(*level->stockViewController->cardList).Centre());
        auto offset = FindOffsetFromStock(place, columns, rows, reward->Object().Size());
        reward->Object().SetLocalPosition(stockCentre + offset);

        int cardIndex = cardCount - 1 - i;  // the top card is the last one
        reward->SetAmount(stock.GetCoinsByIndex(cardIndex));
        StartRoutine(reward->StartAnimation());
    }
}
