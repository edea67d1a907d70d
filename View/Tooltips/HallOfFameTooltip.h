#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Engine/Layout/CustomGridLayoutGroup.h"
#include "Engine/Text/Label.h"
#include "View/Tooltips/TooltipPopup.h"

struct HallOfFameLeaderboardUser;

// How often somebody came first in one of the competitions.
class HallOfFameTooltipCompetitionContainer : public Component {
public:
    Ref<Label> pointsLabel;

    void Show(int32_t wins);  // only there with at least one
};

// What a player of the hall of fame has won.
class HallOfFameTooltip : public TooltipPopup {
public:
    Ref<AtlasImage> background;
    Ref<CustomGridLayoutGroup> gridLayout;
    Ref<HallOfFameTooltipCompetitionContainer> cupContainer, perfumeContainer, luckyGuessContainer, cookieRushContainer,
        gardenLeagueContainer, carRaceContainer, blackJackContainer, walkingPathContainer;

    // Empty for somebody who has won nothing.
    static Ref<HallOfFameTooltip> Show(const HallOfFameLeaderboardUser& user, const SceneObject& target, TooltipPosition position);

private:
    void Fit(int shown);
};
