#include "View/Areas/AreaPropKilnAnimation.h"

#include "Engine/Clips/ClipPlayer.h"
#include "Engine/Templates/ComponentTable.h"
#include "Services/Haptics/VibrationManager.h"

COMPONENT(AreaPropKilnAnimation, AreaPropAnimationBase, vibrate, spawnAnimationClip, shownAnimationClip)

// Plays the clip in which the piece appears. ShowStart() has started this clip, so it only needs the right speed and time.
Tween AreaPropKilnAnimation::Animate(float speed) {
    auto player = Object().Get<ClipPlayer>();
    auto sequence = Tween::Sequence();
    sequence.AppendCallback({*this, [this, speed] { Object().Get<ClipPlayer>()->speed = speed; }});
    sequence.AppendInterval(player->Length(spawnAnimationClip) / speed);
    sequence.AppendCallback({*this, &AreaPropKilnAnimation::ShowEnd});
    return sequence;
}

void AreaPropKilnAnimation::ShowStart() {
    if (vibrate)
        VibrationManager::Vibrate();
    Object().Get<ClipPlayer>()->Play(spawnAnimationClip);
}

void AreaPropKilnAnimation::ShowEnd() {
    auto player = Object().Get<ClipPlayer>();
    player->speed = 1;
    if (shownAnimationClip.empty())
        player->Finish();
    else
        player->Play(shownAnimationClip);
}
