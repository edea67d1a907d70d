#pragma once

#include "Utility/Callback.h"

#include <coroutine>
#include <cstddef>
#include <exception>
#include <string>
#include <type_traits>
#include <utility>

// Coroutines for everything that lasts longer than a frame: animations, server requests, waiting for the player.
//
//     Routine RewardsPopup::Reveal() {
//         co_await Tween::Scale(item, 1, 0.2f);
//         co_await Seconds(0.1f);
//     }
//
// `co_await X()` runs X and continues when it has ended. Exceptions of X reach the caller.
// `StartRoutine(X())` runs X up to its first wait and returns. X then continues by itself, and its exceptions are reported.
//
// A routine belongs to the object whose member function it is, and to the object that started it. The routine is stopped when one of these
// objects is destroyed or disabled. Another routine that awaits it then continues.

class RoutineOwner;
class RoutineChain;
class RoutineFrame;

// Connects a coroutine frame with an owner. It is an entry of the owner's linked list, so no list has to allocate memory.
struct RoutineOwnerLink {
    RoutineFrame* frame = nullptr;
    RoutineOwner* owner = nullptr;
    RoutineOwnerLink* next = nullptr;
    RoutineOwnerLink* previous = nullptr;

    void Bind(RoutineOwner& to);
    void Release();
};

// The state of a coroutine: who awaits it, who owns it, and how it ended.
class RoutineFrame {
public:
    RoutineFrame(const RoutineFrame&) = delete;

    std::coroutine_handle<> handle;
    RoutineFrame* caller = nullptr;
    RoutineFrame** holder = nullptr;  // points to the only pointer that owns this frame
    RoutineChain* chain = nullptr;
    Ref<RoutineOwner> member;    // the object whose member function this is, set before the routine runs; empty for other functions
    RoutineOwnerLink memberLink;  // through this link, the owner stops the running routine when it is destroyed or disabled
    RoutineOwnerLink startedBy;  // the object that called StartRoutine(), which also stops the routine
    std::exception_ptr failure;
    bool isFromLambda = false;
    bool isStopped = false;  // was stopped while it was running, so it ends at its next wait
    bool isOver = false;

    void Destroy();

protected:
    RoutineFrame() { memberLink.frame = startedBy.frame = this; }
    ~RoutineFrame();
};

void* AllocateRoutine(size_t size);
void FreeRoutine(void* memory, size_t size);

namespace detail {
// Used to recognise lambdas: while the body of a lambda is compiled, its class is the only one that isn't complete yet.
template <class T>
concept IsComplete = requires { sizeof(T); };

template <class T>
struct IsSafeArgument : std::bool_constant<!std::is_rvalue_reference_v<T>> {};
template <class T>
struct IsSafeArgument<const T&> : std::false_type {};
template <>
struct IsSafeArgument<std::string_view> : std::false_type {};

template <class First, class... Rest>
struct RoutineArguments {
    using Owner = std::remove_cvref_t<First>;
    static constexpr bool isClosure = std::is_reference_v<First> && !IsComplete<Owner>;
    static constexpr bool isMember = [] {
        if constexpr (std::is_reference_v<First> && !isClosure)
            return std::is_base_of_v<RoutineOwner, Owner>;
        return false;
    }();
    static constexpr bool areSafe = (isClosure || isMember || IsSafeArgument<First>::value) && (IsSafeArgument<Rest>::value && ...);
};
}  // namespace detail

class RoutinePromise : public RoutineFrame {
public:
    RoutinePromise() { handle = std::coroutine_handle<RoutinePromise>::from_promise(*this); }
    template <class First, class... Rest>
    explicit RoutinePromise(First& first, Rest&...) : RoutinePromise() {
        if constexpr (std::is_base_of_v<RoutineOwner, std::remove_const_t<First>>)
            member = const_cast<std::remove_const_t<First>&>(first);
    }

    struct End {
        bool await_ready() noexcept { return false; }
        void await_suspend(std::coroutine_handle<>) noexcept { frame->isOver = true; }
        void await_resume() noexcept {}
        RoutineFrame* frame;
    };

    std::suspend_always initial_suspend() { return {}; }
    End final_suspend() noexcept { return {this}; }
    void unhandled_exception() { failure = std::current_exception(); }

    static void* operator new(size_t size) { return AllocateRoutine(size); }
    static void operator delete(void* memory, size_t size) { FreeRoutine(memory, size); }
};

// Owns the frame of a coroutine that hasn't been started yet, or that its caller awaits.
class RoutineHolder {
public:
    explicit RoutineHolder(RoutineFrame& frame) : _frame(&frame) { frame.holder = &_frame; }
    RoutineHolder(RoutineHolder&& other) noexcept : _frame(std::exchange(other._frame, nullptr)) {
        if (_frame)
            _frame->holder = &_frame;
    }
    ~RoutineHolder() {
        if (_frame)
            _frame->Destroy();
    }

