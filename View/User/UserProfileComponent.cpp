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
    constexpr int64_t Chalk = -1, FirstPhoto = 10001;
    int64_t count = VisualSettings::Instance().totalProfilesCount;
    _photo.Stop();
    _missingPhoto = imageId >= FirstPhoto ? imageId : 0;
    if (_missingPhoto) {
        ShowSprite(Chalk);
        if (IsEnabled())
            _photo = StartRoutine(ShowPhoto());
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

// Loads the photo if it is still missing: while the object was inactive, loading couldn't start, or was interrupted.
void UserProfileComponent::OnEnabled() {
    if (_missingPhoto)
        _photo = StartRoutine(ShowPhoto());
}

Routine UserProfileComponent::ShowPhoto() {
    auto photo = co_await FacebookManagerWrapper::Instance().FetchPicture(_missingPhoto);
    _missingPhoto = 0;
    if (photo == TextureId::None)
        co_return;
    fbImage->texture = photo;
    fbImage->Object().SetActive(true);
    imgProfile->Object().SetActive(false);
}

void UserProfileComponent::SetFrame(int32_t frameId) {
    auto& frames = VisualSettings::Instance().frameIds;
    if (frameId == 0 && !frames.empty())
        frameId = frames.front();
    imgFrame->SetSprite(Compose("user_frame_", frameId));
    vipShiny->SetEnabled(frameId == VisualSettings::VipFrameId);
}

void UserProfileComponent::SetBadge(int32_t badgeId) {
    auto sprite = Compose("user_badge_", badgeId);
    bool hasOne = SpriteAtlas::Find(sprite) != nullptr;
    imgBadge->Object().SetActive(hasOne);
    if (hasOne)
        imgBadge->SetSprite(sprite);
}
