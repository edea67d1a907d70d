#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"

enum class VideoAdsPlacement : int32_t;

// Offers points for Favorite Color in return for a video: additional ones after a level, or some of those that
// the player would lose by giving up.
class ExtraCoinVideoAdController : public Component {
public:
    Ref<Label> cardMasteryExtra;
    Ref<AtlasImage> cardMasteryImage;
    bool showMultiplierValue = true;  // "x2"; otherwise the points
    int32_t CardMasteryPoints = 0;    // for the video

    // Hides the object if there is nothing to offer. That is also so while a bonus multiplies the points, which is worth as much.
    void Initialize(double multiplier, int32_t points, VideoAdsPlacement placement);
    static bool CanShow(double multiplier, int32_t points);
    void GivePoints() const;  // call it after the video
};