    RoutineFrame* Frame() const { return _frame; }
    RoutineFrame* Release();

private:
    RoutineFrame* _frame;
};

// Lets a routine await another one.
class NestedRoutine {
public:
    explicit NestedRoutine(RoutineHolder&& routine) : _routine(std::move(routine)) {}

    bool await_ready() { return false; }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> caller) {
        Enter(caller.promise());
    }
    void await_resume() { Rethrow(); }

protected:
    void Enter(RoutineFrame& caller);
    void Rethrow();

    RoutineHolder _routine;
};

class [[nodiscard("co_await it or hand it to StartRoutine")]] Routine {
public:
    struct Promise : RoutinePromise {
        using RoutinePromise::RoutinePromise;
        Routine get_return_object() { return Routine(RoutineHolder(*this)); }
        void return_void() {}
    };
    struct ClosurePromise : RoutinePromise {
        template <class... Args>
        explicit ClosurePromise(Args&...) {
            isFromLambda = true;
        }
        Routine get_return_object() { return Routine(RoutineHolder(*this)); }
        void return_void() {}
    };

    NestedRoutine operator co_await() && { return NestedRoutine(std::move(_holder)); }
    RoutineHolder Take() && { return std::move(_holder); }

private:
    explicit Routine(RoutineHolder&& held) : _holder(std::move(held)) {}
    RoutineHolder _holder;
};

// A routine that returns a value. If it is stopped early, for example because its owner is destroyed, the caller gets a default value.
template <class T>
class [[nodiscard("co_await it")]] Answer {
public:
    struct Promise : RoutinePromise {
        using RoutinePromise::RoutinePromise;
        Answer get_return_object() {
            static_assert(alignof(Promise) == alignof(RoutinePromise), "the frame is found from its promise");
            return Answer(RoutineHolder(*this));
        }
        void return_value(T value) { result = std::move(value); }
        T result{};
    };
    struct ClosurePromise : Promise {
        template <class... Args>
        explicit ClosurePromise(Args&...) {}
    };

    class Wait : public NestedRoutine {
    public:
        using NestedRoutine::NestedRoutine;
        T await_resume() {
            Rethrow();
            return _routine.Frame() ? std::move(static_cast<Promise*>(_routine.Frame())->result) : T{};
        }
    };

    Wait operator co_await() && { return Wait(std::move(_holder)); }

private:
    explicit Answer(RoutineHolder&& held) : _holder(std::move(held)) {}
    RoutineHolder _holder;
};

namespace detail {
template <class Promise, class ClosurePromise, class... Args>
struct RoutineTraits {
    using Arguments = RoutineArguments<Args...>;
    static_assert(Arguments::areSafe, "a routine outlives its call: take values or Refs, no const T& and no string_view");
    using promise_type = std::conditional_t<Arguments::isClosure, ClosurePromise, Promise>;
};
template <class Promise, class ClosurePromise>
struct RoutineTraits<Promise, ClosurePromise> {
    using promise_type = Promise;
};
}  // namespace detail

template <class... Args>
struct std::coroutine_traits<Routine, Args...> : detail::RoutineTraits<Routine::Promise, Routine::ClosurePromise, Args...> {};
template <class T, class... Args>
struct std::coroutine_traits<Answer<T>, Args...>
    : detail::RoutineTraits<typename Answer<T>::Promise, typename Answer<T>::ClosurePromise, Args...> {};

// A handle to a started routine. It can be copied freely, stop the routine, and be awaited.
class RunningRoutine;

// Base class of everything that a routine can wait for. IsOver() is called in every frame until it returns true. So no other code has to
// notify the routine, and the routine can't miss the end of the wait.
class Wait {
public:
    // When IsOver() is called: before and after the tweens, in each fixed step, or after the frame has been drawn.
    enum class Moment : uint8_t { Routines, FixedStep, FrameEnd };

    virtual bool IsOver() = 0;
    virtual const char* Name() const { return "a condition"; }

    bool await_ready() { return false; }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> frame) {
        Suspend(frame.promise());
    }
    void await_resume() {
        if (_failure)
            std::rethrow_exception(_failure);
    }

protected:
    explicit Wait(Moment moment = Moment::Routines) : _moment(moment) {}
    Wait(const Wait&) = default;
    ~Wait() = default;

private:
    friend class RoutineChain;
    friend class Routines;
    void Suspend(RoutineFrame& frame);

    std::exception_ptr _failure;
    Moment _moment;
};

class NextFrame final : public Wait {
public:
    NextFrame();
    bool IsOver() override;
    const char* Name() const override { return "the next frame"; }

private:
    uint64_t _frame;
};

