#include "Engine/Routines/Routine.h"

#include "Engine/Frame/Time.h"
#include "Utility/Guard.h"
#include "Utility/Log.h"

#include <stdexcept>
#include <vector>

#if defined(__has_feature)
#if __has_feature(address_sanitizer)
#define WITH_ADDRESS_SANITIZER 1
#endif
#endif

// ---- Memory
//
// Coroutine frames are allocated and freed by the hundred, but only in a few sizes. So freed frames are kept for reuse, sorted by size.

#ifndef WITH_ADDRESS_SANITIZER
namespace {
constexpr size_t SizeStep = 64;
constexpr size_t Sizes = 32;
void* freeFrames[Sizes];
}  // namespace
#endif

// Returns memory for a coroutine frame. Reuses a freed frame of the same size if there is one. The first bytes of each free frame point to
// the next one.
void* AllocateRoutine(size_t size) {
#ifndef WITH_ADDRESS_SANITIZER
    size_t index = (size + SizeStep - 1) / SizeStep;
    if (index < Sizes) {
        if (void* memory = freeFrames[index]) {
            freeFrames[index] = *static_cast<void**>(memory);
            return memory;
        }
        return ::operator new(index* SizeStep);
    }
#endif
    return ::operator new(size);
}

void FreeRoutine(void* memory, size_t size) {
#ifndef WITH_ADDRESS_SANITIZER
    size_t index = (size + SizeStep - 1) / SizeStep;
    if (index < Sizes) {
        *static_cast<void**>(memory) = freeFrames[index];
        freeFrames[index] = memory;
        return;
    }
#endif
    ::operator delete(memory);
}

// ---- Coroutine frames and their owners

void RoutineOwnerLink::Bind(RoutineOwner& to) {
    owner = &to;
    next = to._routineLinks;
    previous = nullptr;
    if (next)
        next->previous = this;
    to._routineLinks = this;
}

// Removes this entry from the linked list of its owner.
void RoutineOwnerLink::Release() {
    if (!owner)
        return;

    if (previous)
        previous->next = next;
    else
        owner->_routineLinks = next;
    if (next)
        next->previous = previous;
    owner = nullptr;
    next = previous = nullptr;
}

RoutineFrame::~RoutineFrame() {
    memberLink.Release();
    startedBy.Release();
}

// First clears all pointers to this frame, because destructors of the coroutine's local variables may use them.
void RoutineFrame::Destroy() {
    if (holder) {
        *holder = nullptr;
        holder = nullptr;
    }
    memberLink.Release();
    startedBy.Release();
    handle.destroy();
}

RoutineFrame* RoutineHolder::Release() {
    if (_frame)
        _frame->holder = nullptr;
    return std::exchange(_frame, nullptr);
}

// A started routine with all routines that it awaits. They form a chain of frames. The innermost one, the leaf, is running or waiting.
class RoutineChain : public Trackable {
public:
    explicit RoutineChain(RoutineFrame* root) : leaf(root) { root->chain = this; }

    RoutineFrame* leaf;
    Wait* wait = nullptr;
    bool isRunning = false;
    bool hasStoppedFrames = false;

    void Run();
    void Stop(RoutineFrame& frame);
    void MarkAsEnded() { EndLife(); }  // IsAlive() is false afterwards, and Routines::Resume() deletes the chain

private:
    RoutineFrame* FindOutermostStopped() const {
        RoutineFrame* outermost = nullptr;
        for (auto* frame = leaf; frame; frame = frame->caller)
            if (frame->isStopped)
                outermost = frame;
        return outermost;
    }
    void DestroyAndReportFailure(RoutineFrame& root);
};

namespace {
// All chains in the order of their start. Chains that have ended are removed at the end of Routines::Resume().
struct StartedRoutines {
    std::vector<RoutineChain*> chains;
    int resumeDepth = 0;  // how many calls of Routines::Resume() are running, one inside the other
};
StartedRoutines& All() {
    static auto& all = *new StartedRoutines;  // never destroyed, because objects may end their routines while the program ends
    return all;
}
}  // namespace

