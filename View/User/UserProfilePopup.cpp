#include "View/User/UserProfilePopup.h"

#include "Communication/RestService.h"
#include "Engine/Templates/ComponentTable.h"
#include "Model/User/UserModel.h"
#include "Settings/VisualSettings.h"
#include "Utility/Text/StringExtensions.h"
#include "Utility/Time/TimeUtil.h"
#include "View/Common/ShopUtil.h"
#include "View/Common/Toast.h"
#include "View/Guilds/GuildInfoPopup.h"
#include "View/Tooltips/TooltipMessagePopup.h"
#include "View/User/EditProfilePopup.h"

COMPONENT(UserProfilePopup, Popup, spinnerHolder, mainContent, userProfileComponent, btnUserProfile, usernameViewController, btnEdit,
          btnEditEquipPos, guildHolder, imgGuild, lblGuild, lblLevel, currentGardenLeagueHolder, lblCurrentGardenLeaguePoints,
          registrationTarget, lblRegistrationDate, lblWins, lblFirstWins, lblStreak, lblSavedCards, lblHelpsMade, lblHelpsReceived,
          lblAlbumsCompleted, lblSetsCompleted, lblTokensDonated, gardenLeagueHolder, lblTotalFlowers, lblHighestFlowers,
          lblGardenLeagueWon, OnEditProfileClicked, OnGuildClicked)

Ref<UserProfilePopup> UserProfilePopup::Show(int64_t userId) {
    for (auto& openPopup : PopupManager::Instance().Object().FindAllInSubtree<UserProfilePopup>())
        if (openPopup->_userId == userId)
            openPopup->Close();

    auto popup = FromTemplate<UserProfilePopup>("UI/UserProfile/UserProfilePopup");
    popup->_userId = userId;
    return popup;
}

void UserProfilePopup::OnStart() {
    _startBtnEditPos = btnEdit->LocalPosition();
    UserModel::Instance().ProfileUpdatedEvent.Subscribe(*this, &UserProfilePopup::UpdateButtonEditPosition);
    StartRoutine(RequestProfile());
}

// Asks the server for the profile and shows it. Closes the popup again if there is no answer, or if the answer is about another player,
// which a sound server never sends.
Routine UserProfilePopup::RequestProfile() {
    mainContent->SetActive(false);
    spinnerHolder->SetActive(true);

    auto profile = co_await UserModel::Instance().GetFullProfile(_userId);
    if (!profile)
        Toast::ShowNoAnswer();
    if (!profile || profile->user.id != _userId) {
        Close();
        co_return;
    }

    _profile = std::move(*profile);
    mainContent->SetActive(true);
    spinnerHolder->SetActive(false);
    Initialize();
}

// Shows the profile. If it is the player's own one, adds a button to edit it.
void UserProfilePopup::Initialize() {
    auto& user = _profile.user.GetProperUserInfo();  // the player's own data may be newer than the server's answer
    userProfileComponent->SetUser(user);
    usernameViewController->SetUser(user);

    btnUserProfile->interactable = user.IsMe();
    btnEdit->SetActive(user.IsMe());
    UpdateButtonEditPosition();

    UpdateGuild(user.GetProperGuild());
    UpdateLevel();
    UpdateRegistration();
    UpdateStats();
}

void UserProfilePopup::UpdateGuild(const GuildInfo* guild) {
    guildHolder->SetActive(guild != nullptr);
    if (!guild)
        return;
    imgGuild->SetSprite(VisualSettings::Instance().GetGuildEmblem(guild->logo));
    lblGuild->SetText(guild->name);
}

void UserProfilePopup::UpdateLevel() {
    lblLevel->SetText(ShopUtil::GetCoinAmountLabel(_profile.userJourneyLevel));

    auto& league = _profile.gardenLeagueUser;
    currentGardenLeagueHolder->SetActive(league.has_value());
    if (league)
        lblCurrentGardenLeaguePoints->SetText(ShopUtil::GetCoinAmountLabel(league->solitaireLeaguePoints));
}

// Shows the month in which the player began to play, for example 03/2026. A tap on it opens a tooltip that contains the month, too.
void UserProfilePopup::UpdateRegistration() {
    registrationTarget->Object().SetActive(_profile.registrationTimestamp > 0);

    auto date = TimeUtil::UnixTimeStampToDateTime(_profile.registrationTimestamp);
    auto month = std::to_string(date.Month());
    if (month.size() == 1)
        month = "0" + month;
    auto text = StringExtensions::SwapPlaceholders(Words::Translate("UserProfile/month_of_year"), {month, std::to_string(date.Year())});
    lblRegistrationDate->SetText(text);
    registrationTarget->LocPlaceholders = {text};  // for the tooltip
}

void UserProfilePopup::UpdateStats() {
    auto& stats = _profile.stats;
    int32_t currentLeaguePoints = _profile.gardenLeagueUser ? _profile.gardenLeagueUser->solitaireLeaguePoints : 0;
    // The current league may already be the player's best one.
    int32_t highestLeaguePoints = std::max(stats.maxGardenLeaguePoints, currentLeaguePoints);

    for (auto& [label, count] : {std::pair{lblWins, stats.wins},
                                 {lblFirstWins, stats.firstWins},
                                 {lblStreak, stats.longestStreak},
                                 {lblSavedCards, stats.savedCards},
                                 {lblHelpsMade, stats.helpsMade},
                                 {lblHelpsReceived, stats.helpsReceived},
                                 {lblAlbumsCompleted, stats.albumsCompleted},
                                 {lblSetsCompleted, stats.setsCompleted},
                                 {lblTokensDonated, stats.tokensDonated},
                                 {lblTotalFlowers, stats.totalGardenLeaguePoints},
                                 {lblHighestFlowers, highestLeaguePoints},
                                 {lblGardenLeagueWon, stats.gardenLeagueWon}})
        label->SetText(ShopUtil::GetCoinAmountLabel(count));
    gardenLeagueHolder->SetActive(stats.HasGardenLeagueStats());
}

// The edit button makes room for the player's badge.
void UserProfilePopup::UpdateButtonEditPosition() {
    bool hasBadge = UserModel::Instance().Me.badgeId > 0;
    btnEdit->SetLocalPosition(hasBadge ? btnEditEquipPos->LocalPosition() : _startBtnEditPos);
}

void UserProfilePopup::OnEditProfileClicked() { EditProfilePopup::Show(); }

void UserProfilePopup::OnGuildClicked() {
    if (auto* guild = _profile.user.GetProperGuild())
        GuildInfoPopup::Show(std::make_shared<GuildInfo>(*guild));
}
