#include "Budget.h"

#include <cstdio>
#include <fstream>
#include <string>

void Budget::Tell(const char* what, double value, double most, const char* unit) {
    std::printf(", %s %.*f %s%s", what, value < 10 ? 2 : 0, value, unit, value > most ? " (TOO MUCH)" : "");
}

double Budget::Milliseconds(clockid_t clock) {
    timespec time;
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

double Budget::MegabytesOfProcess() {
    std::ifstream status("/proc/self/status");
    double kilobytes = 0;
    for (std::string word; status >> word;)
        if (word == "VmRSS:" && status >> kilobytes)
            break;
    return kilobytes / 1024;
}
