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
class Reader : public RestlessHomePlayer {
public:
    explicit Reader(const std::optional<LeaderboardData>& lists) {
        UserModel::Instance().Me.id = Me;
        Keep(lists);
        ComeHome({});
        Main().navigationBar->Select(4);
        Wait(1);
    }
    ~Reader() { Keep({}); }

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

TEST(Ranks, KeepTheOwnRowInSight) {
    auto world = Rows(100), country = Rows(40);
    country[30] = Row(Me);
    Reader reader(
        LeaderboardData{.globalLeaderboards = world, .countryLeaderboards = country, .globalPosition = 1234, .localPosition = 31});
    auto& page = reader.Page();
    EXPECT_EQ(reader.Count(), 101u);
    EXPECT_EQ(reader.Pinned(), "below 1234");
    reader.ScrollTo(100);
    EXPECT_EQ(reader.Pinned(), "");

    reader.Choose(page.countryLeaderboardTab);
    EXPECT_EQ(reader.Count(), 40u);
    EXPECT_EQ(page.usersList->Offset(), 0);
    EXPECT_EQ(reader.Pinned(), "below 31");
    reader.ScrollTo(28);
    EXPECT_EQ(reader.Pinned(), "");
    reader.ScrollTo(31);
    EXPECT_EQ(reader.Pinned(), "above 31");

    reader.Choose(page.teamsTab);
    EXPECT_EQ(reader.Pinned(), "");
    EXPECT_FALSE(page.hallOfFameTab->Object().IsActive());
    reader.Choose(page.usersTab);
    EXPECT_EQ(reader.Pinned(), "below 31");
}

TEST(Ranks, AreEmptyUntilTheServerHasSentSome) {
    Reader reader({});
    auto& page = reader.Page();
    for (auto& tab : {page.hallOfFameTab, page.countryLeaderboardTab, page.teamsTab, page.globalLeaderboardTab, page.usersTab}) {
        EXPECT_EQ(reader.Count(), 0u);
        EXPECT_EQ(reader.Pinned(), "");
        reader.Choose(tab);
    }
    LeaderboardsModel::Instance().OnLeaderboardsFetched.Raise();
    EXPECT_EQ(reader.Count(), 0u);
    EXPECT_EQ(errors, "");
}
