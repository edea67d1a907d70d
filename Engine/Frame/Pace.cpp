#include "Engine/Frame/Pace.h"

#include "Engine/Frame/Device.h"

#include <cmath>

namespace {
constexpr float UntilCalm = 4, UntilStill = 0.5f;  // seconds
constexpr float Fast = 240;                        // a second; what sways at home is slower
constexpr int CalmRate = 30;
}  // namespace

bool Pace::HasMoved(const DrawList& drawn, float seconds) const {
    auto &pieces = drawn.Pieces(), &before = _last.Pieces();
    if (pieces.size() != before.size())
        return true;
    for (size_t i = 0; i < pieces.size(); ++i) {
        if (pieces[i].vertexCount != before[i].vertexCount)
            continue;  // cut off elsewhere
        auto *now = &drawn.Vertices()[pieces[i].firstVertex], *then = &_last.Vertices()[before[i].firstVertex];
        for (uint32_t v = 0; v < pieces[i].vertexCount; ++v) {
            Vector2 way = now[v].position - then[v].position;
            if (std::abs(way.x) + std::abs(way.y) > Fast * seconds)
                return true;
        }
    }
    return false;
}

int Pace::FramesToStay(const DrawList& drawn, bool isNew, bool isTouched, float seconds) {
    _sinceTouch = isTouched ? 0 : _sinceTouch + seconds;
    _sinceNew = isNew || isTouched ? 0 : _sinceNew + seconds;
    _sinceMove += seconds;
    if (!isNew)
        return _sinceNew > UntilStill ? 3 : 1;
    if (_sinceTouch < UntilCalm)
        return 1;
    // A clock that shows another second changes once; whatever moves does so again in the next frame.
    bool isMoving = HasMoved(drawn, seconds);
    if (isMoving && _wasMoving)
        _sinceMove = 0;
    _wasMoving = isMoving;
    _last = drawn;
    return _sinceMove < 1 || Device::FrameRate() <= CalmRate ? 1 : 2;
}
