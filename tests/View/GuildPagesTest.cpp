#include "Records/Rewards/RewardSource.h"
#include "TeamPagePlayer.h"
#include "Records/Guilds/GuildRequests.h"
#include "Server/Population.h"
#include "View/Account/ChangeUsernamePopup.h"
#include "View/Guilds/ChatView/GuildChatView.h"
#include "View/Guilds/ChooseEmblemPopup.h"
#include "View/Guilds/EditGuildPopup.h"
#include "View/Guilds/GuildMemberEntry.h"
#include "View/Guilds/GuildMemberInfoTooltip.h"
#include "View/Guilds/GuildPrepareView.h"
#include "View/Guilds/SearchGuildTabView.h"
#include "View/Guilds/UnlockTeamScreen.h"

TEST(GuildPages, UnlockAtRequiredLevel) {
    TeamPagePlayer early(17, false);
    EXPECT_FALSE(early.Find<UnlockTeamScreen>()->btnUnlockHolder->IsActive());
    EXPECT_NE(early.Find<UnlockTeamScreen>()->unlockParams->ShownText().find("19"), std::string::npos);
    ProgressionModel::Instance().ReachLevel(19);
    early.Return();
    auto page = early.Find<UnlockTeamScreen>();
    early.TapOn("Unlock");
    early.WaitFor<GuildPrepareView>();
    EXPECT_FALSE(page);
    EXPECT_EQ(errors, "");
}

TEST(GuildPages, CreateTeamOnlyWithValidNameAndEnoughCoins) {
    TeamPagePlayer founder;
    founder.TapOn("CreateTab");
    auto form = founder.Find<CreateGuildTabView>();
    struct Case {
        const char* name;
        int coins;
        const char* term;  // the text that a toast shows
        bool opensShop;
    };
    for (auto [name, coins, term, opensShop] : {Case{"", 0, "Guilds/create_tab_short_name_toast", false},
                                                {"Zo", 100, "Guilds/create_tab_short_name_toast", false},
                                                {"  é  ", 100, "Guilds/create_tab_short_name_toast", false},
                                                {"Zoë", 99, "", true},
                                                {"<i>Zoë", 100, "change_name_bad_character", false}}) {
        WalletModel::Instance().AddCoins(coins - WalletModel::Instance().Coins(), RewardSource::Debug, false);
        founder.Write(form->nameInput, name);
        founder.TapOn("Create");
        EXPECT_EQ(founder.ShownToast(), *term ? Words::Translate(term) : "") << name;
        EXPECT_EQ(!!founder.Find<ShopPopup>(), opensShop) << name;
        PopupManager::Instance().RemoveAllPopups();
        founder.Wait(3);
    }
    EXPECT_EQ(form->nameInput->Text(), "iZoë");

    founder.server.AddTrouble({.path = std::string(CreateGuildRequest::Url), .times = 2, .delay = 0.2, .status = 503});
    founder.TapOn("Create");
    EXPECT_FALSE(form->btnCreate->interactable);
    founder.WaitForServer([&] { return form->btnCreate->interactable; });
    EXPECT_EQ(WalletModel::Instance().Coins(), 100);

    founder.TapOn("Emblem");
    founder.Tap(*founder.WaitFor<ChooseEmblemPopup>().listHolder->Child(8));
    founder.Write(form->descriptionInput, "{1} <size=900>");
    founder.TapOn("Create");
    founder.WaitForServer([&] { return !form; });
    auto& guild = *founder.guilds.MyGuild();
    EXPECT_EQ(guild.name + "|" + guild.description + "|" + guild.logo, "iZoë|{1} <size=900>|emblem_9");
    EXPECT_EQ(WalletModel::Instance().Coins(), 0);
}

