#include "Features/Leaderboards/LeaderboardsModel.h"
#include "RestlessHomePlayer.h"
#include "View/Leaderboards/LeaderboardEntryRenderer.h"
#include "View/Leaderboards/LeaderboardsScreenController.h"

namespace {
constexpr int64_t Me = 7000;

LeaderboardUser Row(int64_t id) {
    return {.userMsg = {.id = id, .username = Compose("Player ", id)}, .points = static_cast<int32_t>(10'000 - id)};
}

std::vector<LeaderboardUser> Rows(int64_t count) {
    std::vector<LeaderboardUser> rows;
    for (int64_t id = 1; id <= count; ++id)
        rows.push_back(Row(id));
    return rows;
}

// A player who looks at the page of rankings, with these lists saved on the device.
class LeaderboardsPlayer : public RestlessHomePlayer {
public:
    explicit LeaderboardsPlayer(const std::optional<LeaderboardData>& lists) {
        UserModel::Instance().Me.id = Me;
        Keep(lists);
        ComeHome({});
        Main().navigationBar->Select(4);
        Wait(1);
    }
    ~LeaderboardsPlayer() { Keep({}); }

    static void Keep(const std::optional<LeaderboardData>& lists) {
        UserKeystore::AddString(LeaderboardsModel::LeaderboardFetchKey, lists ? ToJson(*lists) : "");
        LeaderboardsModel::Instance().Initialize({}, *UserStateModel::Instance().Data);
    }

    LeaderboardsScreenController& Page() { return *world.SceneRoot().FindAllInSubtree<LeaderboardsScreenController>().front(); }
    size_t Count() { return Page().usersList->Items().size(); }
    // Returns the place in the row that is pinned to an edge.
    std::string Pinned() {
        std::string places;
        for (auto& row : {Page().pinnedRow->top, Page().pinnedRow->bottom})
            if (row->Object().IsActive())
                places += Compose(row == Page().pinnedRow->top ? "above " : "below ",
                                  row->Object().Get<LeaderboardEntryRenderer>()->positionLabel->text);
        return places;
    }
    void Choose(const Ref<TabButton>& tab) {
        Tap(tab->Object());
        Wait(0.5);
    }
    void ScrollTo(int index) {
        Page().usersList->ShowItem(index);
        Wait(0.1f);
    }
};
}  // namespace

TEST(LeaderboardsPage, KeepsOwnRowVisible) {
    auto world = Rows(100), country = Rows(40);
    country[30] = Row(Me);
    LeaderboardsPlayer player(
        LeaderboardData{.globalLeaderboards = world, .countryLeaderboards = country, .globalPosition = 1234, .localPosition = 31});
    auto& page = player.Page();
    EXPECT_EQ(player.Count(), 101u);
    EXPECT_EQ(player.Pinned(), "below 1234");
    player.ScrollTo(100);
    EXPECT_EQ(player.Pinned(), "");

    player.Choose(page.countryLeaderboardTab);
    EXPECT_EQ(player.Count(), 40u);
    EXPECT_EQ(page.usersList->Offset(), 0);
    EXPECT_EQ(player.Pinned(), "below 31");
    player.ScrollTo(28);
    EXPECT_EQ(player.Pinned(), "");
    player.ScrollTo(31);
    EXPECT_EQ(player.Pinned(), "above 31");

    player.Choose(page.teamsTab);
    EXPECT_EQ(player.Pinned(), "");
    EXPECT_FALSE(page.hallOfFameTab->Object().IsActive());
    player.Choose(page.usersTab);
    EXPECT_EQ(player.Pinned(), "below 31");
}

TEST(LeaderboardsPage, IsEmptyUntilServerHasSentLists) {
    LeaderboardsPlayer player({});
    auto& page = player.Page();
    for (auto& tab : {page.hallOfFameTab, page.countryLeaderboardTab, page.teamsTab, page.globalLeaderboardTab, page.usersTab}) {
        EXPECT_EQ(player.Count(), 0u);
        EXPECT_EQ(player.Pinned(), "");
        player.Choose(tab);
    }
    LeaderboardsModel::Instance().OnLeaderboardsFetched.Raise();
    EXPECT_EQ(player.Count(), 0u);
    EXPECT_EQ(errors, "");
}
