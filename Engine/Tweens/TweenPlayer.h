#pragma once

#include "Engine/Tweens/Tween.h"
#include "Utility/List.h"

#include <deque>
#include <memory>

struct TweenSlot;

// How a tween changes its target. `begin` reads the start value, and `show` applies a progress that is already eased.
struct TweenMotion {
    void (*begin)(TweenSlot& tween);
    void (*show)(TweenSlot& tween, float progress);
};

// The data of one tween. Members that are read in every frame come first.
struct TweenSlot {
    uint32_t generation = 1;
    bool isUsed = false;
    bool isPaused = false;
    bool hasBegun = false;
    bool isOver = false;
    bool isKept = false;
    bool isRelative = false;
    bool isSequence = false;
    LoopKind loopKind = LoopKind::Restart;
    Ease ease = Ease::OutQuad;
    int loops = 1;
    int round = 0;  // the current round of a sequence
    float duration = 0;
    float delay = 0;
    float delayLeft = 0;
    float timeScale = 1;
    double elapsed = 0;
    float roundTime = 0;  // how far a sequence is in its current round, in seconds

    const TweenMotion* motion = nullptr;
    const detail::TweenAccess* access = nullptr;
    void* target = nullptr;  // null if the tween was started with an empty Ref, or has no target
    Life life;
    float from[4] = {};
    float to[4] = {};
    float more[4] = {};  // more parameters of the motion
    std::shared_ptr<const Curve> curve;

    // The numbers of slots, which link a sequence with its children in the order of their start times. 0 means none.
    uint32_t parent = 0, firstChild = 0, next = 0;
    float startTime = 0;  // in the sequence
    float lastAppended = 0;
    uint32_t changes = 0;  // how often the list of children has changed

    uint64_t id = 0;
    Callback<float> onProgress;
    Callback<> onStart, onUpdate, onComplete, onKill;

    bool TargetHasGone() const { return (access && !target) || (life.slot != 0 && life.IsOver()); }
    float Total() const;  // infinite for an endless tween
};

// Stores all tweens and advances them. Only for this folder: other code uses Tween.
class TweenPlayer {
public:
    static TweenPlayer& Get();

    Tween Make(const TweenMotion* motion, float duration);
    TweenSlot* Find(Tween tween);
    TweenSlot& At(uint32_t slot) { return _slots[slot]; }

    void Step(float seconds);
    void AddChild(Tween sequence, float at, Tween child);
    void Kill(uint32_t slot);
    void Rewind(uint32_t slot);
    void Complete(uint32_t slot);
    void Restart(uint32_t slot, bool withDelay);

    template <class Test>
    void KillWhere(Test test) {
        for (uint32_t i = 1; i < _slots.size(); ++i)
            if (_slots[i].isUsed && test(_slots[i]))
                Kill(i);
    }
    template <class Test>
    bool IsAny(Test test) const {
        for (auto& slot : _slots)
            if (slot.isUsed && !slot.isOver && test(slot))
                return true;
        return false;
    }
    int Count() const;

private:
    struct Running {
        uint32_t slot, generation;
    };

    bool IsSame(uint32_t slot, uint32_t generation) const { return _slots[slot].generation == generation; }
    void Advance(uint32_t slot, float seconds);
    template <class... Args>
    bool Call(uint32_t slot, Callback<Args...> TweenSlot::*which, Args... args);
    // The bool functions below return false if the tween no longer exists afterwards.
    bool Show(uint32_t slot, double time);
    bool ShowSequence(uint32_t slot, double time);
    bool ShowRound(uint32_t slot, float roundTime);
    bool ShowRoundBackwards(uint32_t slot, float roundTime);
    bool ShowChildren(uint32_t slot, float roundTime);
    List<uint32_t, 32> ListChildren(uint32_t slot) const;
    bool HaveAllChildrenLostTheirTargets(uint32_t slot) const;
    void RewindChildren(uint32_t slot);
    void Finish(uint32_t slot);
    void Unlink(uint32_t slot);

    std::deque<TweenSlot> _slots = std::deque<TweenSlot>(1);
    std::vector<uint32_t> _free;
    std::vector<Running> _running;
};
