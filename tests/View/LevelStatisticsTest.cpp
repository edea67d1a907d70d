#include "View/LevelPlayer.h"

#include "Model/Level/LevelModel.h"
#include "Model/Login/DynamicSettingsModel.h"
#include "View/Common/Toast.h"

#include <set>

namespace {
// Records the analytics events, by name.
struct AnalyticsRecorder {
    struct Client : IAnalyticsClient {
        explicit Client(AnalyticsRecorder& analytics) : analytics(analytics) {}
        void SetUserId(const std::string&) override {}
        void SetUserProperty(std::string_view, const Json&, bool) override {}
        void LogEvent(std::string_view name, const AnalyticsParams& params) override {
            if (name == analytics.failing)
                throw std::runtime_error("no line to analytics");
            auto event = Json::Object();
            for (auto& [key, value] : params)
                event.Set(key, value);
            analytics.events.emplace_back(name, std::move(event));
        }
        AnalyticsRecorder& analytics;
    };
    AnalyticsRecorder() { AnalyticsTracker::SetClient(std::make_unique<Client>(*this)); }
    ~AnalyticsRecorder() { AnalyticsTracker::SetClient(nullptr); }

    std::vector<Json> All(std::string_view name) {
        std::vector<Json> found;
        for (auto& [event, params] : events)
            if (event == name)
                found.push_back(params);
        return found;
    }

    std::vector<std::pair<std::string, Json>> events;
    std::string failing;
};

const char* Level = R"({"Input": {"Board": {
    "allTableObjects": [{"ElementType": "Card", "Id": 1, "CardType": "DoubleJoker", "position": {"x": -200}},
                        {"ElementType": "Card", "Id": 2, "CardType": "DoubleJoker"},
                        {"ElementType": "Card", "Id": 3, "isRigged": true, "RiggedCard": {"Rank": 5, "Suit": 1}, "position": {"x": 200}}],
    "RiggedDeck": [{"isRigged": true, "RiggedCard": {"Rank": 9, "Suit": 1}}, {"isRigged": true, "RiggedCard": {"Rank": 9, "Suit": 2}},
                   {"isRigged": true, "RiggedCard": {"Rank": 9, "Suit": 3}}, {"isRigged": true, "RiggedCard": {"Rank": 9, "Suit": 4}}]},
    "Seeds": {"startDeckSize": 5}}})";
}  // namespace

TEST(LevelStatistics, ReportMovesAndResult) {
    Download downloaded(908, Level);
    AnalyticsRecorder analytics;
    LevelPlayer player(908, LevelDifficulty::Hard);
    player.Engine().LevelConfig().LevelAnalytics.TrackUserActions = true;
    auto then = [&](auto act) {
        act();
        player.WaitForAnimations();
    };
    then([&] { player.TapCard(3); });  // a five on a nine, which doesn't fit
    then([&] { player.Draw(); });
    then([&] { player.Draw(); });
    then([&] { player.Undo(); });
    then([&] { player.Tap(*player.world.SceneRoot().FindDescendant("Wildcard")); });
    player.world.onToBackground.Raise();
    player.world.onQuit.Raise();
    player.world.onFromBackground.Raise();
    for (int id : {3, 1, 2})
        then([&] { player.TapCard(id); });
    std::string moves;
    for (auto& move : analytics.All("LevelAction"))
        moves += Compose(move["actionName"].AsText(), ' ', move["cardId"].AsInteger() == -1389 ? "undo " : "");
    EXPECT_EQ(moves,
              "StockAction StockAction NextCardStreakUndoAction undo ReturnCardToStock undo BuyWildcardAction PlayRegularCardAction "
              "PlayRegularCardAction "
              "PlayRegularCardAction ");

    ASSERT_EQ(analytics.All("StartLevel").size(), 1);
    EXPECT_EQ(analytics.All("StartLevel")[0]["difficulty"].AsText(), "Hard");
    ASSERT_EQ(analytics.All("LevelWrongPlay").size(), 1);
    EXPECT_EQ(analytics.All("LevelWrongPlay")[0]["actionName"].AsText(), "PlayRegularCardAction");
    ASSERT_EQ(analytics.All("LevelSnapshot").size(), 1);
    EXPECT_EQ(analytics.All("LevelSnapshot")[0]["rageQuit"].AsText(), "false");
    EXPECT_EQ(analytics.All("MissedCardsInLevel").size(), 2) << "both draws missed the jokers, which always fit";
    ASSERT_EQ(analytics.All("LevelFinished").size(), 1);
    auto finished = analytics.All("LevelFinished")[0];
    for (auto [name, value] : {std::pair{"status", "Won"},
                               {"startDeckSize", "5"},
                               {"getNextCard", "2"},
                               {"maxStockStreak", "3"},
                               {"totalActions", "6"},
                               {"undoSpent", "1"},
                               {"wildcardsSpent", "1"},
                               {"RemainingCards", "0"}})
        EXPECT_EQ(finished[name].AsText(), value) << name;
    EXPECT_EQ(LevelModel::Instance().LevelFinishedArgs->LevelStats.WildcardSpent, 1);
    EXPECT_EQ(errors, "");
}

