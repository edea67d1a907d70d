#include "View/Level/Mechanics/CardDealer/CardDealerToasterView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Services/Audio/AudioManager.h"
#include "Services/Haptics/VibrationManager.h"

#include <algorithm>

COMPONENT(CardDealerToasterView, Component, backCard, spawnPosition)

Tween CardDealerToasterView::Pop(size_t cards) {
    auto playPop = [] {
        AudioManager::Instance().PlaySfx("Level/toaster_pop");
        VibrationManager::Vibrate();
    };
    auto popping = Tween::Sequence().On(Object());
    float scale = Object().LocalScale().x;
    for (size_t i = 0; i < cards; ++i) {
        float cardStart = Interval * static_cast<float>(i);
        float popStart = std::max(cardStart - 0.2f, 0.0f);
        popping.InsertCallback(popStart, {*this, playPop});
        popping.Insert(popStart, TweenExtensions::DoFullScale(Object(), Vector3::All(1.1f * scale), Vector3::All(scale), 0.1f, 0.1f));

        bool isLastCard = i + 1 == cards;
        if (isLastCard)
            popping.InsertCallback(std::max(cardStart - 0.3f, 0.0f), {*this, [this] { backCard->Object().SetActive(false); }});
    }
    return popping;
}
