#pragma once

#include "Engine/Text/Label.h"
#include "Records/User/UserMessages.h"
#include "View/Common/ButtonAl.h"
#include "View/Popup/Popup.h"
#include "View/User/UserProfileComponent.h"
#include "View/User/UsernameViewController.h"

class TooltipTarget;

// The profile of a player: team, level, date of registration and statistics. The player's own profile leads to EditProfilePopup.
class UserProfilePopup : public Popup {
public:
    Ref<SceneObject> spinnerHolder, mainContent;
    Ref<UserProfileComponent> userProfileComponent;
    Ref<ButtonAl> btnUserProfile;
    Ref<UsernameViewController> usernameViewController;
    Ref<SceneObject> btnEdit;
    Ref<SceneObject> btnEditEquipPos;  // place of the edit button while the player wears a badge

    Ref<SceneObject> guildHolder;
    Ref<AtlasImage> imgGuild;
    Ref<Label> lblGuild;
    Ref<Label> lblLevel;
    Ref<SceneObject> currentGardenLeagueHolder;
    Ref<Label> lblCurrentGardenLeaguePoints;
    Ref<TooltipTarget> registrationTarget;
    Ref<Label> lblRegistrationDate;

    Ref<Label> lblWins, lblFirstWins, lblStreak, lblSavedCards, lblHelpsMade, lblHelpsReceived;
    Ref<Label> lblAlbumsCompleted, lblSetsCompleted, lblTokensDonated;
    Ref<SceneObject> gardenLeagueHolder;
    Ref<Label> lblTotalFlowers, lblHighestFlowers, lblGardenLeagueWon;

    static Ref<UserProfilePopup> Show(int64_t userId);  // replaces an open popup of the same player
    int64_t UserId() const { return _userId; }

private:
    void OnStart() override;
    Routine RequestProfile();
    void Initialize();
    void UpdateGuild(const GuildInfo* guild);
    void UpdateLevel();
    void UpdateRegistration();
    void UpdateStats();
    void UpdateButtonEditPosition();
    void OnEditProfileClicked();
    void OnGuildClicked();

    int64_t _userId = 0;
    GetFullProfileResponse _profile;
    Vector3 _startBtnEditPos;
};
