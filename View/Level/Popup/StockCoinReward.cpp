#include "View/Level/Popup/StockCoinReward.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Services/Audio/AudioManager.h"

COMPONENT(StockCoinReward, Component, amountLabel)

Routine StockCoinReward::StartAnimation() {
    AudioManager::Instance().PlaySfx("Level/level_won_coin");
    Tween::LocalMoveY(Object(), Height, Rise).Relative();
    TweenExtensions::DoFullAlpha(Object(), 0, Fade, 1, Ease::Linear, Rest);
    co_await Seconds(Rest + Fade);
    Object().Destroy();
}
