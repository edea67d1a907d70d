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
// Returns the value at this time, between the keys before and after it.
Vector3 ValueAt(const std::vector<ClipKey>& keys, float time, Ease ease) {
    auto valueOf = [](const ClipKey& key) { return Vector3{key.x, key.y, key.z}; };
    if (time <= keys.front().time)
        return valueOf(keys.front());

    for (size_t i = 1; i < keys.size(); ++i) {
        auto &previous = keys[i - 1], &next = keys[i];
        if (time < next.time) {
            float progress = (time - previous.time) / (next.time - previous.time);
            return valueOf(previous) + (valueOf(next) - valueOf(previous)) * Eased(ease, progress);
        }
    }
    return valueOf(keys.back());
}

// Returns null before the first key.
const std::string* FindSprite(const std::vector<ClipSprite>& keys, float time) {
    const std::string* sprite = nullptr;
    for (auto& key : keys)
        if (key.time <= time)
            sprite = &key.sprite;
    return sprite;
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

// Starts a clip from the beginning. Each of its tracks animates one object below this one, which is found by its name.
void ClipPlayer::Play(const std::string& name) {
    auto& clip = Clip::Load(folder + "/" + name);
    // Move the objects of the last clip back, because positions in a clip are relative to the object's position before the clip.
    for (auto& target : _targets)
        if (target.object && target.isMoved)
            target.object->SetAnchoredPosition(target.startPosition);

    _targets.clear();
    for (auto& track : clip.tracks) {
        auto object = track.target.empty() ? Ref<SceneObject>(Object()) : Object().FindDescendant(track.target);
        if (!object)
            LogWarning(Compose("clip ", name, ": there is no \"", track.target, "\" below ", Object().Name()));

        Vector2 startPosition = object ? object->AnchoredPosition() : Vector2{};
        bool isMoved = !track.position.empty();
        _targets.push_back({object, startPosition, isMoved, {}});
    }

    _clip = &clip;
    _time = 0;
    ApplyClip(0);
}

void ClipPlayer::Stop() { _clip = nullptr; }

void ClipPlayer::Finish() {
    if (_clip)
        ApplyClip(_clip->duration);
    _clip = nullptr;
}

// Continues the clip. A clip that doesn't loop ends exactly at its last keys, and then raises `finished`.
void ClipPlayer::OnUpdate() {
    if (!_clip)
        return;

    _time += Time::Delta() * speed;
    if (_clip->loops && _clip->duration > 0)
        _time = std::fmod(_time, _clip->duration);
    bool isOver = _time >= _clip->duration;
    ApplyClip(std::min(_time, _clip->duration));

    if (isOver) {
        _clip = nullptr;
        finished.Raise();
    }
}

// Moves, turns, scales and fades all objects of the clip as at this time. A track only changes what it has keys for.
void ClipPlayer::ApplyClip(float time) {
    for (size_t i = 0; i < _targets.size(); ++i) {
        auto& track = _clip->tracks[i];
        auto& target = _targets[i];
        if (!target.object)
            continue;

        auto& object = *target.object;
        if (!track.position.empty())
            object.SetAnchoredPosition(target.startPosition + ValueAt(track.position, time, track.ease).Flat());
        if (!track.rotation.empty())
            object.SetLocalDegrees({0, 0, ValueAt(track.rotation, time, track.ease).x});
        if (!track.scale.empty()) {
            auto scale = ValueAt(track.scale, time, track.ease);
            object.SetLocalScale({scale.x, scale.y, 1});
        }
        if (!track.alpha.empty())
            SetAlpha(object, ValueAt(track.alpha, time, track.ease).x);

        auto* sprite = FindSprite(track.sprite, time);
        if (sprite && *sprite != target.sprite) {
            target.sprite = *sprite;
            if (auto holder = object.Find<SpriteHolder>())
                holder->ShowSprite(*sprite);
        }
    }
}
