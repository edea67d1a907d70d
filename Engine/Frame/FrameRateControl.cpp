#include "Engine/Frame/FrameRateControl.h"

#include "Engine/Frame/Device.h"

#include <cmath>

namespace {
constexpr float HalfRateDelay = 4, ThirdRateDelay = 0.5f;  // seconds
constexpr float FastSpeed = 240;  // units a second
// Things that swing to and fro, such as a lamp, may also move fast, but turn back before this time. They don't need the full frame rate.
constexpr float MaxSwaySeconds = 0.15f;
constexpr int LowFrameRate = 30;
}  // namespace

// Returns whether any piece of the DrawList has moved fast since the last frame, in which there must have been as many pieces. Rotation
// alone doesn't count, because the corners' movements cancel out.
bool FrameRateControl::HasMovedFast(const DrawList& drawn, float seconds) const {
    auto &pieces = drawn.Pieces(), &lastPieces = _lastDrawn.Pieces();
    for (size_t i = 0; i < pieces.size(); ++i) {
        uint32_t vertexCount = pieces[i].vertexCount;
        if (vertexCount != lastPieces[i].vertexCount)
            continue;  // clipped differently, so its corners can't be compared

        auto* vertices = &drawn.Vertices()[pieces[i].firstVertex];
        auto* lastVertices = &_lastDrawn.Vertices()[lastPieces[i].firstVertex];
        Vector2 totalMovement;
        for (uint32_t v = 0; v < vertexCount; ++v)
            totalMovement += vertices[v].position - lastVertices[v].position;

        float maxMovement = FastSpeed * seconds * static_cast<float>(vertexCount);
        if (std::abs(totalMovement.x) + std::abs(totalMovement.y) > maxMovement)
            return true;
    }
    return false;
}

// Returns 1 for the full frame rate, 2 for half of it, and 3 for a third. To save battery, the game only draws at the full rate for four
// seconds after a touch, and while things move fast. Half the rate is enough for slow movements, and a third while nothing changes.
int FrameRateControl::FramesUntilNextDraw(const DrawList& drawn, bool hasChanged, bool isTouched, float seconds) {
    _secondsSinceTouch = isTouched ? 0 : _secondsSinceTouch + seconds;
    _secondsSinceChange = hasChanged || isTouched ? 0 : _secondsSinceChange + seconds;
    _secondsSinceMove += seconds;
    if (!hasChanged)  // keep the full rate at first, because a movement may only pause
        return _secondsSinceChange > ThirdRateDelay ? 3 : 1;
    if (_secondsSinceTouch < HalfRateDelay)
        return 1;  // without updating _lastDrawn: the first comparison afterwards may be wrong, but one frame is too short to matter

    // Compare this frame with the last one, to find out for how long something has moved fast without a pause. Pieces can't be compared if
    // their number has changed. This happens in most frames while coins fly, but also now and then when only a few sparks appear. So count
    // half the time of such a frame.
    if (drawn.Pieces().size() != _lastDrawn.Pieces().size())
        _secondsMoving += seconds / 2;
    else
        _secondsMoving = HasMovedFast(drawn, seconds) ? _secondsMoving + seconds : 0;
    if (_secondsMoving > MaxSwaySeconds)  // otherwise it may only be something that sways, which doesn't need the full rate
        _secondsSinceMove = 0;
    _lastDrawn = drawn;

    bool needsFullRate = _secondsSinceMove < 1 || Device::FrameRate() <= LowFrameRate;  // also for a second after a fast movement
    return needsFullRate ? 1 : 2;
}
