#pragma once

#include "Engine/Effects/ShineEffect.h"
#include "Engine/Images/AtlasImage.h"
#include "Engine/Images/RawImage.h"
#include "Records/User/User.h"

// A player's picture with frame and badge, used wherever the game shows a player. A tap opens the profile.
// Changes of the player's own profile appear at once.
class UserProfileComponent : public Component {
public:
    Ref<AtlasImage> imgProfile, imgFrame, imgBadge;
    Ref<RawImage> fbImage;  // a photo, in place of the picture
    Ref<ShineEffect> vipShiny;
    bool EnabledClicks = true;

    void SetUser(const User& user);
    void SetProfile(bool isMe, int64_t imageId);
    void SetFrame(int32_t frameId);
    void SetBadge(int32_t badgeId);
    bool IsMe() const { return _user.IsMe(); }

private:
    void OnCreated() override;
    void OnClick();
    void OnEnabled() override;
    void ShowSprite(int64_t number);
    Routine ShowPhoto();

    User _user;
    int64_t _missingPhoto = 0;  // id of a photo that isn't loaded yet; 0: none
    RunningRoutine _loadingPhoto;
};
