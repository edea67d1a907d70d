#include "LevelPlayer.h"
#include "Model/Tutorial/TutorialDefinition.h"
#include "Model/Tutorial/TutorialModel.h"
#include "Model/User/UserModel.h"
#include "Records/Guilds/GuildInfo.h"
#include "Settings/VisualSettings.h"
#include "Utility/Time/GameTime.h"
#include "View/Leaderboards/LeaderboardEntryRenderer.h"
#include "View/Leaderboards/LeaderboardShow.h"
#include "View/Leaderboards/PinnedRow.h"

TEST(PinnedRow, AppearsAtEdgeBehindWhichOwnRowIsHidden) {
    LevelPlayer player(1);
    auto show = SceneObject::FromTemplate("UI/LeaderboardShow", player.world.SceneRoot())->Get<LeaderboardShow>();
    auto& list = *show->players;
    auto& pinned = *show->pinned;
    auto seen = [&] {
        player.Step();
        return std::string(pinned.top->Object().IsActive() ? "top" : "") + (pinned.bottom->Object().IsActive() ? "bottom" : "");
    };
    constexpr int Own = 17;
    auto end = static_cast<int>(list.Items().size()) - 1;
    struct Case {
        int row;
        float alignment, offset;
        const char* edge;
    };
    const Case cases[] = {{0, 0, 0, "bottom"}, {Own, 1, -5, "bottom"}, {Own, 1, 0, ""},   {Own, 0.5f, 0, ""},
                          {Own, 0, 0, ""},     {Own, 0, 5, "top"},     {end, 1, 0, "top"}};
    for (auto [row, alignment, offset, edge] : cases) {
        list.ShowItem(row, alignment, offset);
        EXPECT_EQ(seen(), edge) << row << " " << alignment << " " << offset;
    }
    EXPECT_EQ(pinned.top->Object().FindDescendant("PlaceNumber")->Get<Label>()->text, "18");

    pinned.Pin(-1);
    EXPECT_EQ(seen(), "");
    auto others = list.Items();
    others.erase(others.begin() + Own);
    list.SetItems(others);
    pinned.PinMe();
    EXPECT_EQ(seen(), "");
}

TEST(LeaderboardRow, ShowsNothingOfPreviousPlayerWhenReused) {
    LevelPlayer player(1);
    auto row = SceneObject::FromTemplate("UI/HomeScreen/LeaderboardPlayerRow", player.world.SceneRoot())->Get<LeaderboardEntryRenderer>();
    auto show = [&](const LeaderboardUser& user, int index) {
        row->Index = index;
        row->SetData(&user);
        player.Step();
    };
    auto& name = *row->usernameViewController;
    auto& me = UserModel::Instance().Me;
    me.username = "Tilda";
    me.myGuild = std::make_shared<GuildInfo>(GuildInfo{.id = 5, .name = "Owls", .logo = "emblem_4"});

    LeaderboardUser plain{.userMsg = {.id = me.id + 1, .username = "<b>Bo"}, .points = 1200}, winner = plain, own;
    winner.userMsg.battlePassEndTimestamp = GameTime::UtcNowTimestamp() + 100'000;
    winner.userMsg.frameId = VisualSettings::VipFrameId;
    winner.solitaireLeaguePoints = 7;
    own.userMsg.id = me.id;
    own.userMsg.username = "Tilda's old name";

    auto& data = *UserStateModel::Instance().Data;
    data.Get<TutorialDefinition>().UncompletedTutorials = {TutorialStep::EditNameTutorial};
    TutorialModel::Instance().Initialize({}, data);
    show(own, 9);
    EXPECT_EQ(name.usernameLabel->ShownText(), "You");  // for a player who hasn't chosen a name yet
    TutorialModel::Instance().FinishTutorial(TutorialStep::EditNameTutorial, false);

    show(plain, 3);
    auto plainColour = name.usernameLabel->colour;
    for (int round = 0; round < 2; ++round) {
        show(winner, 0);
        EXPECT_EQ(row->positionImage->spriteName, "place_1_badge");
        EXPECT_TRUE(row->positionImage->Object().IsActive() && row->solitaireLeagueHolder->IsActive());
        EXPECT_EQ(name.usernameLabel->colour, VisualSettings::Instance().battlePassUsernameColor);
        EXPECT_TRUE(name.usernameShiny->IsEnabled() && row->userProfileComponent->vipShiny->IsEnabled());

        show(own, 9);
        EXPECT_EQ(name.usernameLabel->ShownText() + row->guildName->text + row->guildLogo->spriteName, "TildaOwlsemblem_4");
        EXPECT_TRUE(row->currentUserSprite->IsActive());

        show(plain, 3);
        EXPECT_EQ(name.usernameLabel->ShownText() + row->positionLabel->text + row->scoreLabel->text, "<b>Bo41 200");
        EXPECT_EQ(name.usernameLabel->colour, plainColour);
        EXPECT_EQ(row->guildLogo->spriteName, "emblem_empty");
        for (auto* gone :
             {&row->positionImage->Object(), &*row->solitaireLeagueHolder, &row->guildName->Object(), &*row->currentUserSprite})
            EXPECT_FALSE(gone->IsActive()) << gone->Name();
        EXPECT_FALSE(name.usernameShiny->IsEnabled() || name.usernameOutline->IsEnabled() ||
                     row->userProfileComponent->vipShiny->IsEnabled());
    }
}
