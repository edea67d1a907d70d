#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Images/RawImage.h"
#include "Records/User/User.h"

// A player's picture with frame and patch, wherever somebody is shown.
class UserProfileComponent : public Component {
public:
    Ref<AtlasImage> imgProfile, imgFrame, imgBadge;
    Ref<RawImage> fbImage;  // a photo, in place of the picture

    void SetUser(const User& user);
    void SetProfile(bool isMe, int64_t imageId);
    void SetFrame(int32_t frameId);
    void SetBadge(int32_t badgeId);

private:
    void ShowSprite(int64_t number);
    Routine ShowPhoto(int64_t imageId);

    User _user;
    RunningRoutine _photo;
};
