#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"

enum class VideoAdsPlacement : int32_t;

// Offers points of the Favorite Color for a video: more of them after a level, or some of those that giving up would cost.
class ExtraCoinVideoAdController : public Component {
public:
    Ref<Label> cardMasteryExtra;
    Ref<AtlasImage> cardMasteryImage;
    bool showMultiplierValue = true;  // "x2"; otherwise the points
    int32_t CardMasteryPoints = 0;    // for the video

    // Hides itself when there is nothing to offer, also while a multiplier runs: that is worth as much.
    void Initialize(double multiplier, int32_t points, VideoAdsPlacement placement);
    static bool CanShow(double multiplier, int32_t points);
    void GivePoints() const;  // once the video was watched
};
