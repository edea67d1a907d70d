#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Text/Label.h"

enum class VideoAdsPlacement : int32_t;

// Offers points for the event Favorite Color (CardsMastery) for watching a video: extra points after a level, or a part of the points that
// the player would lose by giving up.
class ExtraCoinVideoAdController : public Component {
public:
    Ref<Label> cardMasteryExtra;
    Ref<AtlasImage> cardMasteryImage;
    bool showMultiplierValue = true;  // shows "x2"; if false, the points
    int32_t CardMasteryPoints = 0;    // points that the video brings

    // Hides this object if there are no points to offer, and while a bonus multiplies the points anyway.
    void Initialize(double multiplier, int32_t points, VideoAdsPlacement placement);
    static bool CanShow(double multiplier, int32_t points);
    void AddMasteryPoints() const;  // call it after the video
};