TEST(GuildPages, RequiredLevelIsAtMostThatOfFounder) {
    TeamPagePlayer founder(119);
    founder.TapOn("CreateTab");
    auto admission = founder.Find<GuildAdmission>();
    auto tap = [&](const char* row, const char* arrow) {
        founder.Tap(*admission->Object().FindDescendant(row)->FindDescendant(arrow));
        founder.Step();
        return admission->guildTypeLabel->ShownText() + " " + admission->requiredLevelLabel->text;
    };
    EXPECT_EQ(tap("Type", "Before"), "Ask to join 0");
    EXPECT_EQ(tap("Type", "After"), "Open to all 0");
    EXPECT_EQ(tap("Level", "Before"), "Open to all 0");
    EXPECT_EQ(tap("Level", "After"), "Open to all 50");
    EXPECT_EQ(tap("Level", "After"), "Open to all 100");
    EXPECT_EQ(tap("Level", "After"), "Open to all 100");
    EXPECT_NE(founder.ShownToast().find("150"), std::string::npos);
    admission->SetFrom({.guildType = GuildType::Private, .requiredLevel = 30});
    EXPECT_EQ(tap("Level", "Before"), "Ask to join 30");
    EXPECT_EQ(tap("Level", "After"), "Ask to join 80");
}

TEST(GuildPages, SearchContinuesWhileAnotherTabIsOpen) {
    TeamPagePlayer seeker;
    seeker.TapOn("SearchTab");
    auto search = seeker.Find<SearchGuildTabView>();
    auto found = [&] { return search->guildsList->Items().size(); };
    seeker.Write(search->inputField, "zz");
    seeker.TapOn("Search");
    EXPECT_EQ(seeker.ShownToast(), Words::Translate("Guilds/guild_search_tab_min_characters"));

    seeker.server.AddTrouble({.path = std::string(SearchGuildRequest::Url), .times = -1, .delay = 0.1});
    seeker.Write(search->inputField, "button ");
    InputField::Press(Key::Enter);
    EXPECT_TRUE(search->loadingCircle->IsActive());
    seeker.TapOn("JoinTab");
    seeker.TapOn("SearchTab");
    seeker.WaitForServer([&] { return found() > 0; });
    EXPECT_FALSE(search->loadingCircle->IsActive());

    seeker.TapOn("Search");
    seeker.TapOn("Clear");
    EXPECT_FALSE(search->loadingCircle->IsActive());
    seeker.Wait(0.5f);
    EXPECT_EQ(found(), 0u);
    EXPECT_EQ(search->inputField->Text(), "");
}

TEST(GuildPages, SearchShowsNoticeWithoutResults) {
    TeamPagePlayer seeker;
    seeker.TapOn("SearchTab");
    auto search = seeker.Find<SearchGuildTabView>();
    seeker.Write(search->inputField, "qqqqq");
    seeker.TapOn("Search");
    seeker.WaitForServer([&] { return search->nothing->IsActive(); });
    seeker.TapOn("Clear");
    EXPECT_FALSE(search->nothing->IsActive());
}

TEST(GuildPages, RecommendTeamsOnceNetworkIsBack) {
    TeamPagePlayer seeker(18, false);
    // Let an hour pass, so that the teams loaded by an earlier test are out of date.
    GameTime::InitializeServerTime(GameTime::UtcNowTimestamp() + Millis::Hour, 0);
    seeker.server.AddTrouble({.path = std::string(GetRecommendedGuildsRequest::Url), .times = -1, .isLost = true});
    seeker.TapOn("Unlock");
    seeker.WaitFor<GuildPrepareView>();
    auto join = seeker.Find<JoinGuildTabView>();
    seeker.WaitForServer([&] { return join->nothing->IsActive(); });
    seeker.ClearTroubles();
    seeker.WaitForServer([&] { return !join->guildsList->Items().empty(); });
    EXPECT_FALSE(join->nothing->IsActive() || join->loadingCircle->IsActive());
}

