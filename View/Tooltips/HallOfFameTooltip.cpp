#include "View/Tooltips/HallOfFameTooltip.h"

#include "Engine/Templates/ComponentTable.h"
#include "Records/Leaderboards/LeaderboardMessages.h"
#include "Utility/Log.h"

COMPONENT(HallOfFameTooltipCompetitionContainer, Component, pointsLabel)
COMPONENT(HallOfFameTooltip, TooltipPopup, background, gridLayout, cupContainer, perfumeContainer, luckyGuessContainer, cookieRushContainer,
          gardenLeagueContainer, carRaceContainer, blackJackContainer, walkingPathContainer)

// Shows how often a player has won each competition. Returns an empty Ref if the player has never won one.
Ref<HallOfFameTooltip> HallOfFameTooltip::Show(const HallOfFameLeaderboardUser& user, const SceneObject& target, TooltipPosition position) {
    auto tooltip = TooltipOverlay::Instance().Show("UI/Popup/HallOfFameTooltip")->Object().Get<HallOfFameTooltip>();

    int wonCompetitions = 0;
    for (auto [container, wins] : {std::pair{tooltip->cupContainer, user.cupWon},
                                   {tooltip->perfumeContainer, user.perfumeWon},
                                   {tooltip->luckyGuessContainer, user.luckyGuessWon},
                                   {tooltip->cookieRushContainer, user.cookieRushWon},
                                   {tooltip->gardenLeagueContainer, user.gardenLeagueWon},
                                   {tooltip->carRaceContainer, user.carRaceWon},
                                   {tooltip->blackJackContainer, user.blackJackWon},
                                   {tooltip->walkingPathContainer, user.walkingPathWon}}) {
        container->Show(wins);
        if (wins > 0)
            ++wonCompetitions;
    }
    if (wonCompetitions == 0) {
        tooltip->Close();
        return {};
    }

    tooltip->Fit(wonCompetitions);
    tooltip->ShowInternal(target, position);
    return tooltip;
}

// Arranges the competitions in one row, or in two if there are more than four.
void HallOfFameTooltip::Fit(int wonCompetitions) {
    constexpr int MaxInRow = 4;
    bool hasTwoRows = wonCompetitions > MaxInRow;
    background->SetSprite(hasTwoRows ? "tooltip_rewards" : "tooltip_message_wide");
    background->SetNativeSize();
    gridLayout->constraintCount = hasTwoRows ? (wonCompetitions + 1) / 2 : wonCompetitions;
}

void HallOfFameTooltipCompetitionContainer::Show(int32_t wins) {
    Object().SetActive(wins > 0);
    pointsLabel->SetText(Compose("x", wins));
}
