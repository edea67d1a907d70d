#include "Engine/Clips/ClipPlayer.h"

#include "Engine/Frame/Time.h"
#include "Engine/Images/SpriteHolder.h"
#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Scene/Graphic.h"
#include "Engine/Templates/ComponentTable.h"
#include "Utility/Log.h"

#include <cmath>
#include <algorithm>

COMPONENT(ClipPlayer, Component, folder, playOnStart, speed, finished)

namespace {
Vector3 At(const std::vector<ClipKey>& keys, float time, Ease ease) {
    auto of = [](const ClipKey& key) { return Vector3{key.x, key.y, key.z}; };
    if (time <= keys.front().time)
        return of(keys.front());
    for (size_t i = 1; i < keys.size(); ++i)
        if (time < keys[i].time) {
            float part = (time - keys[i - 1].time) / (keys[i].time - keys[i - 1].time);
            return of(keys[i - 1]) + (of(keys[i]) - of(keys[i - 1])) * Eased(ease, part);
        }
    return of(keys.back());
}

void SetAlpha(SceneObject& object, float alpha) {
    if (auto group = object.Find<CanvasGroup>())
        group->alpha = alpha;
    else if (auto graphic = object.Find<Graphic>())
        graphic->SetAlpha(alpha);
}
}  // namespace

void ClipPlayer::OnStarted() {
    if (!playOnStart.empty() && !_clip)
        Play(playOnStart);
}

float ClipPlayer::Length(const std::string& clip) const { return Clip::Load(folder + "/" + clip).duration; }

void ClipPlayer::Play(const std::string& name) {
    auto& clip = Clip::Load(folder + "/" + name);
    // Move the objects of the last clip back, because positions in a clip are relative to the object's position before the clip.
    for (auto& target : _targets)
        if (target.object && target.isMoved)
            target.object->SetAnchoredPosition(target.home);
    _targets.clear();
    for (auto& track : clip.tracks) {
        auto object = track.target.empty() ? Ref<SceneObject>(Object()) : Object().FindDescendant(track.target);
        if (!object)
            LogWarning(Compose("clip ", name, ": there is no \"", track.target, "\" below ", Object().Name()));
        _targets.push_back({object, object ? object->AnchoredPosition() : Vector2{}, !track.position.empty(), {}});
    }
    _clip = &clip;
    _time = 0;
    Show(0);
}

void ClipPlayer::Stop() { _clip = nullptr; }

void ClipPlayer::Finish() {
    if (_clip)
        Show(_clip->duration);
    _clip = nullptr;
}

void ClipPlayer::OnUpdate() {
    if (!_clip)
        return;
    _time += Time::Delta() * speed;
    if (_clip->loops && _clip->duration > 0)
        _time = std::fmod(_time, _clip->duration);
    bool isOver = _time >= _clip->duration;
    Show(std::min(_time, _clip->duration));
    if (isOver) {
        _clip = nullptr;
        finished.Raise();
    }
}

void ClipPlayer::Show(float time) {
    for (size_t i = 0; i < _targets.size(); ++i) {
        auto& track = _clip->tracks[i];
        auto& target = _targets[i];
        if (!target.object)
            continue;
        auto& object = *target.object;
        if (!track.position.empty())
            object.SetAnchoredPosition(target.home + At(track.position, time, track.ease).Flat());
        if (!track.rotation.empty())
            object.SetLocalDegrees({0, 0, At(track.rotation, time, track.ease).x});
        if (!track.scale.empty()) {
            auto scale = At(track.scale, time, track.ease);
            object.SetLocalScale({scale.x, scale.y, 1});
        }
        if (!track.alpha.empty())
            SetAlpha(object, At(track.alpha, time, track.ease).x);
        const std::string* sprite = nullptr;
        for (auto& key : track.sprite)
            if (key.time <= time)
                sprite = &key.sprite;
        if (sprite && *sprite != target.sprite) {
            target.sprite = *sprite;
            if (auto holder = object.Find<SpriteHolder>())
                holder->ShowSprite(*sprite);
        }
    }
}
