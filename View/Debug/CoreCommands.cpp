// Commands of the developers' menu that change the player, the language or the speed of time. Features define their own commands.

#include "Model/Progression/ProgressionModel.h"
#include "Model/User/RegistrationSettings.h"
#include "Model/User/UserIdManager.h"
#include "Model/User/UserInfo.h"
#include "Model/User/UserModel.h"
#include "Model/UserStateModel.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Rewards/RewardSource.h"
#include "Settings/Economy/PowerUpSettings.h"
#include "Settings/Economy/UserJourneySettings.h"
#include "Utility/Files/Preferences.h"
#include "Utility/Words.h"
#include "View/Account/AppPopups.h"
#include "View/Debug/DebugPopup.h"

#include <charconv>

static WalletModel& Wallet() { return WalletModel::Instance(); }

// ---- Wallet

DEBUG_COMMAND("Add Stars", [] { Wallet().AddStars(50); })
DEBUG_COMMAND("Add 1h Power Ups", [] {
    for (auto& powerUp : PowerUpSettings::Instance().PowerUps)
        Wallet().AddPowerUpDurable(powerUp.RewardType, 60);
})
DEBUG_COMMAND("Show Ram", [] { Wallet().AddUnlimitedLives(30); })
DEBUG_COMMAND("Make me Rich", [] {
    Wallet().AddWildCard(50);
    Wallet().AddExtraMoves(50);
    Wallet().AddCoins(10'000'000, RewardSource::Debug, true);
})
DEBUG_COMMAND("Remove Stars", [] { Wallet().AddStars(-50); })

// ---- Progress

// Lets the player continue at the level that the developer has typed. Ignores everything that isn't the number of another level.
static void ChangeUserLevel(const std::string& text) {
    int level = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), level);
    bool isNumber = error == std::errc() && end == text.data() + text.size();
    int lastLevel = static_cast<int>(UserJourneySettings::Instance().levelJourneySettingsList.size());
    bool isValid = isNumber && level >= 1 && level <= lastLevel + 1;  // after the last level comes the end of the game
    if (!isValid || level == ProgressionModel::Instance().CurrentUserJourneyLevel())
        return;

    DebugPopup::SetUserJourneyLevel(level);
    DebugPopup::Relogin();
}
DEBUG_COMMAND("Change User Level", [] { DebugInputPopup::Show("Enter New Level", {PopupManager::Instance(), ChangeUserLevel}); })
DEBUG_COMMAND("Reset User Journey", [] {
    DebugPopup::SetUserJourneyLevel(1);
    DebugPopup::Relogin();
})

// Resets the player's game to the first day. The name and the account stay.
static void FullReset() {
    auto& user = UserModel::Instance();
    auto data = RegistrationSettings::GenerateRegistrationData();
    data->Get<UserInfo>().Username = user.Me.username;

    user.UpdateUserProfile(/*imageId=*/0, /*frameId=*/1, /*badgeId=*/0);  // no picture, the first frame, no badge
    Preferences::DeleteAll(/*except=*/{UserIdManager::Key});
    UserStateModel::Instance().OverrideData(std::move(data));
    DebugPopup::Relogin();
}
DEBUG_COMMAND("Full Reset", FullReset)

// Begins a new game as a new player. The old game stays on the server.
static void TotalReset() {
    bool isNewPlayer = UserModel::BeginAnew();
    if (isNewPlayer)
        DebugPopup::Relogin();
}
DEBUG_COMMAND("Total Reset", TotalReset)

// ---- Screens, time and language

DEBUG_COMMAND("Rate this app", [] { RateMyGamePopup::Show(); })
DEBUG_COMMAND("Change Time Scale", [] {
    if (auto menu = PopupManager::Instance().GetPopup<DebugPopup>())
        menu->Close();
    TimeDebugPopup::Show();
})

DEBUG_COMMAND("Spanish", [] { Words::SetLanguage("es"); })
DEBUG_COMMAND("English", [] { Words::SetLanguage("en"); })
DEBUG_COMMAND("PT Brazil", [] { Words::SetLanguage("pt-BR"); })
DEBUG_COMMAND("German", [] { Words::SetLanguage("de"); })
DEBUG_COMMAND("French", [] { Words::SetLanguage("fr"); })
DEBUG_COMMAND("Italian", [] { Words::SetLanguage("it"); })
DEBUG_COMMAND("Japanese", [] { Words::SetLanguage("ja"); })
