/*
 * Fills three lists with made-up players and teams and pretends that one of these players is the
 * user. OnCreated() works in a fixed order: teams first, because players copy them, then players,
 * then the replaced User::Own, and at last the lists, whose items point into the finished vectors.
 * OnDestroyed() puts the previous user back.
 */
#include "View/Leaderboards/LeaderboardShow.h"

#include "Engine/Templates/ComponentTable.h"
#include "Settings/VisualSettings.h"
#include "Utility/Time/GameTime.h"
#include "View/Leaderboards/LeaderboardEntryRenderer.h"

#include <utility>

COMPONENT(LeaderboardShow, Component, players, fame, teams, pinned)

// Creates players and teams that are hard to draw, for example with long names, foreign letters or pictures that are missing.
void LeaderboardShow::OnCreated() {
    constexpr int32_t Pass = VisualSettings::VipFrameId;
    constexpr int64_t NoPicture = 0, Photo = 1234567, Unknown = 77;
    struct Sample {
        const char* name;
        int64_t picture;
        int32_t frame, patch;
        bool hasPass;
        int team;
    };
    // The last number is an index into `_teams`, and -1 means no team.
    static constexpr Sample samples[] = {
        {"Maximiliane-Fred", 1, Pass, 1, true, 0},
        {"WWWWWWWWWWWWWWWW", 2, 2, 2, true, 1},
        {"たんぽぽ", 3, 3, 3, false, 2},
        {"<b>Otto</b> 77", 4, 4, 4, false, 3},
        {"Σοφία", 5, 5, 0, false, -1},
        {"Екатерина Вторая", 6, 6, 5, false, 4},
        {"Tilda", 7, Pass, 8, true, 1},
        {"Bo", NoPicture, 0, 0, false, 5},
        {"Ms Unknown", Unknown, 99, 99, false, 6},
        {"Photo that fails", Photo, 7, 6, false, -1},
        {"Pass ran out", 9, Pass, 7, false, 7},
    };
    const char* teams[] = {
        "Die Nachteulen vom Hafen", "Night Owls", "毛糸の会", "<i>Tea</i> at Five", "Les Pelotes", "Сонные совы", "Snail Mail", "Ω"};

    for (int i = 0; i < 8; ++i)
        _teams.push_back({.id = i + 1,
                          .name = teams[i],
                          .logo = "emblem_" + std::to_string(i + 1),
                          .trophies = 912480 / (i * i + 1),
                          .capacity = 50 - i,
                          .maxCapacity = 50});

    // Goes through the 11 samples three times, so the same look appears with different ids and
    // points.
    for (int i = 0; i < 33; ++i) {
        auto& sample = samples[i % std::size(samples)];
        auto& player = _players.emplace_back();
        player.userMsg = {.id = i + 1, .username = sample.name, .imgId = sample.picture, .frameId = sample.frame, .badgeId = sample.patch};
        player.userMsg.battlePassEndTimestamp = sample.hasPass ? GameTime::UtcNowTimestamp() + 100'000'000 : 0;
        if (sample.team >= 0)
            player.userMsg.myGuild = std::make_shared<GuildInfo>(_teams[sample.team]);
        player.points = 128412 / (i + 1);
        // Every third player, beginning with the first, has 0 points, which hides the league
        // holder in the row.
        player.solitaireLeaguePoints = i % 3 ? 12350 / (i + 1) : 0;

        HallOfFameLeaderboardUser& famousPlayer = _fame.emplace_back();
        static_cast<LeaderboardUser&>(famousPlayer) = player;  // copies the members that both classes have
    }

    // Index 17 uses sample 17 % 11 = 6, Tilda, who stands in the 18th row.
    _me = _players[17].userMsg;
    _originalUser = User::Own;
    User::Own = &_me;
    players->SetItems(ItemsOf<LeaderboardUser>(_players));
    pinned->PinMe();

    fame->SetItems(ItemsOf<LeaderboardUser>(_fame));
    this->teams->SetItems(ItemsOf<GuildInfo>(_teams));
}

// `_me` dies with this component, so User::Own must not keep pointing to it.
void LeaderboardShow::OnDestroyed() { User::Own = _originalUser; }