// Waits in game time, which depends on the time scale.
class Seconds final : public Wait {
public:
    explicit Seconds(double seconds);
    bool IsOver() override;
    const char* Name() const override { return "some seconds"; }

private:
    double _due;
};

// Waits in real time, whatever the time scale is.
class RealSeconds final : public Wait {
public:
    explicit RealSeconds(double seconds);
    bool IsOver() override;
    const char* Name() const override { return "some real seconds"; }

private:
    double _due;
};

class NextFixedStep final : public Wait {
public:
    NextFixedStep() : Wait(Moment::FixedStep) {}
    bool IsOver() override { return true; }
    const char* Name() const override { return "the next fixed step"; }
};

// Waits until this frame has been drawn.
class FrameDrawn final : public Wait {
public:
    FrameDrawn() : Wait(Moment::FrameEnd) {}
    bool IsOver() override { return true; }
    const char* Name() const override { return "the end of the frame"; }
};

// Waits until a condition is true. Tests it once or twice a frame.
template <class Condition>
class Until final : public Wait {
public:
    explicit Until(Condition condition) : _condition(std::move(condition)) {}
    bool await_ready() { return _condition(); }
    bool IsOver() override { return _condition(); }

private:
    Condition _condition;
};

// Waits until an object has been destroyed, such as a popup or a card.
template <class T>
class UntilDestroyed final : public Wait {
public:
    explicit UntilDestroyed(Ref<T> target) : _target(target) {}
    bool await_ready() { return IsOver(); }
    bool IsOver() override { return !_target; }
    const char* Name() const override { return "something to go"; }

private:
    Ref<T> _target;
};

class RunningRoutine {
public:
    RunningRoutine() = default;
    explicit RunningRoutine(RoutineChain& chain);

    bool IsRunning() const { return !_life.IsOver(); }
    void Stop();

    class WaitForEnd final : public Wait {
    public:
        explicit WaitForEnd(Life life) : _life(life) {}
        bool await_ready() { return IsOver(); }
        bool IsOver() override { return _life.IsOver(); }
        const char* Name() const override { return "another routine"; }

    private:
        Life _life;
    };
    WaitForEnd operator co_await() const { return WaitForEnd(_life); }

private:
    RoutineChain* _chain = nullptr;
    Life _life;
};

// Base class of objects that can start routines: all components, and services that live until the program ends.
class RoutineOwner : public Trackable {
public:
    // Starts a routine and runs it up to its first wait. If this object is disabled, logs a warning and starts nothing.
    RunningRoutine StartRoutine(Routine routine);
    template <class F>
        requires std::is_invocable_r_v<Routine, F&>
    RunningRoutine StartRoutine(F routine) {
        return StartRoutine(RunLambda(std::move(routine)));
    }
    // Stops all routines that belong to this object or were started by it, even if other routines await them.
    void StopRoutines();

protected:
    ~RoutineOwner();
    virtual bool MayStartRoutines() const { return true; }

private:
    friend struct RoutineOwnerLink;

    // Keeps the lambda until its routine has ended, because the routine uses its captures.
    template <class F>
    static Routine RunLambda(F routine) {
        co_await routine();
    }

    RoutineOwnerLink* _routineLinks = nullptr;
};

// Awaits a routine. If the routine fails, reports the error and returns false, so that the caller can continue:
// `if (!co_await Guard("view of " + name, Show(move))) …`
class GuardedRoutine {
public:
    GuardedRoutine(std::string step, Routine routine) : _step(std::move(step)), _routine(std::move(routine).Take()) {}

    class Wait : public NestedRoutine {
    public:
        Wait(std::string step, RoutineHolder&& routine) : NestedRoutine(std::move(routine)), _step(std::move(step)) {}
        bool await_resume();

    private:
        std::string _step;
    };
    Wait operator co_await() && { return Wait(std::move(_step), std::move(_routine)); }

private:
    std::string _step;
    RoutineHolder _routine;
};

inline GuardedRoutine Guard(std::string step, Routine routine) { return {std::move(step), std::move(routine)}; }

// Runs a function at the end of a scope, even if the routine returns early, throws or is stopped.
template <class F>
class Finally {
public:
    explicit Finally(F run) : _run(std::move(run)) {}
    Finally(const Finally&) = delete;
    ~Finally() {
        try {
            _run();
        } catch (...) {
            ReportFinally();
        }
    }

private:
    static void ReportFinally();
    F _run;
};

void ReportFailureOfFinally();

template <class F>
void Finally<F>::ReportFinally() {
    ReportFailureOfFinally();
}

// All started routines. World resumes them in each frame. Tests and the console list them.
class Routines {
public:
    static void Resume(Wait::Moment moment);
    static void StopAll();
    static size_t Count();
    static std::string Describe();  // a line for each: how many routines await each other, and what the innermost waits for
};
