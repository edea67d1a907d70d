#include "View/Competitions/CompetitionIcon.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Services/Audio/AudioManager.h"
#include "Utility/Text/StringExtensions.h"
#include "View/Account/ChangeUsernamePopup.h"
#include "View/Home/HomeScreenController.h"
#include "View/LiveEvents/EventTime.h"
#include "View/Rewards/CoinsAmountFlyoutComponent.h"

COMPONENT(CompetitionIcon, TimedOfferButton, plate, icon, chalk, positionHolder, positionLabel, trophyHolder, trophyFlying, OnClick)

void CompetitionIcon::OnCreated() {
    TimedOfferButton::OnCreated();
    Event().LeaderboardUpdated.Subscribe(*this, &CompetitionIcon::Refresh);
    Event().EventFinished.Subscribe(*this, &CompetitionIcon::Refresh);
}

void CompetitionIcon::Initialize() {
    Object().SetActive(true);
    Refresh();
}

void CompetitionIcon::Refresh() {
    TimedOfferButton::Refresh();
    bool isAnnounced = Event().ShowPreview();
    plate->SetSprite(isAnnounced ? "event_plate_chalk" : "event_plate");
    icon->SetActive(!isAnnounced);
    chalk->SetActive(isAnnounced);
    positionHolder->SetActive(Event().Position() >= 0);
    positionLabel->SetText(std::to_string(Event().Position() + 1));
}

std::optional<std::string> CompetitionIcon::FindTimeLabel() const {
    auto& event = Event();
    if (!IsItsTurn() || event.Stage() == CompetitionStage::None)
        return std::nullopt;
    if (event.ShowPreview())
        return StringExtensions::SwapPlaceholders(Words::Translate("live_event_preview"), {std::to_string(event.UnlockLevel())});
    return GetEventTimeLabel(event.EndTimestamp());
}

void CompetitionIcon::OnClick() { Event().IsJoined() ? OpenLeaderboard() : OpenInvitation(); }

Routine CompetitionIcon::HomeScreenFlow(Ref<HomeScreenController> home, HomeNews news, Ref<CompetitionIcon> icon) {
    icon->Initialize();
    auto& event = icon->Event();
    if (!icon->IsItsTurn() || !event.ShowEvent())
        co_return;
    if (event.IsFinished()) {
        icon->OpenLeaderboard();
        co_await home->EnableEventsAndWaitForNoPopups();
    } else if (news.IsWon() && event.IsJoined()) {
        event.SetShownFirstTime(true);
        co_await icon->ShowPoints(news);
    } else {
        if (!event.ShownFirstTime())
            co_await icon->Invite();
        co_await home->EnableEventsAndWaitForNoPopups();
        if (ChangeUsernamePopup::TriggerForceEditNameTutorialIfNeeded())
            co_await home->EnableEventsAndWaitForNoPopups();
    }
}

Routine CompetitionIcon::Invite() {
    co_await TweenExtensions::DOFullScale(Object(), Vector3::All(1.25f), 0.2f, 0.1f);
    co_await Seconds(0.1);
    Event().SetShownFirstTime(true);
    OpenInvitation();
}

void CompetitionIcon::FlyPoints(int count, std::string_view words) {
    if (!Object().IsActive())
        return;
    AudioManager::Instance().PlaySfx("cup_point_start");
    for (int i = 0; i < count; ++i)
        StartRoutine(FlyPoint(i));
    if (words.empty())
        return;
    auto flyout = SceneObject::FromTemplate("UI/Reward/BonusRewardFlyout", trophyHolder)->Get<CoinsAmountFlyoutComponent>();
    flyout->SetAmount(words);
    flyout->Object().SetLocalPosition({Object().Size().x + 20 * static_cast<float>(count) + 70, 0, 0});
}

// Each has a flight of its own, and fades at its end.
Routine CompetitionIcon::FlyPoint(int index) {
    auto point = SceneObject::FromTemplate("UI/Reward/FlyingPoint", trophyHolder);
    Finally gone([point] {
        if (point)
            point->Destroy();
    });
    auto image = point->Get<AtlasImage>();
    image->SetSprite(trophyFlying);
    point->SetLocalPosition({Object().Size().x + 20 * static_cast<float>(index - 1), 0, 0});
    point->SetLocalScale(0);
    co_await Seconds(0.1 * index);
    co_await TweenExtensions::DOFullScale(point, Vector3::All(1.25f), 0.25f, 0.1f);
    co_await Seconds(0.2);
    TweenExtensions::DOSafeFade(image, 0, 0.1f).Delay(0.3f);
    co_await Tween::LocalJump(point, {}, 60, 1, 0.4f).Ease(Ease::Linear);
    AudioManager::Instance().PlaySfx("cup_point_end");
    if (index == 0)
        TweenExtensions::DOFullScale(Object(), Vector3::All(1.05f), 0.2f, 0.1f);
}
