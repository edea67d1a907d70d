#pragma once

#include "Engine/Tweens/Ease.h"

// A small animation that somebody drew: key frames for objects below the one that plays it. A file under
// assets/Resources/Clips, the clip's name its last part.
//
//     {"duration": 1.2, "tracks": [{"target": "Ear", "rotation": [[0, 0], [0.1, 14], [0.3, 0]]}]}

// In data a list: [time, x, y, z]. Rotation and alpha have one number.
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
    std::string target;  // the nearest object of that name below; empty: the player's own
    Ease ease = Ease::InOutSine;  // from key to key
    std::vector<ClipKey> position;  // from where the object lies without the clip
    std::vector<ClipKey> rotation, scale, alpha;
    std::vector<ClipSprite> sprite;
    RECORD(ClipTrack, target, ease, position, rotation, scale, alpha, sprite)
};

struct Clip {
    float duration = 1;
    bool loops = false;
    std::vector<ClipTrack> tracks;
    RECORD(Clip, duration, loops, tracks)

    static const Clip& Load(const std::string& path);  // read once; throws when there is none
};
