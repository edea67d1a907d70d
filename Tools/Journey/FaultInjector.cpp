#include "FaultInjector.h"

#include "Utility/Time/Millis.h"

void FaultInjector::BeginDay() {
    constexpr int SomeDays = 50, BadDays = 10;
    constexpr int Answers[] = {4, 9, 14, 30};  // seconds for each answer, on days without other failures
    int day = _random.Range(0, 100);
    _secondsToAnswer = day >= SomeDays && day < SomeDays + 8 ? Answers[day % 4] : 0;
    _requestsInTrouble = day < BadDays ? 70 : day < SomeDays ? 8 : 0;
    _framesToEnd = day < SomeDays ? 300 : 0;
    _fullDisks = _wrongClocks = day < SomeDays ? 10 : 0;
    _hasStruck = false;
}

FaultInjector::RequestFault FaultInjector::OfRequest() {
    RequestFault fault;
    if (_secondsToAnswer > 0) {
        _hasStruck = true;
        fault.trouble = Trouble{.delay = static_cast<double>(_secondsToAnswer)};
        return fault;
    }
    if (!Happens(_requestsInTrouble))
        return fault;
    _hasStruck = true;
    Trouble trouble;
    switch (_random.Range(0, 8)) {
    case 0: fault.secondsThere = _random.Range(1, 15); return fault;
    case 1: trouble.delay = _random.Range(1, 30); break;
    case 2: trouble.status = Happens(50) ? 503 : 500; break;
    case 3: trouble.isLost = true; break;
    case 4: trouble.isDropped = true; break;
    case 5: trouble.isCorrupt = true; break;
    case 6: trouble.body = Happens(50) ? "{}" : ""; break;
    default: trouble.spoilt = _random.Range(1, 4); break;
    }
    fault.trouble = std::move(trouble);
    return fault;
}

bool FaultInjector::EndsGame() {
    bool ends = _framesToEnd > 0 && _random.Range(0, _framesToEnd) == 0;
    _hasStruck |= ends;
    return ends;
}

bool FaultInjector::FillsDisk() {
    bool fills = Happens(_fullDisks);
    _hasStruck |= fills;
    return fills;
}

int64_t FaultInjector::SetClock() {
    static const std::vector jumps = {Millis::Hour,      -Millis::Hour,     40 * Millis::Day,
                                      -40 * Millis::Day, 400 * Millis::Day, -400 * Millis::Day};
    if (!Happens(_wrongClocks))
        return 0;
    _hasStruck = true;
    return _random.Pick(jumps);
}
