#pragma once

#include "Features/SuperCopter/SuperCopterState.h"
#include "Model/BaseModel.h"
#include "Records/Bonus/SuperCopterSettings.h"

// The Golden Zeppelin. After a number of won levels, it helps the player in each level, until the player loses a level.
class SuperCopterModel : public BaseModel<SuperCopterModel> {
public:
    bool IsEnabled() const { return _settings && _settings->enabled && State(); }
    bool IsUnlocked() const;
    bool IsActivated() const { return IsEnabled() && CurrentWins() >= WinsNeeded(); }
    bool ShowPreview() const;
    int CurrentWins() const { return State() ? State()->Wins : 0; }
    int UnlockLevel() const { return _settings ? _settings->unlockLevel : 0; }
    int WinsNeeded() const { return _settings ? _settings->winsNeeded : 0; }

    void Toggle();  // for the developers' menu

    void OnForcedQuit() override;
    void PrepareLevel(LevelConfig& config) override;
    void Initialize(const LoginResponse& loginResponse, UserData& data) override;
    void OnLevelFinished(const LevelFinishedArgs& args) override;

private:
    static std::optional<SuperCopterState>& State() { return Data<std::optional<SuperCopterState>>(); }

    std::optional<SuperCopterSettings> _settings;
};
