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
static Rect FindDeck(const RowLayout& row) {
    auto deck = row.Object().WorldRect();
    float scale = deck.Size().x / row.Object().Size().x;
    deck.min.x = std::max(deck.min.x, deck.max.x - row.PreferredSize().x * scale);
    return deck;
}

// Shows one amount of coins after the other, beginning with the top card. The cards cover each other for the most part, so the amounts
// appear in turn at a few places over the stock. The more cards there are, the faster they follow each other. If the previous amount at a
// place hasn't faded by then, the next one replaces it.
Routine WonLevelAction::ShowStockRewards(Ref<LevelViewController> level) {
    constexpr double Begin = 0.3, LongestStep = 0.22;
    constexpr float Gap = 8;
    auto& stock = level->SolitaireEngine().StockController;
    int cards = stock.CardCount(), columns = cards > 1 ? 2 : 1, rows = cards > 2 ? 2 : 1;
    std::vector<Ref<StockCoinReward>> shown(static_cast<size_t>(columns * rows));
    double all = logoAnimationView->Length() - Begin - StockCoinReward::Rest - StockCoinReward::Fade;
    double due = Time::Now() + Begin;
    for (int i = 0; i < cards; ++i) {
        co_await Until([due] { return Time::Now() >= due; });
        due += std::min(LongestStep, all / cards);
        auto& reward = shown[static_cast<size_t>(i) % shown.size()];
        if (reward)
            reward->Object().Destroy();
        reward = SceneObject::FromTemplate(stockCoinReward, stockRewards)->Get<StockCoinReward>();
        auto place = reward->Object().Size() + Vector2{Gap, Gap + StockCoinReward::Height};
        float right = static_cast<float>(columns - 1) / 2 - static_cast<float>(i % columns);
        float up = static_cast<float>(rows - 1) / 2 - static_cast<float>(i / columns % rows);
        auto centre = stockRewards->ToLocal(FindDeck(*level->stockViewController->cardList).Centre());
        reward->Object().SetLocalPosition(centre + Vector3{place.x * right, place.y * up - StockCoinReward::Height / 2, 0});
        reward->SetAmount(stock.GetCoinsByIndex(cards - 1 - i));
        StartRoutine(reward->StartAnimation());
    }
}
