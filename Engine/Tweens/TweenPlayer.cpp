#include "Engine/Tweens/TweenPlayer.h"

#include "Utility/Guard.h"

#include <algorithm>
#include <limits>

namespace {
constexpr float EndlessTime = std::numeric_limits<float>::infinity();
}

// A slot stores one tween. Callbacks may create tweens, which doesn't move the slots, so references to them stay valid. But a callback may
// also kill the tween, and a new tween may then use the same slot. So many functions here return false if their tween no longer exists.
// Their callers then leave the slot alone.

// Calls a callback of a tween. Returns false if the tween no longer exists afterwards. Moves the callback out of its slot while it runs,
// because it must not be destroyed together with the tween.
template <class... Args>
bool TweenPlayer::Call(uint32_t index, Callback<Args...> TweenSlot::*which, Args... args) {
    auto& slot = _slots[index];  // stays valid even if the callback creates tweens, because _slots is a deque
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

static float ApplyEase(const TweenSlot& slot, float progress) { return slot.curve ? slot.curve->At(progress) : Eased(slot.ease, progress); }

// Returns the eased progress of a tween in its current round. `time` is the time since its start, with all rounds.
static float ProgressAt(const TweenSlot& slot, double time) {
    double rounds = slot.duration > 0 ? time / slot.duration : slot.loops;
    double currentRound = std::floor(rounds);
    if (slot.loops >= 0)
        currentRound = std::min(currentRound, slot.loops - 1.0);  // the end of the last round still belongs to it

    float progress = static_cast<float>(rounds - currentRound);
    bool isBackwards = slot.loopKind == LoopKind::Yoyo && std::fmod(currentRound, 2) == 1;
    return ApplyEase(slot, isBackwards ? 1 - progress : progress);
}

float TweenSlot::Total() const { return loops < 0 ? EndlessTime : duration * static_cast<float>(loops); }

TweenPlayer& TweenPlayer::Get() {
    static auto& player = *new TweenPlayer;
    return player;
}

// Creates a tween in a free slot. It begins when the tweens are next advanced.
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

// Advances all tweens, except those in a sequence, which advances them itself.
void TweenPlayer::Step(float seconds) {
    size_t count = _running.size();  // leave out tweens that callbacks start meanwhile
    for (size_t i = 0; i < count; ++i) {
        auto [slot, generation] = _running[i];
        if (IsSame(slot, generation) && !_slots[slot].parent)
            Advance(slot, seconds);
    }
    std::erase_if(_running, [&](Running& entry) { return !IsSame(entry.slot, entry.generation) || _slots[entry.slot].parent; });
}

// Moves a tween on by this time: first its delay passes, then the target changes. At its end, calls OnComplete.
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
    bool isEndless = slot.loops < 0;
    if (isEndless && slot.TargetHasGone()) {
        Kill(index);
        return;
    }
    // A tween that has an end still reaches it without its target, because code may wait for it.
    double total = slot.Total();
    bool stillExists = Show(index, std::min(slot.elapsed, total));
    if (stillExists && slot.elapsed >= total)
        Finish(index);
}

// Calls OnComplete, and then frees the slot unless the tween may be restarted.
void TweenPlayer::Finish(uint32_t index) {
    auto& slot = _slots[index];
    slot.isOver = true;
    bool stillExists = Call(index, &TweenSlot::onComplete);
    if (stillExists && !slot.isKept && !slot.parent)
        Kill(index);
}

// Changes the target as it should be at this time since the start of the tween. Returns false if a callback has killed the tween.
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
        float progress = ProgressAt(slot, time);
        if (slot.onProgress) {  // made by Tween::Run(), which calls this function instead of changing a target; its motion does nothing
            if (!Call(index, &TweenSlot::onProgress, progress))
                return false;
        } else {
            slot.motion->show(slot, progress);
            if (!IsSame(index, generation))  // the change of the target has killed the tween
                return false;
        }
    }
    return Call(index, &TweenSlot::onUpdate);
}

