#pragma once

#include "Model/BaseModel.h"
#include "Records/Login/DynamicSettings.h"
#include "Model/Progression/ProgressionData.h"

enum class LevelDifficulty : int32_t;

// Makes levels easier for a while after a purchase, a return after several days, or the first login of a day. Makes them a little
// harder during a long winning streak.
class DynamicDifficultyModel : public BaseModel<DynamicDifficultyModel> {
public:
    bool Enabled = true;
    ::DynamicDifficultySettings DifficultySettings;

    int ExtraCards() const;
    int GetForceMatchLastCards() const;
    int GetWinningPenalty() const;
    bool OverrideMomsGiftControl(int userLevel, LevelDifficulty difficulty, int currentWinningStreak) const;

    void OnPaymentSuccess(double baseValueInDollars, bool isFirstPurchase);  // the value is 0 if the price is unknown
    void OnWelcomeBack();
    void OnFirstLogin();

    void Initialize(const LoginResponse& loginResponse, UserData& data) override;
    void OnLevelFinished(const LevelFinishedArgs& args) override;

private:
    static DDaInfo& Info() { return Data<ProgressionData>().ddaInfo; }
    static int LevelsUntilEasyPhase() { return Data<ProgressionData>().currentLoseStreak > 0 ? 1 : 0; }
    int GetWinningDelay(double baseValueInDollars) const;
};
