#include "Utility/Guard.h"

#include "Utility/Log.h"

#include <atomic>
#include <exception>

namespace {
std::atomic<FailureListener> listener = nullptr;
}

bool Guard(std::string_view step, FunctionRef<void()> run) {
    try {
        run();
        return true;
    } catch (...) {
        ReportFailure(step, CurrentFailure());
        return false;
    }
}

void ReportFailure(std::string_view step, std::string_view message) {
    LogError(Compose(step, ": ", message));
    if (auto listen = listener.load())
        listen(step, message);
}

void SetFailureListener(FailureListener newListener) { listener = newListener; }

// Returns the message of the exception that is being handled. Only call this in a catch block.
std::string_view CurrentFailure() {
    try {
        throw;  // the same exception again, to find out its type
    } catch (const std::exception& failure) {
        thread_local std::string message;
        message = failure.what();
        return message;
    } catch (...) {
        return "unknown failure";
    }
}
