#include "View/User/UserProfileComponent.h"

#include "Engine/Graphics/SpriteAtlas.h"
#include "Engine/Templates/ComponentTable.h"
#include "Services/Social/FacebookManagerWrapper.h"
#include "Settings/VisualSettings.h"
#include "Utility/Log.h"

COMPONENT(UserProfileComponent, Component, imgProfile, imgFrame, imgBadge, fbImage)

void UserProfileComponent::SetUser(const User& user) {
    _user = user;
    SetProfile(user.IsMe(), user.imgId);
    SetFrame(user.IsFrameLocked(user.frameId) ? VisualSettings::DefaultFrameId : user.frameId);
    SetBadge(user.badgeId);
}

// Whoever hasn't chosen a picture has chalk at home, and one of ours for the others.
void UserProfileComponent::SetProfile(bool isMe, int64_t imageId) {
    constexpr int64_t Chalk = -1, FirstPhoto = 10001;
    int64_t count = VisualSettings::Instance().totalProfilesCount;
    _photo.Stop();
    if (imageId >= FirstPhoto) {
        ShowSprite(Chalk);
        _photo = StartRoutine(ShowPhoto(imageId));
    } else if (imageId >= 1 && imageId <= count) {
        ShowSprite(imageId);
    } else {
        ShowSprite(imageId == 0 && isMe ? Chalk : _user.id % count + 1);
    }
}

void UserProfileComponent::ShowSprite(int64_t number) {
    imgProfile->SetSprite(Compose("profile_", number));
    imgProfile->Object().SetActive(true);
    fbImage->Object().SetActive(false);
}

Routine UserProfileComponent::ShowPhoto(int64_t imageId) {
    auto photo = co_await FacebookManagerWrapper::Instance().FetchPicture(imageId);
    if (photo == TextureId::None)
        co_return;
    fbImage->texture = photo;
    fbImage->Object().SetActive(true);
    imgProfile->Object().SetActive(false);
}

void UserProfileComponent::SetFrame(int32_t frameId) {
    auto& frames = VisualSettings::Instance().frameIds;
    imgFrame->SetSprite(Compose("user_frame_", frameId == 0 && !frames.empty() ? frames.front() : frameId));
}

void UserProfileComponent::SetBadge(int32_t badgeId) {
    auto sprite = Compose("user_badge_", badgeId);
    bool hasOne = SpriteAtlas::Find(sprite) != nullptr;
    imgBadge->Object().SetActive(hasOne);
    if (hasOne)
        imgBadge->SetSprite(sprite);
}