// Each kind of undo needs its own name in analytics.
TEST(LevelStatistics, NameUndosOfAutomaticMoves) {
    Download downloaded(908, R"({"Input": {"Board": {"allTableObjects": [
        {"ElementType": "Card", "Id": 1, "position": {"x": -100, "y": 200}}, {"ElementType": "Card", "Id": 2, "position": {"x": 100, "y": 200}},
        {"ElementType": "Card", "Id": 3, "position": {"y": -200}},
        {"ElementType": "Slider", "Id": 101, "position": {"y": 200}, "Size": {"x": 400, "y": 250},
         "LeftPosition": {"x": -100, "y": 200}, "RightPosition": {"x": 100, "y": 200}},
        {"ElementType": "LuggageTrack", "Id": 102, "position": {"y": -200}, "Size": {"x": 600, "y": 250},
         "RayCastSize": {"x": 1200, "y": 250}, "RayCastPosition": {"y": -200}}]}, "Seeds": {"startDeckSize": 5}}})");
    AnalyticsRecorder analytics;
    LevelPlayer player(908);
    player.Engine().LevelConfig().LevelAnalytics.TrackUserActions = true;
    player.Draw();
    player.WaitForAnimations();
    player.Undo();
    player.WaitForAnimations();
    std::set<std::string> undos;
    for (auto& move : analytics.All("LevelAction"))
        if (move["isUndo"].AsBool())
            undos.insert(move["actionName"].AsText());
    EXPECT_EQ(undos,
              (std::set<std::string>{"LuggageTrackUndoAction", "NextCardStreakUndoAction", "ReturnCardToStock", "SliderBoxUndoAction"}));
}

TEST(LevelStatistics, DoNotStopLevelWhenTheyFail) {
    Download downloaded(908, Level);
    AnalyticsRecorder analytics;
    LevelPlayer player(908);
    analytics.failing = "LevelFinished";
    auto owned = WalletModel::Instance().Coins();
    player.GiveUp();
    ASSERT_TRUE(LevelModel::Instance().LevelFinishedArgs);
    EXPECT_FALSE(LevelModel::Instance().LevelFinishedArgs->Won);
    EXPECT_EQ(WalletModel::Instance().Coins(), owned);
    EXPECT_NE(errors.find("no line to analytics"), std::string::npos);
}

TEST(LevelStatistics, ReportBadLevelsOnlyWhenEnabled) {
    Download downloaded(908, Level);
    AnalyticsRecorder analytics;
    LevelPlayer player(908);
    auto& goals = *player.world.SceneRoot().FindDescendant("Goals");
    player.Tap(goals);
    EXPECT_TRUE(analytics.All("BadLevelReport").empty());
    DynamicSettingsModel::Instance().DynamicSettings.enabledBadLevelReporting = true;
    player.Tap(goals);
    DynamicSettingsModel::Instance().DynamicSettings.enabledBadLevelReporting = false;
    ASSERT_EQ(analytics.All("BadLevelReport").size(), 1);
    EXPECT_EQ(analytics.All("BadLevelReport")[0]["lastModifiedDate"].AsText(), "1970-01-01T00:00:00");
    EXPECT_EQ(player.world.PersistentRoot().FindAllInSubtree<Toast>().at(0)->text->ShownText(), "Bad Level Reported!");
}
