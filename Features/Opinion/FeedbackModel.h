#pragma once

#include "Model/BaseModel.h"
#include "Records/Opinion/FeedbackSettingsMsg.h"
#include "Utility/Event.h"

// Asks the player to fill in a form on the web, once for each form. A new form has a higher id.
class FeedbackModel : public BaseModel<FeedbackModel> {
public:
    Event<> OnOpenEvent{"feedback opened"};

    bool IsActive() const;
    std::string Url() const;
    bool HasRewards() const { return _feedbackSettings && !_feedbackSettings->rewards.empty(); }
    std::vector<Reward> OnOpen();  // gives the rewards for opening the form, and returns them

    void Initialize(const LoginResponse& loginResponse, UserData&) override;

private:
    std::optional<FeedbackSettingsMsg> _feedbackSettings;
};
