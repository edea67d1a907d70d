#pragma once

#include "Utility/Callback.h"

#include <coroutine>
#include <cstddef>
#include <exception>
#include <string>
#include <type_traits>
#include <utility>

// Things that take time.
//
//     Routine RewardsPopup::Reveal() {
//         co_await Tween::Scale(item, 1, 0.2f);
//         co_await Seconds(0.1f);
//     }
//
// `co_await X()` is a call: it runs now, and its exceptions come to the caller. `StartRoutine(X())` is a start: the
// first step runs inside the call, the rest on its own. A routine belongs to the object whose member it is, and to the
// one that started it; it ends when either is destroyed or switched off, and whoever awaits it goes on.

class RoutineOwner;
class Strand;
class RoutineFrame;

// Binds a routine's frame to somebody, in a list that needs no memory of its own.
struct RoutineTie {
    RoutineFrame* frame = nullptr;
    RoutineOwner* owner = nullptr;
    RoutineTie* next = nullptr;
    RoutineTie* previous = nullptr;

    void Bind(RoutineOwner& to);
    void Release();
};

// What a started coroutine needs: who awaits it, whose it is, how it ended.
class RoutineFrame {
public:
    RoutineFrame(const RoutineFrame&) = delete;

    std::coroutine_handle<> handle;
    RoutineFrame* caller = nullptr;
    RoutineFrame** holder = nullptr;  // the one pointer that owns this frame
    Strand* strand = nullptr;
    Ref<RoutineOwner> member;
    RoutineTie memberOf;
    RoutineTie startedBy;
    std::exception_ptr failure;
    bool isFromLambda = false;
    bool isCut = false;  // its owner went while it was running: ends as soon as it waits
    bool isOver = false;

    void Destroy();

protected:
    RoutineFrame() { memberOf.frame = startedBy.frame = this; }
    ~RoutineFrame();
};

void* AllocateRoutine(size_t size);
void FreeRoutine(void* memory, size_t size);

namespace detail {
// While a lambda's own body is compiled its type is the one class that isn't complete yet.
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

// Owns a frame that nobody runs yet, or that its awaiter waits for.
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

// The wait for a nested routine.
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

    NestedRoutine operator co_await() && { return NestedRoutine(std::move(_held)); }
    RoutineHolder Take() && { return std::move(_held); }

private:
    explicit Routine(RoutineHolder&& held) : _held(std::move(held)) {}
    RoutineHolder _held;
};

// A routine with a result. When it can't answer any more, because its owner went, the answer is an empty one.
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

    Wait operator co_await() && { return Wait(std::move(_held)); }

private:
    explicit Answer(RoutineHolder&& held) : _held(std::move(held)) {}
    RoutineHolder _held;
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

// A started routine, as others know it. Copied like a number; awaited by whoever wants to know its end.
class RunningRoutine;

// Something that a routine waits for. It lives in the waiting routine and is asked each frame, so nobody has to tell
// it, and no way of ending can be forgotten.
class Wait {
public:
    // When in the frame it is asked: before and after the tweens, inside a fixed step, or when all is drawn.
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
    friend class Strand;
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

// Seconds of the game's time.
class Seconds final : public Wait {
public:
    explicit Seconds(double seconds);
    bool IsOver() override;
    const char* Name() const override { return "some seconds"; }

private:
    double _due;
};

// Seconds as players feel them, whatever the pace of the game.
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

// Until this frame is drawn.
class FrameDrawn final : public Wait {
public:
    FrameDrawn() : Wait(Moment::FrameEnd) {}
    bool IsOver() override { return true; }
    const char* Name() const override { return "the end of the frame"; }
};

// Until a condition holds, tested once or twice a frame.
template <class Condition>
class Until final : public Wait {
public:
    explicit Until(Condition condition) : _condition(std::move(condition)) {}
    bool await_ready() { return _condition(); }
    bool IsOver() override { return _condition(); }

private:
    Condition _condition;
};

// Until something has gone: a popup closed, a card destroyed.
template <class T>
class Gone final : public Wait {
public:
    explicit Gone(Ref<T> target) : _target(target) {}
    bool await_ready() { return IsOver(); }
    bool IsOver() override { return !_target; }
    const char* Name() const override { return "something to go"; }

private:
    Ref<T> _target;
};

class RunningRoutine {
public:
    RunningRoutine() = default;
    explicit RunningRoutine(Strand& strand);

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
    Strand* _strand = nullptr;
    Life _life;
};

// Whoever has routines: every component, and services that live as long as the program.
class RoutineOwner : public Living {
public:
    // Runs the first step now. Started on something that is switched off, it ends at once.
    RunningRoutine StartRoutine(Routine routine);
    template <class F>
        requires std::is_invocable_r_v<Routine, F&>
    RunningRoutine StartRoutine(F routine) {
        return StartRoutine(RunHeld(std::move(routine)));
    }
    // Ends all that belong to this object, whoever awaits them, and all that it started.
    void StopRoutines();

protected:
    ~RoutineOwner();
    virtual bool MayStartRoutines() const { return true; }

private:
    friend struct RoutineTie;

    template <class F>
    static Routine RunHeld(F routine) {
        co_await routine();
    }

    RoutineTie* _ties = nullptr;
};

// `if (!co_await Guard("view of " + name, Show(move))) …`: a failure is reported, the caller goes on.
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

// What must happen on every way out of a routine: when it ends, fails or is cut off.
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

// All routines that have been started. Part of the frame; tests and the console ask who waits for what.
class Routines {
public:
    static void Resume(Wait::Moment moment);
    static void StopAll();
    static size_t Count();
    static std::string Describe();  // a line for each: how deep it is, what it waits for
};
