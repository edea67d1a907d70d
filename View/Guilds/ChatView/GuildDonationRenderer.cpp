#include "View/Guilds/ChatView/GuildDonationRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/Guilds/GuildsModel.h"
#include "Model/User/UserModel.h"
#include "Utility/Log.h"
#include "View/Common/Toast.h"

#include <utility>

COMPONENT(GuildDonationRenderer, BaseGuildChatElementRenderer, usernameViewController, userProfile, progressBar, progressLabel, btnHelp,
          btnHelImg, imgHeart, isCollection, OnHelpClicked)

const std::optional<DonationMessage>& GuildDonationRenderer::Donation() const {
    return isCollection ? Message()->collectionDonationMessage : Message()->donationMessage;
}

// A member asks for lives or for shards (album scraps). Shows how many members have helped, and the button with which the player can help.
// The row may have shown another request before.
void GuildDonationRenderer::OnDataChanged() {
    auto& message = *Message();
    Tween::KillAll(Object());
    Object().SetLocalScale(1);
    if (!Donation())
        return;

    bool wasShown = _shownId == message.id;  // then the progress bar grows slowly
    _shownId = message.id;
    userProfile->SetUser(message.userMsg);
    usernameViewController->SetUser(message.userMsg.GetProperUserInfo());
    ShowProgress(*Donation(), /*animate=*/wasShown);
    if (btnHelp) {
        btnHelp->interactable = true;  // also if it looks disabled: a tap then says that the player has already helped
        btnHelImg->SetSprite(GuildsModel::Instance().CanHelp(message) ? "btn_default_normal" : "btn_default_disabled");
    }

    if (message.isNew) {
        message.isNew = false;
        Object().SetLocalScale(0);
        Tween::Scale(Object(), 1, 0.4f);
    }
}

// Shows how many members have helped, such as "2/5".
void GuildDonationRenderer::ShowProgress(const DonationMessage& donation, bool animate) {
    auto count = static_cast<int32_t>(donation.donators.size());
    progressLabel->SetText(Compose(count, '/', donation.maxDonations));

    float progress = std::min(1.0f, static_cast<float>(count) / static_cast<float>(std::max(1, donation.maxDonations)));
    Tween::KillAll(*progressBar);
    if (animate)
        TweenExtensions::DoSlide(progressBar, progress, 0.25f);
    else
        progressBar->SetValue(progress);
}

// Sends the member a life or a shard. A player can help only once with each request.
void GuildDonationRenderer::OnHelpClicked() {
    if (!Donation())
        return;
    if (Donation()->HasDonated(UserModel::Instance().UserId())) {
        Toast::ShowTerm("Guilds/guilds_toast_already_helped");
        return;
    }

    auto& model = GuildsModel::Instance();
    if (isCollection)
        model.DonateShard(Message());
    else
        model.DonateLife(Message());
    OnDataChanged();
    btnHelp->interactable = false;

    Tween::KillAll(*imgHeart);
    imgHeart->SetLocalScale(1);
    Tween::Scale(imgHeart, Vector3{1.1f, 0.9f, 1}, 0.14f).Ease(Ease::Linear).Loop(2, LoopKind::Yoyo);
}