// Plays a sequence up to this time since its start. If a long frame lasts from the middle of round 1 to the middle of round 3, plays the
// rest of round 1, the whole of round 2 and half of round 3, so that no callback is skipped. Returns false if a callback has killed the
// sequence, or if it has ended because its targets no longer exist.
bool TweenPlayer::ShowSequence(uint32_t index, double time) {
    auto& slot = _slots[index];
    if (slot.duration <= 0)
        return ShowRound(index, 0);

    // The end of the last round still belongs to it, as a progress of 1, and doesn't begin another one.
    double rounds = time / slot.duration;
    double lastRound = slot.loops < 0 ? 1e9 : slot.loops - 1.0;
    int currentRound = static_cast<int>(std::min(std::floor(rounds), lastRound));
    uint32_t generation = slot.generation;
    // Converts the progress in round number slot.round to a time in this round. With Yoyo, every second round is played backwards.
    auto roundTimeAt = [&](float progress) {
        bool isBackwards = slot.loopKind == LoopKind::Yoyo && slot.round % 2 == 1;
        // The ease of a sequence applies to the whole round. By default it is linear.
        float eased = ApplyEase(slot, isBackwards ? 1 - progress : progress);
        return std::clamp(eased, 0.0f, 1.0f) * slot.duration;
    };

    if (currentRound - slot.round > 100)
        slot.round = currentRound - 1;  // after a very long frame, skip the rounds in between
    while (slot.round < currentRound) {
        if (!ShowRound(index, roundTimeAt(1)))  // play the rest of this round
            return false;
        bool isEndless = slot.loops < 0;
        if (isEndless && HaveAllChildrenLostTheirTargets(index)) {  // otherwise it would play without an effect for ever
            Kill(index);
            return false;
        }

        ++slot.round;
        if (slot.loopKind == LoopKind::Restart) {  // with Yoyo, the next round begins where this one has ended
            RewindChildren(index);
            if (!IsSame(index, generation))  // changing a target has killed the sequence
                return false;
        }
    }
    return ShowRound(index, roundTimeAt(static_cast<float>(rounds - slot.round)));
}

// Returns false for a sequence without children.
bool TweenPlayer::HaveAllChildrenLostTheirTargets(uint32_t index) const {
    uint32_t firstChild = _slots[index].firstChild;
    for (uint32_t child = firstChild; child; child = _slots[child].next)
        if (!_slots[child].TargetHasGone())
            return false;
    return firstChild != 0;
}

// Returns a copy of the list of children, for loops in which callbacks may change the list.
List<uint32_t, 32> TweenPlayer::ListChildren(uint32_t index) const {
    List<uint32_t, 32> children;
    for (uint32_t child = _slots[index].firstChild; child; child = _slots[child].next)
        children.push_back(child);
    return children;
}

// Plays a sequence from where it is in its current round to roundTime, in seconds. Returns false if the sequence no longer exists
// afterwards.
bool TweenPlayer::ShowRound(uint32_t index, float roundTime) {
    auto& slot = _slots[index];
    float previousTime = slot.roundTime;
    slot.roundTime = roundTime;
    if (roundTime < previousTime)
        return ShowRoundBackwards(index, roundTime);

    // Several children may end in a long frame. Advance from the end of one child to the next, so that they end in the right order.
    while (true) {
        float nextTime = roundTime;
        for (uint32_t childIndex = slot.firstChild; childIndex; childIndex = _slots[childIndex].next) {
            auto& child = _slots[childIndex];
            float end = child.startTime + child.delay + child.Total();
            if (!child.isOver && end > previousTime && end < nextTime)
                nextTime = end;
        }
        if (!ShowChildren(index, nextTime))
            return false;
        if (nextTime >= roundTime)
            return true;
        previousTime = nextTime;
    }
}

// Plays the children of a sequence backwards to this time of the round, the last one first. Returns false if the sequence no longer exists
// afterwards.
bool TweenPlayer::ShowRoundBackwards(uint32_t index, float roundTime) {
    uint32_t generation = _slots[index].generation;
    auto children = ListChildren(index);
    for (size_t i = children.size(); i-- > 0;) {
        auto& child = _slots[children[i]];
        float time = roundTime - child.startTime - child.delay;
        if (child.parent != index || !child.hasBegun || time >= child.Total())
            continue;

        child.isOver = false;
        child.elapsed = std::max(0.0f, time);  // a child that starts later than roundTime is put back to its start
        bool stillExists = Show(children[i], child.elapsed);
        if (!stillExists && !IsSame(index, generation))  // not only this child was killed, but the whole sequence
            return false;
    }
    return true;
}

