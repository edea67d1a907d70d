#include "View/Guilds/GuildsDonationFlyout.h"

#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Features/Guilds/GuildsModel.h"
#include "Model/Rewards/AlbumGifts.h"
#include "Services/Audio/AudioManager.h"
#include "Settings/GuildSettings.h"
#include "View/Guilds/ChatView/BattlePassMessageRenderer.h"
#include "View/Guilds/ChatView/GuildDonationRenderer.h"
#include "View/Guilds/ChatView/GuildsList.h"
#include "View/Rewards/CoinsAmountFlyoutComponent.h"

COMPONENT(GuildsDonationFlyout, Component, viewHolder, flyoutHolder, coinsAmountFlyoutComponent, header, headerHolder, screenName,
          fadeOutDuration, coinFlyInDuration)

void GuildsDonationFlyout::OnCreated() {
    GuildsModel::Instance().OnSuccessDonation.Subscribe(*this, &GuildsDonationFlyout::OnSuccessDonation);
    GuildsModel::Instance().OnSuccessClaimBattleGift.Subscribe(*this, &GuildsDonationFlyout::OnSuccessClaimBattlePassGift);
}

// The player has helped another member of the team, who asked for lives or for shards (album scraps), and gets coins for it.
void GuildsDonationFlyout::OnSuccessDonation(const std::shared_ptr<GuildMessage>& message) {
    AudioManager::Instance().PlaySfx("header_pop");

    bool isShard = message->collectionDonationMessage.has_value();
    int32_t coins = isShard ? AlbumGifts::Now().coinsPerShardDonation : GuildSettings::Instance().coinsPerDonation;
    StartRoutine(StartFlyingFlow(FindStartPosition(*message), coins));
}

void GuildsDonationFlyout::OnSuccessClaimBattlePassGift(const std::shared_ptr<GuildMessage>& message) {
    StartRoutine(StartFlyingFlow(FindStartPosition(*message), GuildSettings::Instance().battlePassGiftCoins));
}

// Returns a place above the tapped button, or the middle of the page if the row has been scrolled out of view.
Vector3 GuildsDonationFlyout::FindStartPosition(const GuildMessage& message) const {
    constexpr Vector3 Above{0, 120, 0};
    for (auto& chat : viewHolder->FindAllInSubtree<GuildsList>()) {
        auto* row = chat->GetGuildVisibleItem(message).Find();  // null if the row isn't visible
        if (auto* request = dynamic_cast<GuildDonationRenderer*>(row))
            return request->btnHelp->Object().Position() + Above;
        if (auto* gift = dynamic_cast<BattlePassMessageRenderer*>(row))
            return gift->claimButton->Object().Position() + Above;
    }
    return Object().Position();
}

// Lets coins fly to the counter in the header, with a label that shows their number. The player already has them. The header disappears
// after the last flight.
Routine GuildsDonationFlyout::StartFlyingFlow(Vector3 from, int32_t amount) {
    ++_runningFlights;
    Finally fadeOut([this] {
        --_runningFlights;
        if (_runningFlights == 0 && !Object().IsBeingDestroyed())
            FadeOut();
    });

    ShowHeader();
    auto counter = _header->coinEffectController->itemDisplayer;
    _header->coinEffectController->CollectItemAtPosition(counter->HoldBack(amount), from);

    auto label = SceneObject::FromTemplate(coinsAmountFlyoutComponent, flyoutHolder);
    label->SetPosition(from);
    label->Get<CoinsAmountFlyoutComponent>()->SetAmount(amount);

    co_await Seconds(coinFlyInDuration);
    while (counter->HeldBack() > 0)  // some coins are still flying
        co_await NextFrame();
}

// While coins fly, a header with the counter of coins replaces the name of the page.
void GuildsDonationFlyout::ShowHeader() {
    if (!_header)
        _header = SceneObject::FromTemplate(header, headerHolder)->Get<ApplicationHeader>();

    auto group = _header->Object().GetOrAdd<CanvasGroup>();
    Tween::KillAll(*group);
    Tween::KillAll(*screenName);
    group->alpha = 1;
    screenName->SetAlpha(0);
}

void GuildsDonationFlyout::FadeOut() {
    TweenExtensions::DOSafeFade(screenName, 1, fadeOutDuration);
    auto group = _header->Object().Get<CanvasGroup>();
    auto destroyHeader = [this] { _header->Object().Destroy(); };
    TweenExtensions::DoGroupFade(group, 0, fadeOutDuration).OnComplete({*this, destroyHeader});
}
