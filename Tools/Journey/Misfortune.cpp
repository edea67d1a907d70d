#include "Misfortune.h"

void Misfortune::BeginDay() {
    constexpr int SomeDays = 30, BadDays = 6;
    int day = _random.Range(0, 100);
    _requestsInTrouble = day < BadDays ? 70 : day < SomeDays ? 8 : 0;
    _framesToEnd = day < SomeDays ? 1500 : 0;
    _hasStruck = false;
}

Misfortune::Fate Misfortune::OfRequest() {
    Fate fate;
    if (!Happens(_requestsInTrouble))
        return fate;
    _hasStruck = true;
    Trouble trouble;
    switch (_random.Range(0, 8)) {
    case 0: fate.secondsThere = _random.Range(1, 15); return fate;
    case 1: trouble.delay = _random.Range(1, 30); break;
    case 2: trouble.status = Happens(50) ? 503 : 500; break;
    case 3: trouble.isLost = true; break;
    case 4: trouble.isDropped = true; break;
    case 5: trouble.isCorrupt = true; break;
    case 6: trouble.body = Happens(50) ? "{}" : ""; break;
    default: trouble.spoilt = _random.Range(1, 4); break;
    }
    fate.trouble = std::move(trouble);
    return fate;
}

bool Misfortune::EndsGame() {
    bool ends = _framesToEnd > 0 && _random.Range(0, _framesToEnd) == 0;
    _hasStruck |= ends;
    return ends;
}
