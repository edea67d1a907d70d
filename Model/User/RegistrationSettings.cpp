#include "Model/User/RegistrationSettings.h"

#include "Model/Tutorial/TutorialDefinition.h"
#include "Model/UserData.h"
#include "Model/Wallet/WalletData.h"

std::unique_ptr<UserData> RegistrationSettings::GenerateRegistrationData() {
    auto data = std::make_unique<UserData>();
    auto* steps = GetEnumNames(TutorialStep{});
    for (size_t i = 0; i < steps->count; ++i)
        data->Get<TutorialDefinition>().UncompletedTutorials.push_back(static_cast<TutorialStep>(steps->values[i]));
    data->Get<WalletData>().registrationState = WalletData::RegistrationStateInvalid;
    return data;
}
