#include "View/SolitaireCup/SolitaireCupPopups.h"

#include "Engine/Templates/ComponentTable.h"
#include "Features/SolitaireCup/SolitaireCupModel.h"
#include "View/SolitaireCup/ScoreMultiplierComponent.h"

COMPONENT(PlaySolitaireCupEventPopup, CompetitionInvitation)
COMPONENT(SolitaireCupLeaderboardPopup, CompetitionLeaderboard)
COMPONENT(StreakCupLeaderboardPopup, SolitaireCupLeaderboardPopup, scoreMultiplierComponent)

Ref<PlaySolitaireCupEventPopup> PlaySolitaireCupEventPopup::Show(From from) {
    return Open<PlaySolitaireCupEventPopup>("UI/Popup/HomeScreen/PlaySolitaireCupEventPopup", SolitaireCupModel::Instance(), from);
}

Ref<PlaySolitaireCupEventPopup> PlaySolitaireCupEventPopup::ShowStreakPlayPopup() {
    return Open<PlaySolitaireCupEventPopup>("UI/Popup/HomeScreen/PlayStreakCupEventPopup", SolitaireCupModel::Instance(), From::Home);
}

void PlaySolitaireCupEventPopup::OpenLeaderboard() { SolitaireCupLeaderboardPopup::Show(); }

Ref<SolitaireCupLeaderboardPopup> SolitaireCupLeaderboardPopup::Show() {
    return Open<SolitaireCupLeaderboardPopup>("UI/Popup/HomeScreen/SolitaireCupLeaderboardPopup", SolitaireCupModel::Instance());
}

Ref<StreakCupLeaderboardPopup> StreakCupLeaderboardPopup::Show() {
    return Open<StreakCupLeaderboardPopup>("UI/Popup/HomeScreen/StreakCup/StreakCupLeaderboardPopup", SolitaireCupModel::Instance());
}

void StreakCupLeaderboardPopup::UpdateHeader() {
    SolitaireCupLeaderboardPopup::UpdateHeader();
    auto& cup = SolitaireCupModel::Instance();
    if (cup.IsScoreMultiplierCup())
        scoreMultiplierComponent->SetData(cup.ScoreMultipliers(), cup.CurrentScoreMultiplier);
}
