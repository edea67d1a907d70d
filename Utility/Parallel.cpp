#include "Utility/Parallel.h"

#if defined(__GLIBC__)
#include <malloc.h>
#endif

#include <algorithm>
#include <atomic>
#include <exception>
#include <mutex>
#include <thread>
#include <vector>

namespace {
// Keeps freed memory in the program instead of returning it to the system. Tools that play one game after another allocate the same
// memory all the time. Returning it each time would stop all threads, and take ten times as long as the games themselves.
void KeepFreedMemory() {
#if defined(__GLIBC__)
    mallopt(M_TRIM_THRESHOLD, 256 << 20);
#endif
}
}  // namespace

// Calls work(0) to work(count - 1) on several threads.
void InParallel(size_t count, FunctionRef<void(size_t)> work, unsigned threads) {
    KeepFreedMemory();  // otherwise, the threads would often wait for each other when they free memory
    std::atomic<size_t> nextIndex = 0;
    std::exception_ptr failure;
    std::mutex mutex;
    auto workUntilDone = [&] {
        while (true) {
            size_t index = nextIndex++;
            if (index >= count)
                return;
            try {
                work(index);
            } catch (...) {
                std::lock_guard lock(mutex);
                if (!failure)
                    failure = std::current_exception();
                nextIndex = count;  // the other threads stop, too
            }
        }
    };

    size_t threadCount = std::min<size_t>(count, threads > 0 ? threads : std::thread::hardware_concurrency());
    {
        std::vector<std::jthread> otherThreads;
        for (size_t i = 1; i < threadCount; ++i)
            otherThreads.emplace_back(workUntilDone);
        workUntilDone();
    }  // waits for the other threads

    if (failure)
        std::rethrow_exception(failure);
}
