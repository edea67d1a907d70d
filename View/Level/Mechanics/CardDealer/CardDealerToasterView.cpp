#include "View/Level/Mechanics/CardDealer/CardDealerToasterView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Services/Audio/AudioManager.h"
#include "Services/Haptics/VibrationManager.h"

#include <algorithm>

COMPONENT(CardDealerToasterView, Component, backCard, spawnPosition)

// The toaster pops once for each card that it deals. A pop takes 0.2 seconds and ends when its card starts to fly.
Tween CardDealerToasterView::Pop(size_t cards) {
    auto playPop = [] {
        AudioManager::Instance().PlaySfx("Level/toaster_pop");
        VibrationManager::Vibrate();
    };
    auto popping = Tween::Sequence().On(Object());
    float scale = Object().LocalScale().x;
    for (size_t i = 0; i < cards; ++i) {
        float cardStart = Interval * static_cast<float>(i);  // when the card leaves the toaster, see DealtCards::Jump()
        float popStart = std::max(cardStart - 0.2f, 0.0f);
        popping.InsertCallback(popStart, {*this, playPop});
        popping.Insert(popStart, TweenExtensions::DoFullScale(Object(), Vector3::All(1.1f * scale), Vector3::All(scale), 0.1f, 0.1f));

        // A card can be seen in the toaster until the last one is dealt. Hide it just before the last pop.
        bool isLastCard = i + 1 == cards;
        if (isLastCard)
            popping.InsertCallback(std::max(cardStart - 0.3f, 0.0f), {*this, [this] { backCard->Object().SetActive(false); }});
    }
    return popping;
}
