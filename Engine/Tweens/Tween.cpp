#include "Engine/Tweens/Tween.h"

#include "Engine/Tweens/TweenPlayer.h"

#include <algorithm>

namespace {
TweenPlayer& Player() { return TweenPlayer::Get(); }

const TweenMotion valueMotion = {
    [](TweenSlot& tween) {
        tween.access->get(tween.target, tween.from);
        if (tween.isRelative)
            for (int i = 0; i < tween.access->count; ++i)
                tween.to[i] += tween.from[i];
    },
    [](TweenSlot& tween, float progress) {
        float value[4];
        for (int i = 0; i < 4; ++i)
            value[i] = progress == 1 ? tween.to[i] : tween.from[i] + (tween.to[i] - tween.from[i]) * progress;
        tween.access->set(tween.target, value);
    },
};

const TweenMotion callbackMotion = {[](TweenSlot&) {}, [](TweenSlot&, float) {}};

uint64_t HashOf(std::string_view id) {
    uint64_t hash = 14695981039346656037u;
    for (unsigned char letter : id)
        hash = (hash ^ letter) * 1099511628211u;
    return hash;
}

// Calls a function with the data of a tween, unless the tween no longer exists.
template <class Set>
Tween& Change(Tween& tween, Set set) {
    if (auto* slot = Player().Find(tween))
        set(*slot);
    return tween;
}
}  // namespace

Tween Tween::Start(void* target, Life life, const detail::TweenAccess& access, const float* end, float duration) {
    auto tween = Player().Make(&valueMotion, duration);
    auto& slot = Player().At(tween._slot);
    slot.target = target;
    slot.life = life;
    slot.access = &access;
    std::copy(end, end + 4, slot.to);
    return tween;
}

Tween Tween::Run(float duration, Callback<float> onProgress) {
    auto tween = Player().Make(&callbackMotion, duration);
    Player().At(tween._slot).onProgress = std::move(onProgress);
    return tween;
}

Tween Tween::Sequence() {
    auto tween = Player().Make(nullptr, 0);
    auto& slot = Player().At(tween._slot);
    slot.isSequence = true;
    slot.ease = ::Ease::Linear;
    return tween;
}

Tween& Tween::Append(Tween next) {
    return Change(*this, [&](TweenSlot& slot) {
        slot.lastAppended = slot.duration;
        Player().AddChild(*this, slot.duration, next);
    });
}

Tween& Tween::Join(Tween beside) {
    return Change(*this, [&](TweenSlot& slot) { Player().AddChild(*this, slot.lastAppended, beside); });
}

Tween& Tween::Insert(float at, Tween tween) {
    Player().AddChild(*this, std::max(0.0f, at), tween);
    return *this;
}

Tween& Tween::AppendInterval(float seconds) {
    return Change(*this, [&](TweenSlot& slot) {
        slot.lastAppended = slot.duration;
        slot.duration += std::max(0.0f, seconds);
    });
}

Tween& Tween::AppendCallback(Callback<> callback) { return InsertCallback(Duration(), std::move(callback)); }

Tween& Tween::InsertCallback(float at, Callback<> callback) {
    auto tween = Player().Make(nullptr, 0);
    tween.OnComplete(std::move(callback));
    return Insert(at, tween);
}

Tween& Tween::Ease(::Ease ease) {
    return Change(*this, [&](TweenSlot& slot) { slot.ease = ease; });
}
Tween& Tween::Ease(const Curve& curve) {
    return Change(*this, [&](TweenSlot& slot) { slot.curve = std::make_shared<const Curve>(curve); });
}
Tween& Tween::Delay(float seconds) {
    return Change(*this, [&](TweenSlot& slot) { slot.delay = slot.delayLeft = std::max(0.0f, seconds); });
}
Tween& Tween::Loop(int times, LoopKind kind) {
    return Change(*this, [&](TweenSlot& slot) {
        slot.loops = times < 0 ? -1 : std::max(1, times);
        slot.loopKind = kind;
    });
}
Tween& Tween::Relative() {
    return Change(*this, [&](TweenSlot& slot) { slot.isRelative = true; });
}
Tween& Tween::TimeScale(float scale) {
    return Change(*this, [&](TweenSlot& slot) { slot.timeScale = scale; });
}
Tween& Tween::Id(std::string_view id) {
    return Change(*this, [&](TweenSlot& slot) { slot.id = HashOf(id); });
}
Tween& Tween::On(const Trackable& target) {
    return Change(*this, [&](TweenSlot& slot) { slot.life = target.GetLife(); });
}
Tween& Tween::Paused() {
    return Change(*this, [&](TweenSlot& slot) { slot.isPaused = true; });
}
Tween& Tween::Keep() {
    return Change(*this, [&](TweenSlot& slot) { slot.isKept = true; });
}
Tween& Tween::OnStart(Callback<> callback) {
    return Change(*this, [&](TweenSlot& slot) { slot.onStart = std::move(callback); });
}
Tween& Tween::OnUpdate(Callback<> callback) {
    return Change(*this, [&](TweenSlot& slot) { slot.onUpdate = std::move(callback); });
}
Tween& Tween::OnComplete(Callback<> callback) {
    return Change(*this, [&](TweenSlot& slot) { slot.onComplete = std::move(callback); });
}
Tween& Tween::OnKill(Callback<> callback) {
    return Change(*this, [&](TweenSlot& slot) { slot.onKill = std::move(callback); });
}

bool Tween::IsActive() const { return Player().Find(*this); }
bool Tween::IsPlaying() const {
    auto* slot = Player().Find(*this);
    return slot && !slot->isOver && !slot->isPaused;
}
void Tween::Play() {
    Change(*this, [](TweenSlot& slot) { slot.isPaused = false; });
}
void Tween::Pause() { Paused(); }
void Tween::Restart(bool withDelay) {
    if (IsActive())
        Player().Restart(_slot, withDelay);
}
void Tween::Complete() {
    if (IsActive())
        Player().Complete(_slot);
}
void Tween::Kill() {
    if (IsActive())
        Player().Kill(_slot);
}
float Tween::Duration() const {
    auto* slot = Player().Find(*this);
    return slot ? slot->duration : 0;
}

void Tween::KillAll(const Trackable& target) {
    Player().KillWhere([life = target.GetLife()](const TweenSlot& slot) { return slot.life == life; });
}
void Tween::KillAll(std::string_view id) {
    Player().KillWhere([hash = HashOf(id)](const TweenSlot& slot) { return slot.id == hash; });
}
void Tween::KillAll() {
    Player().KillWhere([](const TweenSlot&) { return true; });
}
bool Tween::ExistsFor(const Trackable& target) {
    return Player().IsAny([life = target.GetLife()](const TweenSlot& slot) { return slot.life == life; });
}
bool Tween::ExistsFor(std::string_view id) {
    return Player().IsAny([hash = HashOf(id)](const TweenSlot& slot) { return slot.id == hash; });
}
int Tween::Count() { return Player().Count(); }

Tween::WaitForEnd::WaitForEnd(Tween tween) : _slot(tween._slot), _generation(tween._generation) {}

bool Tween::WaitForEnd::IsOver() {
    auto& slot = Player().At(_slot);
    return !slot.isUsed || slot.generation != _generation || slot.isOver;
}

void StepTweens(float seconds) { Player().Step(seconds); }
