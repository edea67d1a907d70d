#pragma once

#include "Engine/Tweens/Ease.h"

// A keyframe animation for the objects below a ClipPlayer. Each clip is a JSON file in a folder below assets/Resources/Clips:
//
//     {"duration": 1.2, "tracks": [{"target": "Ear", "rotation": [[0, 0], [0.1, 14], [0.3, 0]]}]}

// A keyframe, written in JSON as [time, x, y, z]. The time is in seconds. Rotation and alpha only use x.
struct ClipKey {
    float time = 0, x = 0, y = 0, z = 0;
    RECORD(ClipKey, time, x, y, z)
};

struct ClipSprite {
    float time = 0;
    std::string sprite;
    RECORD(ClipSprite, time, sprite)
};

struct ClipTrack {
    std::string target;  // the nearest object with this name below the ClipPlayer; empty: the ClipPlayer's own object
    Ease ease = Ease::InOutSine;  // the easing between two keys
    std::vector<ClipKey> position;  // relative to the object's position before the clip
    std::vector<ClipKey> rotation, scale, alpha;
    std::vector<ClipSprite> sprite;
    RECORD(ClipTrack, target, ease, position, rotation, scale, alpha, sprite)
};

struct Clip {
    float duration = 1;
    bool loops = false;
    std::vector<ClipTrack> tracks;
    RECORD(Clip, duration, loops, tracks)

    static const Clip& Load(const std::string& path);  // reads each file once; throws if it is missing or invalid
};
