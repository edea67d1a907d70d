#include "View/Level/Mechanics/CookieRush/CookieRushLevelViewController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Mechanics/CookieRush/CookieRushInLevelController.h"
#include "GameMechanics/Mechanics/Streak/StreakAction.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Streak/StreakViewController.h"

#include <algorithm>

COMPONENT(CookieRushLevelViewController, LevelPart, flyingObject)

void CookieRushLevelViewController::Initialize(LevelViewController& level) { _levelViewController = level; }

// During the Cookie Rush event, the reward of a full streak also earns cookies. They fall out of the bar that shows the streak.
void CookieRushLevelViewController::OnBeforeStartViewAction(BaseUserAction& action) {
    auto* streak = dynamic_cast<StreakAction*>(&action);
    if (!streak || !streak->Reward || streak->IsUndone)
        return;
    auto& level = *_levelViewController;
    int cookies = level.SolitaireEngine().Rule<CookieRushInLevelController>().CalculatePoints(*streak->Reward);
    auto bar = StreakViewController::Of(level, streak->Streak);
    if (!bar)
        return;

    constexpr int MaxShownCookies = 10;  // a full streak that pays coins earns one cookie per coin, which would take too long to show
    for (int i = 0; i < std::min(cookies, MaxShownCookies); ++i)
        DropCookie(bar->Object().WorldRect().Centre(), 0.2f * static_cast<float>(i));
}

// A cookie pops up, falls a little and disappears.
void CookieRushLevelViewController::DropCookie(Vector3 from, float delay) {
    auto cookie = SceneObject::FromTemplate(flyingObject, Object());
    cookie->SetPosition(from);
    cookie->SetLocalScale(0);
    TweenExtensions::DOFullScale(cookie, {1.05f, 1.05f, 1}, 0.2f, 0.1f, delay);

    float fallDelay = delay + 0.3f;
    auto destroyCookie = [cookie] { cookie->Destroy(); };
    Tween::Scale(cookie, 0, 0.2f).Delay(fallDelay + 0.4f);
    Tween::LocalMoveY(cookie, cookie->LocalPosition().y - 100, 0.8f)
        .Delay(fallDelay)
        .Ease(Ease::OutSine)
        .OnComplete({*cookie, destroyCookie});
}
