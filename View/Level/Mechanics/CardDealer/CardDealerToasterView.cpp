#include "View/Level/Mechanics/CardDealer/CardDealerToasterView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Services/Audio/AudioManager.h"
#include "Services/Haptics/VibrationManager.h"

#include <algorithm>

COMPONENT(CardDealerToasterView, Component, backCard, spawnPosition)

Tween CardDealerToasterView::Pop(size_t cards) {
    auto popping = Tween::Sequence().On(Object());
    float scale = Object().LocalScale().x;
    for (size_t i = 0; i < cards; ++i) {
        float start = Interval * static_cast<float>(i), pop = std::max(start - 0.2f, 0.0f);
        popping.InsertCallback(pop, {*this, [] {
                                         AudioManager::Instance().PlaySfx("Level/toaster_pop");
                                         VibrationManager::Vibrate();
                                     }});
        popping.Insert(pop, TweenExtensions::DoFullScale(Object(), Vector3::All(1.1f * scale), Vector3::All(scale), 0.1f, 0.1f));
        if (i + 1 == cards)
            popping.InsertCallback(std::max(start - 0.3f, 0.0f), {*this, [this] { backCard->Object().SetActive(false); }});
    }
    return popping;
}
