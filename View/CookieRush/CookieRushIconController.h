#pragma once

#include "View/Competitions/MatchedCompetitionIcon.h"

// The icon of the Cookie Rush on the home screen: an oven that opens now and then.
class CookieRushIconController : public MatchedCompetitionIcon {
public:
    Ref<AtlasImage> imgOvenClosed;  // despite its name, shows the open oven

    static Routine OpenOvenRepeatedly(Ref<AtlasImage> oven);

private:
    void OnStarted() override;
    MatchedCompetition& Event() const override;
    void OpenLeaderboard() override;
    void OpenInvitation() override;
    Ref<Popup> OpenSearch() override;
    void ShowGift() override;
    Routine ShowPoints(LevelOutcome outcome) override;
};
