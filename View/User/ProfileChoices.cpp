#include "View/User/ProfileChoices.h"

#include "Engine/Templates/ComponentTable.h"
#include "Model/User/UserModel.h"
#include "Settings/VisualSettings.h"
#include "Utility/Log.h"
#include "Utility/Text/StringExtensions.h"
#include "View/Account/FacebookSignIn.h"
#include "View/Tooltips/TooltipMessagePopup.h"
#include "View/User/EquipUserBadgePopup.h"

#include <charconv>

COMPONENT(ChoseProfileImageBaseRenderer, Component, imgSelected, OnClick)
COMPONENT(ChoseProfilePicRenderer, ChoseProfileImageBaseRenderer, imgProfile, imgOver)
COMPONENT(ChoseFacebookProfileRenderer, ChoseProfileImageBaseRenderer, signInHolder, photo)
COMPONENT(ChoseProfileFrameRenderer, ChoseProfileImageBaseRenderer, imgFrame, imgLock, vipShiny)
COMPONENT(ChoseProfileBadgeRenderer, ChoseProfileImageBaseRenderer, imgBadge, badgeEffect, imgLock, imgCheck)

void ChoseProfilePicRenderer::Set(int32_t imageId) {
    _id = imageId;
    imgProfile->SetSprite(Compose("profile_", imageId));
    imgOver->SetSprite(Compose("over_pr_", imageId));
}

// ---- The photo

// The id of a Facebook account is also the id of its photo. Without an account, shows a button that links one.
void ChoseFacebookProfileRenderer::ShowPhoto() {
    auto& facebookId = UserModel::Instance().Me.facebookId;
    _id = -1;
    std::from_chars(facebookId.data(), facebookId.data() + facebookId.size(), _id);  // doesn't change _id if there is no number

    bool hasPhoto = User::IsFacebookProfileImage(_id);
    signInHolder->SetActive(!hasPhoto);
    photo->Object().SetActive(hasPhoto);
    if (hasPhoto)
        photo->SetProfile(/*isMe=*/true, _id);
}

// Chooses the photo. If there is none yet, lets the player log in to Facebook first.
void ChoseFacebookProfileRenderer::OnClick() {
    bool hasPhoto = photo->Object().IsActiveSelf();
    if (hasPhoto) {
        ChoseProfileImageBaseRenderer::OnClick();
        return;
    }

    auto onSignedIn = [this](SignInStatus status) {
        if (status != SignInStatus::Linked)
            return;
        ShowPhoto();
        ChoseProfileImageBaseRenderer::OnClick();
    };
    FacebookSignIn::SignIn({*this, onSignedIn});
}

// ---- Frames and badges

void ChoseProfileFrameRenderer::Set(int32_t frameId) {
    _id = frameId;
    imgFrame->SetSprite(Compose("user_frame_", frameId));
    imgLock->SetActive(UserModel::Instance().Me.IsFrameLocked(frameId));
    vipShiny->SetEnabled(frameId == VisualSettings::VipFrameId);
}

// Chooses the frame. One frame is only for players with the Season Pass; for others, a tap on it says so.
void ChoseProfileFrameRenderer::OnClick() {
    bool isLocked = UserModel::Instance().Me.IsFrameLocked(static_cast<int32_t>(_id));
    if (!isLocked) {
        ChoseProfileImageBaseRenderer::OnClick();
        return;
    }

    auto passName = Compose("<color=#FF0000>", Words::Translate("BattlePass/battle_pass_title"), "</color>");
    auto text = StringExtensions::SwapPlaceholders(Words::Translate("UserProfile/vip_frame_tooltip"), {passName});
    TooltipMessagePopup::ShowMarkup(imgFrame->Object(), TooltipPosition::Bottom, text);
}

void ChoseProfileBadgeRenderer::Set(int32_t badgeId) {
    _id = badgeId;
    imgBadge->SetSprite(Compose("user_badge_", badgeId));
    bool isUnlocked = UserModel::Instance().IsBadgeUnlocked(badgeId);
    imgLock->SetActive(!isUnlocked);
    badgeEffect->mode = isUnlocked ? ColourMode::None : ColourMode::Grayscale;
}

void ChoseProfileBadgeRenderer::UpdateSelected(int64_t id) {
    ChoseProfileImageBaseRenderer::UpdateSelected(id);
    imgCheck->SetActive(_id == id);
}

void ChoseProfileBadgeRenderer::OnClick() { EquipUserBadgePopup::Show(static_cast<int32_t>(_id)); }
