/*
 * Declares two popups of a team event: an invitation to play, and a leaderboard that also shows
 * the team's progress and chests. Asking the leaderboard for an explanation opens the invitation,
 * which is told that it was opened from there. The invitation has its own override for opening a
 * leaderboard.
 */
#pragma once

#include "Engine/Lists/Slider.h"
#include "View/Competitions/CompetitionLeaderboard.h"
#include "View/Competitions/TeamInvitation.h"
#include "View/KittyEvent/KittyEventTeamRewardRenderer.h"

class PlayKittyEventPopup : public TeamInvitation {
public:
    static Ref<PlayKittyEventPopup> Show(From from);

private:
    void OpenLeaderboard() override;
};

// Shows the points of the team, the chests that they open, and the members who have helped.
class KittyEventLeaderboardPopup : public CompetitionLeaderboard {
public:
    Ref<AtlasImage> guildLogo;
    Ref<Label> guildName, progressLabel;
    Ref<Slider> progressSlider;
    std::vector<Ref<KittyEventTeamRewardRenderer>> teamRewardRenderers;

    static Ref<KittyEventLeaderboardPopup> Show();

private:
    void OnStart() override;
    void UpdateHeader() override;
    std::vector<std::any> Rows() const override;
    void ShowExplanation() override { PlayKittyEventPopup::Show(CompetitionInvitation::From::Leaderboard); }
    void ShowPoints(int32_t points);
    Routine AnimatePoints();

    int32_t _shownPoints = 0;
    RunningRoutine _animation;
};