// Continues the innermost routine. When it ends, its caller continues, and so on, until a routine waits for something or all have ended.
void RoutineChain::Run() {
    isRunning = true;
    while (leaf) {
        if (hasStoppedFrames) {  // Stop() couldn't destroy them, because their code may have been running
            hasStoppedFrames = false;
            auto* stoppedFrame = FindOutermostStopped();
            if (stoppedFrame) {  // null if the routine had already finished when it was stopped
                leaf = stoppedFrame->caller;  // the caller continues, with a default value as the result
                wait = nullptr;
                stoppedFrame->Destroy();  // and with it all routines that it awaits
                continue;
            }
        }

        if (leaf->isOver) {
            auto* finishedFrame = leaf;
            leaf = finishedFrame->caller;
            bool isRoot = !leaf;
            if (isRoot)
                DestroyAndReportFailure(*finishedFrame);  // other frames are destroyed by their callers, which first read the result
            continue;
        }

        if (wait)
            break;
        leaf->handle.resume();
    }
    isRunning = false;

    if (!leaf)
        MarkAsEnded();
}

// Destroys the frame of the started routine, and reports its exception if it has failed.
void RoutineChain::DestroyAndReportFailure(RoutineFrame& root) {
    auto failure = root.failure;
    root.Destroy();
    if (!failure)
        return;

    try {
        std::rethrow_exception(failure);
    } catch (const EmptyRefError&) {
        LogInfo("a routine ended because it used an object that has been destroyed");
    } catch (...) {
        ReportFailure("routine", CurrentFailure());
    }
}

// Ends a routine of this chain early, and with it all routines that it awaits. Its caller continues.
void RoutineChain::Stop(RoutineFrame& frame) {
    // The objects to which the routine belongs would stop it when they are destroyed. Now they needn't any more.
    frame.memberLink.Release();
    frame.startedBy.Release();

    if (isRunning) {  // the code of the frame may be running now, so Run() removes the frame at its next wait
        frame.isStopped = true;
        hasStoppedFrames = true;
        return;
    }

    leaf = frame.caller;  // continues when the routines are next resumed
    wait = nullptr;
    if (!leaf)
        MarkAsEnded();
    frame.Destroy();  // also destroys the frames of the routines that it awaits
}

// Returns whether a routine is a member function of a RoutineOwner, also if this object has been destroyed.
static bool IsMemberFunction(const RoutineFrame& frame) {
    return frame.member.GetLife().slot != 0;  // 0: the Ref was never set
}

// Adds the awaited routine to the chain of its caller, so that it runs next. If it is a member function of an object that has been
// destroyed, ends it at once.
void NestedRoutine::Enter(RoutineFrame& caller) {
    auto& frame = *_routine.Frame();
    frame.caller = &caller;
    frame.chain = caller.chain;
    caller.chain->leaf = &frame;

    if (!IsMemberFunction(frame))
        return;
    auto* owner = frame.member.Find();
    if (owner)
        frame.memberLink.Bind(*owner);  // stops the routine when the owner is destroyed or disabled
    else
        frame.isOver = true;
}

void NestedRoutine::Rethrow() {
    if (_routine.Frame() && _routine.Frame()->failure)
        std::rethrow_exception(_routine.Frame()->failure);
}

bool GuardedRoutine::Wait::await_resume() {
    try {
        Rethrow();
        return true;
    } catch (const EmptyRefError&) {
        LogInfo(Compose(_step, ": ended because it used an object that has been destroyed"));
    } catch (...) {
        ReportFailure(_step, CurrentFailure());
    }
    return false;
}

void ReportFailureOfFinally() { ReportFailure("end of a routine", CurrentFailure()); }

// ---- Waits

void Wait::Suspend(RoutineFrame& frame) { frame.chain->wait = this; }

NextFrame::NextFrame() : _frame(Time::Frame()) {}
bool NextFrame::IsOver() { return Time::Frame() != _frame; }

