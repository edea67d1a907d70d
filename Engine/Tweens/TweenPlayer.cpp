#include "Engine/Tweens/TweenPlayer.h"

#include "Utility/Guard.h"
#include "Utility/List.h"

#include <algorithm>
#include <limits>

namespace {
constexpr float Endless = std::numeric_limits<float>::infinity();
}

// Calls a callback of a tween. Returns false if the tween no longer exists afterwards. Moves the callback out of its slot while it runs,
// because it may kill the tween, and a new tween may then use the slot.
template <class... Args>
bool TweenPlayer::Call(uint32_t index, Callback<Args...> TweenSlot::*which, Args... args) {
    auto& slot = _slots[index];
    uint32_t generation = slot.generation;
    if (!(slot.*which))
        return true;
    auto callback = std::move(slot.*which);
    Guard("callback of a tween", [&] { callback(args...); });
    if (!IsSame(index, generation))
        return false;
    slot.*which = std::move(callback);
    return true;
}

float TweenSlot::Total() const { return loops < 0 ? Endless : duration * static_cast<float>(loops); }

TweenPlayer& TweenPlayer::Get() {
    static auto& player = *new TweenPlayer;
    return player;
}

Tween TweenPlayer::Make(const TweenMotion* motion, float duration) {
    uint32_t index;
    if (_free.empty()) {
        index = static_cast<uint32_t>(_slots.size());
        _slots.emplace_back();
    } else {
        index = _free.back();
        _free.pop_back();
    }
    auto& slot = _slots[index];
    uint32_t generation = slot.generation;
    slot = TweenSlot();
    slot.generation = generation;
    slot.isUsed = true;
    slot.motion = motion;
    slot.duration = std::max(0.0f, duration);
    _running.push_back({index, generation});
    Tween tween;
    tween._slot = index;
    tween._generation = generation;
    return tween;
}

TweenSlot* TweenPlayer::Find(Tween tween) {
    auto& slot = _slots[tween._slot];
    return slot.isUsed && slot.generation == tween._generation ? &slot : nullptr;
}

int TweenPlayer::Count() const { return static_cast<int>(_slots.size() - 1 - _free.size()); }

void TweenPlayer::Step(float seconds) {
    for (size_t i = 0, size = _running.size(); i < size; ++i) {
        auto [slot, generation] = _running[i];
        if (IsSame(slot, generation) && !_slots[slot].parent)
            Advance(slot, seconds);
    }
    std::erase_if(_running, [&](Running& entry) { return !IsSame(entry.slot, entry.generation) || _slots[entry.slot].parent; });
}

void TweenPlayer::Advance(uint32_t index, float seconds) {
    auto& slot = _slots[index];
    if (slot.isPaused || slot.isOver)
        return;
    seconds *= slot.timeScale;
    if (slot.delayLeft > 0) {
        slot.delayLeft -= seconds;
        if (slot.delayLeft > 0)
            return;
        seconds = -slot.delayLeft;
        slot.delayLeft = 0;
    }
    slot.elapsed += seconds;
    if (slot.loops < 0 && slot.TargetHasGone())
        return Kill(index);
    double total = slot.Total();
    if (!Show(index, std::min(slot.elapsed, total)))
        return;
    if (slot.elapsed >= total)
        Finish(index);
}

void TweenPlayer::Finish(uint32_t index) {
    auto& slot = _slots[index];
    slot.isOver = true;
    if (Call(index, &TweenSlot::onComplete) && !slot.isKept && !slot.parent)
        Kill(index);
}