// Moves the children of a sequence on to this time of the round, in the order in which they start. Returns false if the sequence no longer
// exists afterwards.
bool TweenPlayer::ShowChildren(uint32_t index, float roundTime) {
    auto& slot = _slots[index];
    uint32_t generation = slot.generation;
    uint32_t changes = slot.changes;
    uint32_t next = slot.firstChild;
    while (next) {
        uint32_t current = next;
        auto& child = _slots[current];
        next = child.next;
        if (child.startTime > roundTime)
            break;

        float time = roundTime - child.startTime - child.delay;
        float total = child.Total();
        bool isAlreadyShown = child.hasBegun && time == child.elapsed && time < total;  // at its end, it must still be finished below
        if (child.isOver || time < 0 || isAlreadyShown)
            continue;

        // Calculate the end as ShowRound() does, which stops there. Because of rounding, `time >= total` could be false at this moment, and
        // the child wouldn't finish in time.
        bool ends = child.startTime + child.delay + total <= roundTime;
        child.elapsed = time;
        bool stillExists = Show(current, ends ? total : std::min(time, total));
        if (stillExists && ends)
            Finish(current);
        if (!IsSame(index, generation))
            return false;

        if (slot.changes != changes) {
            // A callback has changed the list of children, so start again. Children that are already shown at this time are skipped.
            changes = slot.changes;
            next = slot.firstChild;
        }
    }
    return true;
}

// Puts the target back to where the tween began.
void TweenPlayer::Rewind(uint32_t index) {
    auto& slot = _slots[index];
    slot.isOver = false;
    slot.elapsed = 0;
    if (slot.isSequence)
        RewindChildren(index);
    else if (slot.hasBegun && slot.motion && !slot.onProgress && !slot.TargetHasGone())
        slot.motion->show(slot, 0);
}

void TweenPlayer::RewindChildren(uint32_t index) {
    auto children = ListChildren(index);
    for (size_t i = children.size(); i-- > 0;)
        Rewind(children[i]);
    _slots[index].roundTime = 0;
}

void TweenPlayer::Restart(uint32_t index, bool withDelay) {
    Rewind(index);
    auto& slot = _slots[index];
    slot.round = 0;
    slot.delayLeft = withDelay ? slot.delay : 0;
    slot.isPaused = false;
}

// Jumps to the end. Does nothing if the tween is endless.
void TweenPlayer::Complete(uint32_t index) {
    auto& slot = _slots[index];
    if (slot.isOver || slot.loops < 0)
        return;
    slot.delayLeft = 0;
    slot.elapsed = slot.Total();
    if (Show(index, slot.elapsed))
        Finish(index);
}

// Adds a tween to a sequence, `at` seconds after its start.
void TweenPlayer::AddChild(Tween sequence, float at, Tween childTween) {
    auto* parent = Find(sequence);
    auto* child = Find(childTween);
    if (!parent || !child || child->parent || child == parent)
        return;

    if (child->loops < 0)
        child->loops = 1;  // otherwise the sequence would never get beyond this tween
    child->parent = sequence._slot;
    child->startTime = at;
    child->isPaused = false;

    // Insert it behind the children that start earlier or at the same time.
    uint32_t* link = &parent->firstChild;
    while (*link && _slots[*link].startTime <= at)
        link = &_slots[*link].next;
    child->next = *link;
    *link = childTween._slot;

    ++parent->changes;  // a callback may have added the child: ShowChildren() then starts again with the new list
    parent->duration = std::max(parent->duration, at + child->delay + child->Total());
}

// Removes a tween from its sequence.
void TweenPlayer::Unlink(uint32_t index) {
    auto& slot = _slots[index];
    auto& parent = _slots[slot.parent];
    uint32_t* link = &parent.firstChild;
    while (*link && *link != index)
        link = &_slots[*link].next;
    if (*link)
        *link = slot.next;
    ++parent.changes;  // ShowChildren() then starts again with the new list
}

// Ends a tween where it is, and with it the children of a sequence. Frees its slot and calls OnKill.
void TweenPlayer::Kill(uint32_t index) {
    auto& slot = _slots[index];
    if (!slot.isUsed)
        return;

    if (slot.parent)
        Unlink(index);
    slot.isUsed = false;
    ++slot.generation;  // makes all Tween handles of this tween invalid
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
