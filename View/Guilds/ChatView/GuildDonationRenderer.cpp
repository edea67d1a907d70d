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

void GuildDonationRenderer::OnDataChanged() {
    auto& message = *Message();
    Tween::KillAll(Object());
    Object().SetLocalScale(1);
    if (!Donation())
        return;
    bool isNews = std::exchange(_shownId, message.id) == message.id;
    userProfile->SetUser(message.userMsg);
    usernameViewController->SetUser(message.userMsg.GetProperUserInfo());
    ShowProgress(*Donation(), isNews);
    if (btnHelp) {
        btnHelp->interactable = true;
        btnHelImg->SetSprite(GuildsModel::Instance().CanHelp(message) ? "btn_default_normal" : "btn_default_disabled");
    }
    if (std::exchange(message.isNew, false)) {
        Object().SetLocalScale(0);
        Tween::Scale(Object(), 1, 0.4f);
    }
}

void GuildDonationRenderer::ShowProgress(const DonationMessage& donation, bool isNews) {
    auto count = static_cast<int32_t>(donation.donators.size());
    progressLabel->SetText(Compose(count, '/', donation.maxDonations));
    float part = std::min(1.0f, static_cast<float>(count) / static_cast<float>(std::max(1, donation.maxDonations)));
    Tween::KillAll(*progressBar);
    if (isNews)
        TweenExtensions::DoSlide(progressBar, part, 0.25f);
    else
        progressBar->SetValue(part);
}

void GuildDonationRenderer::OnHelpClicked() {
    if (!Donation())
        return;
    if (Donation()->HasDonated(UserModel::Instance().UserId()))
        return Toast::ShowTerm("Guilds/guilds_toast_already_helped");
    auto& model = GuildsModel::Instance();
    isCollection ? model.DonateShard(Message()) : model.DonateLife(Message());
    OnDataChanged();
    btnHelp->interactable = false;
    Tween::KillAll(*imgHeart);
    imgHeart->SetLocalScale(1);
    Tween::Scale(imgHeart, Vector3{1.1f, 0.9f, 1}, 0.14f).Ease(Ease::Linear).Loop(2, LoopKind::Yoyo);
}