Seconds::Seconds(double seconds) : _due(Time::Now() + seconds) {}
bool Seconds::IsOver() { return Time::Now() >= _due; }

RealSeconds::RealSeconds(double seconds) : _due(Time::RealNow() + seconds) {}
bool RealSeconds::IsOver() { return Time::RealNow() >= _due; }

RunningRoutine::RunningRoutine(RoutineChain& chain) : _chain(&chain), _life(chain.GetLife()) {}

void RunningRoutine::Stop() {
    if (!IsRunning())
        return;
    auto* root = _chain->leaf;
    while (root->caller)
        root = root->caller;
    _chain->Stop(*root);
}

// ---- Owners

// Runs a routine up to its first wait. It is stopped when this object is destroyed or disabled, or the object whose member function it is.
RunningRoutine RoutineOwner::StartRoutine(Routine routine) {
    auto holder = std::move(routine).Take();
    auto* frame = holder.Frame();
    if (frame->isFromLambda)
        throw std::logic_error("hand StartRoutine the lambda itself, not its call: its captures end with this line");
    if (!MayStartRoutines()) {
        LogWarning("a routine was started on something that is switched off");
        return {};
    }
    bool isObjectDestroyed = IsMemberFunction(*frame) && !frame->member;
    if (isObjectDestroyed)
        return {};

    holder.Release();  // from now on, the chain owns the frame
    auto* chain = new RoutineChain(frame);
    All().chains.push_back(chain);
    frame->startedBy.Bind(*this);
    auto* member = frame->member.Find();
    if (member && member != this)
        frame->memberLink.Bind(*member);

    RunningRoutine running(*chain);
    chain->Run();
    return running;
}

void RoutineOwner::StopRoutines() {
    while (_routineLinks) {
        auto& frame = *_routineLinks->frame;
        frame.chain->Stop(frame);
    }
}

RoutineOwner::~RoutineOwner() { StopRoutines(); }

// ---- All routines

// Continues all routines whose wait is over, as far as they wait for this moment of the frame. Then deletes the chains that have ended.
void Routines::Resume(Wait::Moment moment) {
    auto& all = All();
    ++all.resumeDepth;
    size_t count = all.chains.size();  // leave out routines that are started meanwhile
    for (size_t i = 0; i < count; ++i) {
        auto& chain = *all.chains[i];
        if (!chain.IsAlive() || chain.isRunning)
            continue;

        auto* wait = chain.wait;
        auto resumesAt = wait ? wait->_moment : Wait::Moment::Routines;
        if (resumesAt != moment)
            continue;

        if (wait) {
            bool isOver = true;
            try {
                isOver = wait->IsOver();
            } catch (...) {
                wait->_failure = std::current_exception();
            }
            // IsOver() can call a function that stops the waiting routine. Then Stop() has removed this wait from the chain, and the
            // routine's caller continues when the routines are next resumed.
            bool wasStopped = chain.wait != wait;
            if (!isOver || wasStopped)
                continue;
            chain.wait = nullptr;
        }
        chain.Run();
    }
    --all.resumeDepth;
    if (all.resumeDepth > 0)
        return;

    std::erase_if(all.chains, [](RoutineChain* chain) {
        if (chain->IsAlive() || chain->isRunning)
            return false;
        delete chain;
        return true;
    });
}

void Routines::StopAll() {
    auto chains = All().chains;
    for (auto* chain : chains)
        RunningRoutine(*chain).Stop();
    Resume(Wait::Moment::Routines);
}

size_t Routines::Count() {
    size_t count = 0;
    for (auto* chain : All().chains)
        if (chain->IsAlive())
            ++count;
    return count;
}

std::string Routines::Describe() {
    std::string text;
    for (auto* chain : All().chains) {
        if (!chain->IsAlive())
            continue;

        int depth = 0;
        for (auto* frame = chain->leaf; frame; frame = frame->caller)
            ++depth;
        text += Compose("routine ", depth, " deep, waits for ", chain->wait ? chain->wait->Name() : "its turn", '\n');
    }
    return text;
}
