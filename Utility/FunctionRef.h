#pragma once

#include <type_traits>
#include <utility>

template <class Signature>
class FunctionRef;

// A reference to a function that is passed as an argument, valid only during that call. To store a function, use Callback.
template <class Result, class... Args>
class FunctionRef<Result(Args...)> {
public:
    template <class F>
        requires(!std::is_same_v<std::remove_cvref_t<F>, FunctionRef> && std::is_invocable_r_v<Result, F&, Args...>)
    FunctionRef(F&& function)
        : _function(const_cast<void*>(static_cast<const void*>(&function))),
          _call([](void* f, Args... args) -> Result {
              return (*static_cast<std::remove_reference_t<F>*>(f))(std::forward<Args>(args)...);
          }) {}

    Result operator()(Args... args) const { return _call(_function, std::forward<Args>(args)...); }

private:
    void* _function;
    Result (*_call)(void*, Args...);
};