bool TweenPlayer::Show(uint32_t index, double time) {
    auto& slot = _slots[index];
    uint32_t generation = slot.generation;
    if (!slot.hasBegun) {
        slot.hasBegun = true;
        if (slot.motion && !slot.TargetHasGone())
            slot.motion->begin(slot);
        if (!Call(index, &TweenSlot::onStart))
            return false;
    }
    if (slot.isSequence) {
        if (!ShowSequence(index, time))
            return false;
    } else if (slot.motion && !slot.TargetHasGone()) {
        double rounds = slot.duration > 0 ? time / slot.duration : slot.loops;
        double round = std::min(std::floor(rounds), slot.loops < 0 ? std::floor(rounds) : slot.loops - 1.0);
        float place = static_cast<float>(rounds - round);
        if (slot.loopKind == LoopKind::Yoyo && std::fmod(round, 2) == 1)
            place = 1 - place;
        if (slot.onProgress) {
            if (!Call(index, &TweenSlot::onProgress, slot.curve ? slot.curve->At(place) : Eased(slot.ease, place)))
                return false;
        } else {
            slot.motion->show(slot, slot.curve ? slot.curve->At(place) : Eased(slot.ease, place));
        }
        if (!IsSame(index, generation))
            return false;
    }
    return Call(index, &TweenSlot::onUpdate);
}

// Plays each round of a sequence to its end before the next one begins. Otherwise, a long frame could skip the end of a round.
bool TweenPlayer::ShowSequence(uint32_t index, double time) {
    auto& slot = _slots[index];
    if (slot.duration <= 0)
        return ShowRound(index, 0);
    double rounds = time / slot.duration;
    int target = static_cast<int>(std::min(std::floor(rounds), slot.loops < 0 ? 1e9 : slot.loops - 1.0));
    uint32_t generation = slot.generation;
    auto placeOf = [&](float part) {
        bool isBack = slot.loopKind == LoopKind::Yoyo && slot.round % 2 == 1;
        part = isBack ? 1 - part : part;
        // The ease of a sequence applies to the whole round. By default it is linear.
        float eased = slot.curve ? slot.curve->At(part) : Eased(slot.ease, part);
        return std::clamp(eased, 0.0f, 1.0f) * slot.duration;
    };
    if (target - slot.round > 100)
        slot.round = target - 1;  // after a very long frame, skip the rounds in between
    while (slot.round < target) {
        if (!ShowRound(index, placeOf(1)))
            return false;
        bool anyLeft = slot.loops >= 0 || !slot.firstChild;
        for (uint32_t child = slot.firstChild; child; child = _slots[child].next)
            anyLeft = anyLeft || !_slots[child].TargetHasGone();
        if (!anyLeft) {
            Kill(index);
            return false;
        }
        ++slot.round;
        if (slot.loopKind == LoopKind::Restart) {
            RewindChildren(index);
            if (!IsSame(index, generation))
                return false;
        }
    }
    return ShowRound(index, placeOf(static_cast<float>(rounds - slot.round)));
}

bool TweenPlayer::ShowRound(uint32_t index, float place) {
    auto& slot = _slots[index];
    uint32_t generation = slot.generation;
    float before = slot.reached;
    slot.reached = place;
    if (place < before) {
        // Play the children backwards, the last one first.
        List<uint32_t, 32> children;
        for (uint32_t child = slot.firstChild; child; child = _slots[child].next)
            children.push_back(child);
        for (size_t i = children.size(); i-- > 0;) {
            auto& child = _slots[children[i]];
            float time = place - child.at - child.delay;
            if (child.parent != index || !child.hasBegun || time >= child.Total())
                continue;
            child.isOver = false;
            child.elapsed = std::max(0.0f, time);
            if (!Show(children[i], child.elapsed) && !IsSame(index, generation))
                return false;
        }
        return true;
    }
    // Several children may end in a long frame. Advance from the end of one child to the next, so that they end in the right order.
    while (true) {
        float next = place;
        for (uint32_t child = slot.firstChild; child; child = _slots[child].next) {
            float end = _slots[child].at + _slots[child].delay + _slots[child].Total();
            if (!_slots[child].isOver && end > before && end < next)
                next = end;
        }
        if (!ShowChildren(index, next))
            return false;
        if (next >= place)
            return true;
        before = next;
    }
}