TEST(GuildPages, RepeatRequestRarelyWhileThereAreNoTeams) {
    TeamPagePlayer seeker(18, false);
    GameTime::InitializeServerTime(GameTime::UtcNowTimestamp() + 2 * Millis::Hour, 0);
    int questions = 0;
    seeker.server.AddTrouble({.path = std::string(GetRecommendedGuildsRequest::Url), .times = -1, .body = R"({"guilds": []})"});
    seeker.world.inProcessNetwork->server = [&](const HttpRequest& request, double& delay) {
        questions += request.url.ends_with(GetRecommendedGuildsRequest::Url);
        return Ask(seeker.server, request, delay);
    };
    seeker.TapOn("Unlock");
    seeker.WaitFor<GuildPrepareView>();
    seeker.Wait(600);
    EXPECT_TRUE(seeker.Find<JoinGuildTabView>()->nothing->IsActive());
    EXPECT_GT(questions, 3);
    EXPECT_LT(questions, 10);
}

TEST(GuildPages, LeaderCanPromoteRemoveEditAndLeave) {
    TeamPagePlayer leader;
    leader.CreateTeam("Owls");
    for (int i = 0; i < 3; ++i)
        leader.RunMateAction("Joins");
    auto& popup = leader.Visit(leader.guilds.MyGuild());
    auto row = [&](int index) { return popup.membersList->RowOf(index)->Object().Get<GuildMemberEntry>(); };
    ASSERT_EQ(popup.membersList->Items().size(), 4u);
    EXPECT_EQ(popup.capacityLabel->text, "4/50");
    EXPECT_TRUE(popup.btnEdit->Object().IsActive() && popup.btnLeaveGuild->Object().IsActive() && !popup.btnJoinHolder->IsActive());
    int other = -1;
    for (int i = 0; i < 4; ++i) {
        EXPECT_EQ(row(i)->positionImage->Object().IsActive(), i < 3);
        bool isMe = row(i)->currentUserSprite->IsActive();
        EXPECT_EQ(row(i)->memberTypeLabel->Object().IsActive(), isMe);
        leader.Tap(row(i)->Object());
        leader.Wait(0.4f);
        EXPECT_EQ(!!leader.Find<GuildMemberInfoTooltip>(), !isMe);
        leader.TapOn("Title");
        EXPECT_FALSE(leader.Find<GuildMemberInfoTooltip>());
        other = isMe ? other : i;
    }

    for (int type : {GuildMemberType::CoLeader, GuildMemberType::Member}) {
        leader.Tap(row(other)->Object());
        leader.Wait(0.4f);
        leader.TapOn("Promote");
        EXPECT_FALSE(leader.Find<GuildMemberInfoTooltip>());
        leader.Answer(true);
        leader.WaitForServer([&] { return row(other)->memberTypeLabel->Object().IsActive() == (type == GuildMemberType::CoLeader); });
    }
    for (int answers : {0, 1, 2}) {
        leader.Tap(row(other)->Object());
        leader.Wait(0.4f);
        leader.TapOn("Kick");
        for (int i = 0; i < 2; ++i) {
            leader.Answer(i < answers);
            leader.Wait(0.7f);  // the player has to read the second question, too
        }
        EXPECT_FALSE(leader.Find<AlertPopup>());
    }
    leader.WaitForServer([&] { return popup.membersList->Items().size() == 3; });
    EXPECT_EQ(popup.capacityLabel->text, "3/50");

    leader.TapOn("Edit");
    auto& edit = leader.WaitFor<EditGuildPopup>();
    leader.Write(edit.descriptionInputField, "<3");
    leader.Tap(*edit.admission->Object().FindDescendant("Type")->FindDescendant("After"));
    leader.TapOn("Save");
    EXPECT_EQ(popup.description->ShownText() + " " + popup.teamTypeLabel->ShownText(), "<3 Ask to join");
    auto open = Ref<GuildInfoPopup>(popup);
    leader.WaitForServer([&] { return leader.Visit(leader.guilds.MyGuild()).description->ShownText() == "<3"; });
    EXPECT_FALSE(open);

    leader.TapOn("Leave");
    leader.Answer(true);
    leader.WaitForServer([&] { return !leader.guilds.MyGuild() && !leader.Find<GuildInfoPopup>(); });
    EXPECT_TRUE(leader.Find<GuildPrepareView>());
    EXPECT_EQ(errors, "");
}

