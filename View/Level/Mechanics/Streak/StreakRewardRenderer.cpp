/*
 * Draws the reward of a streak bar. UpdateView() picks the sprite and makes the group opaque,
 * while UpdateMultiplier() handles the label separately. A completed streak calls Shake() and
 * finally Leave(), whose fade lasts until the next UpdateView() brings the picture back.
 */
#include "View/Level/Mechanics/Streak/StreakRewardRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Data/CardSettingsInfo.h"
#include "Utility/Log.h"
#include "View/Level/Mechanics/Joker/JokerCardViewRenderer.h"

COMPONENT(StreakRewardRenderer, Component, group, picture, multiplierHolder, amountLabel)

std::string_view StreakRewardRenderer::SpriteOf(StreakRewardType type, bool isSuperCopter) {
    switch (type) {
    case StreakRewardType::Coins: return "coin";
    case StreakRewardType::Wildcard: return "wildcard_face";
    case StreakRewardType::ExtraCard: return "streak_reward_extra_card";
    case StreakRewardType::Propeller: return isSuperCopter ? "streak_reward_super_copter" : "streak_reward_propeller";
    case StreakRewardType::DoubleJoker: return "streak_reward_double_joker";
    // Leaves the switch for the question mark below, which also covers values without a case.
    case StreakRewardType::Random: break;
    }
    return "streak_reward_random";
}

// Shows the picture of the reward. A random reward is a question mark, unless the player may know that it will be a joker or a wildcard.
void StreakRewardRenderer::UpdateView(StreakRewardType type, bool isSuperCopter, const CardSettingsInfo* surprise) {
    bool isSurpriseKnown = type == StreakRewardType::Random && surprise;
    // The sprite of a joker depends on its filter, so SpriteOf() can't supply it.
    if (isSurpriseKnown && surprise->CardType == CardType::Joker) {
        picture->SetSprite(JokerCardViewRenderer::SpriteOf(surprise->GetJokerFilter()));
    } else {
        // Changes only the local copy of type. A known surprise of any other card type keeps the
        // question mark.
        if (isSurpriseKnown && surprise->CardType == CardType::Wildcard)
            type = StreakRewardType::Wildcard;
        else if (isSurpriseKnown && surprise->CardType == CardType::DoubleJoker)
            type = StreakRewardType::DoubleJoker;
        picture->SetSprite(SpriteOf(type, isSuperCopter));
    }

    // Stops a fade from Leave(), which would otherwise go on lowering alpha after it is set to 1.
    Tween::KillAll(*group);
    group->alpha = 1;
}

// Shows how many times the reward is paid. Pulses if that has changed.
void StreakRewardRenderer::UpdateMultiplier(int multiplier) {
    amountLabel->SetText(Compose("x", multiplier));
    multiplierHolder->SetActive(multiplier > 1);

    // Repeated calls with the same value don't pulse. The stored value starts at 0, so a first
    // call with 1 counts as a change, although the holder is hidden then.
    if (multiplier == _prevMultiplier)
        return;
    _prevMultiplier = multiplier;
    TweenExtensions::DOFullScale(multiplierHolder, {1.05f, 1.05f, 1}, 0.2f, 0.1f);
}

void StreakRewardRenderer::Shake() {
    // A shake that is cut short can leave the picture scaled or tilted. Without the reset, the
    // next shake would start from that pose.
    Tween::KillAll(picture->Object());
    picture->Object().SetLocalScale(1);
    picture->Object().SetLocalRotation({});
    Tween::ShakeScale(picture->Object(), {0.1f, 0.1f, 0}, 0.2f, {.swings = 10, .randomness = 90});
    Tween::ShakeRotation(picture->Object(), {0, 0, 10}, 0.2f, {.swings = 10, .randomness = 95});
}

void StreakRewardRenderer::Leave() { TweenExtensions::DoGroupFade(group, 0, 0.4f); }
