#pragma once

#include "Engine/Layout/RadialLayout.h"
#include "View/Competitions/CompetitionEntryRenderer.h"
#include "View/Competitions/CompetitionLeaderboard.h"
#include "View/Competitions/MatchedInvitation.h"
#include "View/Competitions/MatchmakingPopup.h"

class JoinCookieRushEventPopup : public MatchedInvitation {
public:
    static Ref<JoinCookieRushEventPopup> Show(From from);

private:
    void OnStart() override;
    void OpenLeaderboard() override;
};

// The search for opponents: cookies gather in a ring, which turns until opponents are found.
class CookieRushMatchmakingPopup : public MatchmakingPopup {
public:
    Ref<RadialLayout> cookiesLayout;

    static Ref<CookieRushMatchmakingPopup> Show();

private:
    void OnStart() override;
    MatchedCompetition& Event() const override;
    Routine ShowSearch() override;
};

class CookieRushLeaderboardPopup : public CompetitionLeaderboard {
public:
    Ref<SceneObject> emptyReward;  // shown if the player's place has no prize

    static Ref<CookieRushLeaderboardPopup> Show();

private:
    void UpdateHeader() override;
    void ShowExplanation() override { JoinCookieRushEventPopup::Show(CompetitionInvitation::From::Leaderboard); }
};

// Only the first place has a badge of its own.
class CookieRushLeaderboardUserRenderer : public CompetitionEntryRenderer {
private:
    void UpdatePositionImage(AtlasImage& image, int position) override { ShowPositionImage(image, position == 1 ? 1 : 0); }
};