TEST(GuildPages, JoiningDependsOnLevelAndTeamType) {
    TeamPagePlayer player(60);
    auto view = player.Find<JoinGuildTabView>();
    player.WaitForServer([&] { return !view->guildsList->Items().empty(); });
    auto& list = *view->guildsList;
    auto row = [&](bool isPrivate) {
        for (int i = 0; i < static_cast<int>(list.Items().size()); ++i)
            if (std::any_cast<std::shared_ptr<GuildInfo>>(list.Items()[i])->IsPrivate() == isPrivate) {
                list.ShowItem(i, 0.5f);
                player.Step();
                return list.RowOf(i)->Object().Get<JoinGuildInfoRenderer>();
            }
        throw std::runtime_error("no such team");
    };
    auto look = [&](bool isPrivate) {
        player.Tap(row(isPrivate)->btnAction->Object());
        auto popup = Ref<GuildInfoPopup>(player.WaitFor<GuildInfoPopup>());
        player.WaitForServer([&] { return !popup->loadingCircle->IsActive(); });
        return popup;
    };
    auto& tutorials = TutorialModel::Instance();

    player.server.AddTrouble(
        {.path = std::string(GetGuildFullInfoRequest::Url), .changes = Json::Parse(R"({"guildInfo": {"requiredLevel": 61}})")});
    auto popup = look(false);
    player.TapOn("Join");
    EXPECT_EQ(player.ShownToast(), Words::Translate("Guilds/guild_required_level_not_met_toast"));
    popup->Close();

    popup = look(true);
    tutorials.MarkAsInProgress(TutorialStep::TeamIntroduction);
    player.TapOn("Join");
    ASSERT_TRUE(player.Find<AlertPopup>());
    player.Answer(true);
    tutorials.FinishTutorial(TutorialStep::TeamIntroduction, false);
    player.TapOn("Join");
    EXPECT_EQ(player.ShownToast(), Words::Translate("Guilds/pending_join_request_toast"));
    player.WaitForServer([&] { return !popup; });
    EXPECT_EQ(row(true)->btnAction->Title->ShownText(), "Asked");
    EXPECT_FALSE(row(true)->btnAction->interactable);

    popup = look(false);
    tutorials.MarkAsInProgress(TutorialStep::EditNameTutorial);
    player.TapOn("Join");
    player.Write(player.WaitFor<ChangeUsernamePopup>().inputField, "Tilda");
    EXPECT_FALSE(player.guilds.MyGuild());
    player.TapOn("Update");
    player.WaitForServer([&] {
        EXPECT_FALSE(popup && popup->ownGuildActionsHolder->IsActive());  // "Leave" must not appear before the popup closes
        return !popup;
    });
    ASSERT_TRUE(player.guilds.MyGuild());
    EXPECT_FALSE(view);
    EXPECT_EQ(errors, "");
}

TEST(GuildPages, ShowKnownTeamDataWhenServerFails) {
    TeamPagePlayer player;
    auto guild = std::make_shared<GuildInfo>(GuildInfo{.id = Population::FirstId, .name = "{[level]} <b>", .logo = "nothing_of_ours"});
    for (bool isSilent : {true, false}) {
        if (isSilent)
            player.server.AddTrouble({.path = std::string(GetGuildFullInfoRequest::Url), .times = 2, .status = 503});
        auto& popup = player.Visit(guild);
        EXPECT_EQ(popup.nameLabel->ShownText() == "{[level]} <b>", isSilent);
        EXPECT_EQ(popup.emblem->spriteName == "emblem_empty", isSilent);
        EXPECT_EQ(popup.membersList->Items().empty(), isSilent);
        EXPECT_EQ(popup.teamTypeLabel->ShownText(), "Open to all");
        EXPECT_EQ(player.ShownToast(), isSilent ? Words::Translate("trouble_no_answer") : "");
        player.Wait(3);
    }
}

