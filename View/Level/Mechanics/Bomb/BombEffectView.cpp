#include "View/Level/Mechanics/Bomb/BombEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Mechanics/Bomb/BombCardEffect.h"
#include "GameMechanics/Cards/Card.h"
#include "Services/Audio/AudioManager.h"

COMPONENT(BombEffectView, BaseCardEffectView, backgroundImage, amountLabel)

// Shows the bomb with the number of moves until it explodes. The bomb is visible as long as its card lies open, even while another effect
// blocks the card and the bomb doesn't count.
void BombEffectView::UpdateView() {
    auto& bomb = static_cast<BombCardEffect&>(*CardEffect);
    bool isVisible = bomb.MyCard->InTable() && bomb.MyCard->IsOpen();
    bool isFirstCall = _prevAmount < 0;
    if (isVisible && !Object().IsActiveSelf() && !isFirstCall) {
        backgroundImage->Object().SetLocalScale(0);
        Tween::Scale(backgroundImage->Object(), 1, 0.2f);
    }
    Object().SetActive(isVisible);

    int amount = std::max(0, bomb.Amount());
    if (_prevAmount == amount)
        return;
    amountLabel->SetText(std::to_string(amount));
    if (!isFirstCall) {
        TweenExtensions::DOFullScale(amountLabel->Object(), {1.1f, 1.1f, 1}, 0.2f, 0.1f);
        if (amount < _prevAmount)
            AudioManager::Instance().PlaySfx("Level/bomb_tick");
    }
    _prevAmount = amount;
}
