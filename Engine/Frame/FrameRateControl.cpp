#include "Engine/Frame/FrameRateControl.h"

#include "Engine/Frame/Device.h"

#include <cmath>

namespace {
constexpr float UntilCalm = 4, UntilStill = 0.5f;  // seconds
constexpr float Fast = 240;                        // units a second
constexpr float LongestSway = 0.15f;               // seconds; a swaying object may move fast, too, but turns back sooner
constexpr int CalmRate = 30;
}  // namespace

// Returns whether any piece of the DrawList has moved fast. Rotation alone doesn't count, because the corners' movements cancel out.
bool FrameRateControl::HasMoved(const DrawList& drawn, float seconds) const {
    auto &pieces = drawn.Pieces(), &before = _last.Pieces();
    for (size_t i = 0; i < pieces.size(); ++i) {
        uint32_t count = pieces[i].vertexCount;
        if (count != before[i].vertexCount)
            continue;  // clipped differently, so its corners can't be compared
        auto *now = &drawn.Vertices()[pieces[i].firstVertex], *then = &_last.Vertices()[before[i].firstVertex];
        Vector2 way;
        for (uint32_t v = 0; v < count; ++v)
            way += now[v].position - then[v].position;
        if (std::abs(way.x) + std::abs(way.y) > Fast * seconds * static_cast<float>(count))
            return true;
    }
    return false;
}

int FrameRateControl::FramesToStay(const DrawList& drawn, bool isNew, bool isTouched, float seconds) {
    _sinceTouch = isTouched ? 0 : _sinceTouch + seconds;
    _sinceNew = isNew || isTouched ? 0 : _sinceNew + seconds;
    _sinceMove += seconds;
    if (!isNew)
        return _sinceNew > UntilStill ? 3 : 1;
    if (_sinceTouch < UntilCalm)
        return 1;
    // Pieces can't be compared if their number has changed. This happens in most frames while coins fly, but also now and then when
    // only a few sparks appear. So count such a frame as half a movement.
    if (drawn.Pieces().size() != _last.Pieces().size())
        _moving += seconds / 2;
    else
        _moving = HasMoved(drawn, seconds) ? _moving + seconds : 0;
    if (_moving > LongestSway)
        _sinceMove = 0;
    _last = drawn;
    return _sinceMove < 1 || Device::FrameRate() <= CalmRate ? 1 : 2;
}