bool TweenPlayer::ShowChildren(uint32_t index, float place) {
    auto& slot = _slots[index];
    uint32_t generation = slot.generation;
    uint32_t changes = slot.changes;
    for (uint32_t next = slot.firstChild; next;) {
        uint32_t current = next;
        auto& child = _slots[current];
        next = child.next;
        float time = place - child.at - child.delay;
        if (child.at > place)
            break;
        if (child.isOver || time < 0 || (child.hasBegun && time == child.elapsed && time < child.Total()))
            continue;
        float total = child.Total();
        bool ends = child.at + child.delay + total <= place;
        child.elapsed = time;
        bool isThere = Show(current, ends ? total : std::min(time, total));
        if (isThere && ends)
            Finish(current);
        if (!IsSame(index, generation))
            return false;
        if (slot.changes != changes) {
            // A callback has changed the list of children, so start again.
            // Children that have already reached this time are skipped.
            changes = slot.changes;
            next = slot.firstChild;
        }
    }
    return true;
}

void TweenPlayer::Rewind(uint32_t index) {
    auto& slot = _slots[index];
    slot.isOver = false;
    slot.elapsed = 0;
    if (!slot.isSequence) {
        if (slot.hasBegun && slot.motion && !slot.onProgress && !slot.TargetHasGone())
            slot.motion->show(slot, 0);
        return;
    }
    RewindChildren(index);
}

void TweenPlayer::RewindChildren(uint32_t index) {
    auto& slot = _slots[index];
    List<uint32_t, 32> children;
    for (uint32_t child = slot.firstChild; child; child = _slots[child].next)
        children.push_back(child);
    for (size_t i = children.size(); i-- > 0;)
        Rewind(children[i]);
    slot.reached = 0;
}

void TweenPlayer::Restart(uint32_t index, bool withDelay) {
    Rewind(index);
    auto& slot = _slots[index];
    slot.round = 0;
    slot.delayLeft = withDelay ? slot.delay : 0;
    slot.isPaused = false;
}

void TweenPlayer::Complete(uint32_t index) {
    auto& slot = _slots[index];
    if (slot.isOver || slot.loops < 0)
        return;
    slot.delayLeft = 0;
    slot.elapsed = slot.Total();
    if (Show(index, slot.elapsed))
        Finish(index);
}

void TweenPlayer::AddChild(Tween sequence, float at, Tween childTween) {
    auto* parent = Find(sequence);
    auto* child = Find(childTween);
    if (!parent || !child || child->parent || child == parent)
        return;
    if (child->loops < 0)
        child->loops = 1;  // otherwise the sequence would never get beyond this tween
    child->parent = sequence._slot;
    child->at = at;
    child->isPaused = false;
    uint32_t* place = &parent->firstChild;
    while (*place && _slots[*place].at <= at)
        place = &_slots[*place].next;
    child->next = *place;
    *place = childTween._slot;
    ++parent->changes;
    parent->duration = std::max(parent->duration, at + child->delay + child->Total());
}

void TweenPlayer::Unlink(uint32_t index) {
    auto& slot = _slots[index];
    auto& parent = _slots[slot.parent];
    for (uint32_t* place = &parent.firstChild; *place; place = &_slots[*place].next)
        if (*place == index) {
            *place = slot.next;
            break;
        }
    ++parent.changes;
}

void TweenPlayer::Kill(uint32_t index) {
    auto& slot = _slots[index];
    if (!slot.isUsed)
        return;
    if (slot.parent)
        Unlink(index);
    slot.isUsed = false;
    ++slot.generation;
    auto onKill = std::move(slot.onKill);  // the callback may create a tween that reuses this slot
    uint32_t child = slot.firstChild;
    while (child) {
        uint32_t next = _slots[child].next;
        _slots[child].parent = 0;
        Kill(child);
        child = next;
    }
    _free.push_back(index);
    if (onKill)
        Guard("callback of a tween", [&] { onKill(); });
}
