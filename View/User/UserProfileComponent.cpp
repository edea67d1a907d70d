#include "View/User/UserProfileComponent.h"

#include "Engine/Graphics/SpriteAtlas.h"
#include "Engine/Templates/ComponentTable.h"
#include "Model/User/UserModel.h"
#include "Services/Social/FacebookManagerWrapper.h"
#include "Settings/VisualSettings.h"
#include "Utility/Log.h"
#include "View/User/UserProfilePopup.h"

COMPONENT(UserProfileComponent, Component, imgProfile, imgFrame, imgBadge, fbImage, vipShiny, EnabledClicks, OnClick)

void UserProfileComponent::OnCreated() {
    UserModel::Instance().ProfileUpdatedEvent.Subscribe(*this, [this] {
        if (IsMe())
            SetUser(UserModel::Instance().Me);
    });
}

void UserProfileComponent::OnClick() {
    if (EnabledClicks && _user.id > 0)
        UserProfilePopup::Show(_user.id);
}

void UserProfileComponent::SetUser(const User& user) {
    _user = user;
    SetProfile(user.IsMe(), user.imgId);
    SetFrame(user.IsFrameLocked(user.frameId) ? VisualSettings::DefaultFrameId : user.frameId);
    SetBadge(user.badgeId);
}

// A player who hasn't chosen a picture sees a chalk drawing in its place. All other players see one of the game's pictures there.
void UserProfileComponent::SetProfile(bool isMe, int64_t imageId) {
    constexpr int64_t ChalkDrawing = -1;
    constexpr int64_t FirstPhotoId = 10001;
    int64_t pictureCount = VisualSettings::Instance().totalProfilesCount;

    _loadingPhoto.Stop();
    _missingPhoto = imageId >= FirstPhotoId ? imageId : 0;
    if (_missingPhoto) {
        ShowSprite(ChalkDrawing);
        if (IsEnabled())
            _loadingPhoto = StartRoutine(ShowPhoto());
        return;
    }

    bool isPicture = imageId >= 1 && imageId <= pictureCount;
    if (isPicture)
        ShowSprite(imageId);
    else if (imageId == 0 && isMe)
        ShowSprite(ChalkDrawing);
    else
        ShowSprite(_user.id % pictureCount + 1);
}

void UserProfileComponent::ShowSprite(int64_t number) {
    imgProfile->SetSprite(Compose("profile_", number));
    imgProfile->Object().SetActive(true);
    fbImage->Object().SetActive(false);
}

// Loads the photo if it is still missing: while the object was inactive, loading couldn't start, or was interrupted.
void UserProfileComponent::OnEnabled() {
    if (_missingPhoto)
        _loadingPhoto = StartRoutine(ShowPhoto());
}

// Shows the player's photo instead of the picture as soon as it is loaded.
Routine UserProfileComponent::ShowPhoto() {
    auto photo = co_await FacebookManagerWrapper::Instance().FetchPicture(_missingPhoto);
    _missingPhoto = 0;  // don't load it again, even if there is none
    if (photo == TextureId::None)
        co_return;

    fbImage->texture = photo;
    fbImage->Object().SetActive(true);
    imgProfile->Object().SetActive(false);
}

// Players who have never chosen a frame have the first one.
void UserProfileComponent::SetFrame(int32_t frameId) {
    auto& frames = VisualSettings::Instance().frameIds;
    if (frameId == 0 && !frames.empty())
        frameId = frames.front();
    imgFrame->SetSprite(Compose("user_frame_", frameId));
    vipShiny->SetEnabled(frameId == VisualSettings::VipFrameId);
}

// Shows no badge if the id is 0, or if only a newer version of the game has the badge.
void UserProfileComponent::SetBadge(int32_t badgeId) {
    auto spriteName = Compose("user_badge_", badgeId);
    bool hasSprite = SpriteAtlas::Find(spriteName) != nullptr;
    imgBadge->Object().SetActive(hasSprite);
    if (hasSprite)
        imgBadge->SetSprite(spriteName);
}
