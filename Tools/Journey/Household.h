#pragma once

#include "Utility/FunctionRef.h"

#include <cstdio>
#include <deque>

// A program holds one player, so each has a process. What they print comes in the order in which they began.
class Household {
public:
    explicit Household(int atOnce) : _atOnce(atOnce) {}

    void Begin(FunctionRef<void()> live);  // waits until there is room; what it throws is printed
    bool Await();                          // whether all came to their end

private:
    struct Member {
        int process = 0;  // 0: it has come to its end
        std::FILE* pages = nullptr;
        int status = 0;
    };
    void AwaitAny();

    int _atOnce, _atHome = 0;
    std::deque<Member> _members;
    bool _isFine = true;
};