TEST(GuildPages, SayWhetherServerRefusedOrFailed) {
    TeamPagePlayer player;
    auto guild = std::make_shared<GuildInfo>(GuildInfo{.id = Population::FirstId});
    for (auto& [trouble, term] : {std::pair{Trouble{.body = R"({"full": true})"}, "Guilds/failed_to_join_guild_toast"},
                                  {{.times = 2, .status = 503}, "trouble_no_answer"}}) {
        auto popup = Ref<GuildInfoPopup>(player.Visit(guild));
        auto joining = trouble;
        joining.path = JoinGuildRequest::Url;
        player.server.AddTrouble(joining);
        player.TapOn("Join");
        player.WaitForServer([&] { return !popup; });
        EXPECT_EQ(player.ShownToast(), Words::Translate(term));
    }
    player.Wait(3);
    player.server.AddTrouble({.path = std::string(CreateGuildRequest::Url), .times = 2, .status = 503});
    auto founding = player.guilds.CreateGuild({.name = "Owls"});
    player.WaitForServer([&] { return !founding.IsRunning(); });
    EXPECT_EQ(player.ShownToast(), Words::Translate("trouble_no_answer"));
    player.Visit(guild);
    player.TapOn("Join");
    player.WaitForServer([&] { return !!player.guilds.MyGuild(); });
}

// Each tap shows the notice that the disk is full, not only the first tap.
TEST(GuildPages, CreateNoTeamWhenDiskIsFull) {
    TeamPagePlayer player;
    player.TapOn("CreateTab");
    player.Write(player.Find<CreateGuildTabView>()->nameInput, "Owls");
    for (int taps = 0; taps < 2; ++taps)
        EXPECT_EQ(player.TapOnFullDisk("Create"), Words::Translate("trouble_no_room"));
    EXPECT_FALSE(player.guilds.MyGuild());
    player.CreateTeam("Owls");
    EXPECT_EQ(WalletModel::Instance().Coins(), 0);
}

TEST(GuildPages, WorkAfterRandomTapsAndLateAnswers) {
    TeamPagePlayer player;
    for (int i = 0; i < 80; ++i) {
        player.ClearTroubles();
        player.server.AddTrouble({.times = -1, .delay = 0.1 * player.random.Range(0, 10), .status = player.random.Range(0, 8) ? 0 : 503});
        WalletModel::Instance().AddCoins(100, RewardSource::Debug, false);
        if (player.random.Range(0, 8) == 0)
            player.ClosePopup();
        player.TapAnything();
        InputField::Type("Owls");
        player.Wait(static_cast<float>(player.random.Range(0, 8)) * 0.1f);
        if (!MainScreenController::Instance)
            player.Return();
    }
    player.ClearTroubles();
    player.Wait(2);
    PopupManager::Instance().RemoveAllPopups();
    player.Main().NavigateToGuild();
    player.Wait(1);

    bool isIn = !!player.guilds.MyGuild();
    EXPECT_EQ(!!player.Find<GuildPrepareView>(), !isIn);
    EXPECT_EQ(!!player.Find<GuildChatView>(), isIn);
    if (isIn) {
        player.Visit(player.guilds.MyGuild());
        player.TapOn("Leave");
        player.Answer(true);
        player.WaitForServer([&] { return !player.guilds.MyGuild() && !player.Find<GuildInfoPopup>(); });
    }
    player.CreateTeam("Calm Owls");
    EXPECT_EQ(player.guilds.MyGuild()->name, "Calm Owls");
}
