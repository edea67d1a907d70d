#include "Model/User/RegistrationSettings.h"

#include "Model/Tutorial/TutorialDefinition.h"
#include "Model/UserData.h"
#include "Model/Wallet/WalletData.h"

// Creates the document of a new player, who still has to see all tutorials. The login adds the first coins and lives to it.
std::unique_ptr<UserData> RegistrationSettings::GenerateRegistrationData() {
    auto data = std::make_unique<UserData>();
    for (auto& step : GetEnumNames(TutorialStep{}))
        data->Get<TutorialDefinition>().UncompletedTutorials.push_back(static_cast<TutorialStep>(step.value));
    data->Get<WalletData>().registrationState = WalletData::RegistrationStateInvalid;  // the player hasn't got the first items yet
    return data;
}
