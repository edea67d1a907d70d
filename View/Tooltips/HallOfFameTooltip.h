#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Layout/CustomGridLayoutGroup.h"
#include "Engine/Text/Label.h"
#include "View/Tooltips/TooltipPopup.h"

struct HallOfFameLeaderboardUser;

// How often a player has won one of the competitions.
class HallOfFameTooltipCompetitionContainer : public Component {
public:
    Ref<Label> pointsLabel;

    void Show(int32_t wins);  // hidden if 0
};

// Shows which competitions a player in the hall of fame has won, and how often.
class HallOfFameTooltip : public TooltipPopup {
public:
    Ref<AtlasImage> background;
    Ref<CustomGridLayoutGroup> gridLayout;
    Ref<HallOfFameTooltipCompetitionContainer> cupContainer, perfumeContainer, luckyGuessContainer, cookieRushContainer,
        gardenLeagueContainer, carRaceContainer, blackJackContainer, walkingPathContainer;

    // Returns an empty Ref if the player has won nothing.
    static Ref<HallOfFameTooltip> Show(const HallOfFameLeaderboardUser& user, const SceneObject& target, TooltipPosition position);

private:
    void Fit(int wonCompetitions);
};
