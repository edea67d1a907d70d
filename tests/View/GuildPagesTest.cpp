#include "Records/Rewards/RewardSource.h"
#include "TeamGuest.h"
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

TEST(GuildPages, OpenAtTheirLevelWithAButton) {
    TeamGuest early(17, false);
    EXPECT_FALSE(early.Find<UnlockTeamScreen>()->btnUnlockHolder->IsActive());
    EXPECT_NE(early.Find<UnlockTeamScreen>()->unlockParams->ShownText().find("19"), std::string::npos);
    ProgressionModel::Instance().Reach(19);
    early.Return();
    auto page = early.Find<UnlockTeamScreen>();
    early.TapOn("Unlock");
    early.WaitFor<GuildPrepareView>();
    EXPECT_FALSE(page);
    EXPECT_EQ(errors, "");
}

TEST(GuildPages, FoundATeamOnlyWithAGoodNameAndEnoughCoins) {
    TeamGuest founder;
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
        EXPECT_EQ(founder.Said(), *term ? Words::Translate(term) : "") << name;
        EXPECT_EQ(!!founder.Find<ShopPopup>(), opensShop) << name;
        PopupManager::Instance().RemoveAllPopups();
        founder.Wait(3);
    }
    EXPECT_EQ(form->nameInput->Text(), "iZoë");

    founder.server.Expect({.path = std::string(CreateGuildRequest::Url), .times = 2, .delay = 0.2, .status = 503});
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

TEST(GuildPages, AskForNobodyBetterThanTheFounder) {
    TeamGuest founder(119);
    founder.TapOn("CreateTab");
    auto admission = founder.Find<GuildAdmission>();
    auto tap = [&](const char* row, const char* arrow) {
        founder.Tap(*admission->Object().FindBelow(row)->FindBelow(arrow));
        founder.Step();
        return admission->guildTypeLabel->ShownText() + " " + admission->requiredLevelLabel->text;
    };
    EXPECT_EQ(tap("Type", "Before"), "Ask to join 0");
    EXPECT_EQ(tap("Type", "After"), "Open to all 0");
    EXPECT_EQ(tap("Level", "Before"), "Open to all 0");
    EXPECT_EQ(tap("Level", "After"), "Open to all 50");
    EXPECT_EQ(tap("Level", "After"), "Open to all 100");
    EXPECT_EQ(tap("Level", "After"), "Open to all 100");
    EXPECT_NE(founder.Said().find("150"), std::string::npos);
    admission->SetFrom({.guildType = GuildType::Private, .requiredLevel = 30});
    EXPECT_EQ(tap("Level", "Before"), "Ask to join 30");
    EXPECT_EQ(tap("Level", "After"), "Ask to join 80");
}

TEST(GuildPages, FindWhatWasSearchedForAlsoBehindAnotherTab) {
    TeamGuest seeker;
    seeker.TapOn("SearchTab");
    auto search = seeker.Find<SearchGuildTabView>();
    auto found = [&] { return search->guildsList->Items().size(); };
    seeker.Write(search->inputField, "zz");
    seeker.TapOn("Search");
    EXPECT_EQ(seeker.Said(), Words::Translate("Guilds/guild_search_tab_min_characters"));

    seeker.server.Expect({.path = std::string(SearchGuildRequest::Url), .times = -1, .delay = 0.1});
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

TEST(GuildPages, SayWhyNoTeamsAreThere) {
    TeamGuest seeker;
    seeker.TapOn("SearchTab");
    auto search = seeker.Find<SearchGuildTabView>();
    seeker.Write(search->inputField, "qqqqq");
    seeker.TapOn("Search");
    seeker.WaitForServer([&] { return search->nothing->IsActive(); });
    seeker.TapOn("Clear");
    EXPECT_FALSE(search->nothing->IsActive());
}

TEST(GuildPages, RecommendTeamsAsSoonAsThereIsANetwork) {
    TeamGuest seeker(18, false);
    // So that the teams loaded by an earlier test are out of date.
    GameTime::InitializeServerTime(GameTime::UtcNowTimestamp() + Millis::Hour, 0);
    seeker.server.Expect({.path = std::string(GetRecommendedGuildsRequest::Url), .times = -1, .isLost = true});
    seeker.TapOn("Unlock");
    seeker.WaitFor<GuildPrepareView>();
    auto join = seeker.Find<JoinGuildTabView>();
    seeker.WaitForServer([&] { return join->nothing->IsActive(); });
    seeker.ExpectNoTrouble();
    seeker.WaitForServer([&] { return !join->guildsList->Items().empty(); });
    EXPECT_FALSE(join->nothing->IsActive() || join->loadingCircle->IsActive());
}

TEST(GuildPages, AskSeldomForTeamsWhileThereAreNone) {
    TeamGuest seeker(18, false);
    GameTime::InitializeServerTime(GameTime::UtcNowTimestamp() + 2 * Millis::Hour, 0);
    int questions = 0;
    seeker.server.Expect({.path = std::string(GetRecommendedGuildsRequest::Url), .times = -1, .body = R"({"guilds": []})"});
    seeker.world.withoutWires->server = [&](const HttpRequest& request, double& delay) {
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

TEST(GuildPages, LetALeaderLead) {
    TeamGuest leader;
    leader.Found("Owls");
    for (int i = 0; i < 3; ++i)
        leader.LetMate("Joins");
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
    leader.Tap(*edit.admission->Object().FindBelow("Type")->FindBelow("After"));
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

TEST(GuildPages, LetWhoeverMayJoinATeam) {
    TeamGuest guest(60);
    auto view = guest.Find<JoinGuildTabView>();
    guest.WaitForServer([&] { return !view->guildsList->Items().empty(); });
    auto& list = *view->guildsList;
    auto row = [&](bool isPrivate) {
        for (int i = 0; i < static_cast<int>(list.Items().size()); ++i)
            if (std::any_cast<std::shared_ptr<GuildInfo>>(list.Items()[i])->IsPrivate() == isPrivate) {
                list.ShowItem(i, 0.5f);
                guest.Step();
                return list.RowOf(i)->Object().Get<JoinGuildInfoRenderer>();
            }
        throw std::runtime_error("no such team");
    };
    auto look = [&](bool isPrivate) {
        guest.Tap(row(isPrivate)->btnAction->Object());
        auto popup = Ref<GuildInfoPopup>(guest.WaitFor<GuildInfoPopup>());
        guest.WaitForServer([&] { return !popup->loadingCircle->IsActive(); });
        return popup;
    };
    auto& tutorials = TutorialModel::Instance();

    guest.server.Expect(
        {.path = std::string(GetGuildFullInfoRequest::Url), .changes = Json::Parse(R"({"guildInfo": {"requiredLevel": 61}})")});
    auto popup = look(false);
    guest.TapOn("Join");
    EXPECT_EQ(guest.Said(), Words::Translate("Guilds/guild_required_level_not_met_toast"));
    popup->Close();

    popup = look(true);
    tutorials.MarkAsInProgress(TutorialStep::TeamIntroduction);
    guest.TapOn("Join");
    ASSERT_TRUE(guest.Find<AlertPopup>());
    guest.Answer(true);
    tutorials.FinishTutorial(TutorialStep::TeamIntroduction, false);
    guest.TapOn("Join");
    EXPECT_EQ(guest.Said(), Words::Translate("Guilds/pending_join_request_toast"));
    guest.WaitForServer([&] { return !popup; });
    EXPECT_EQ(row(true)->btnAction->Title->ShownText(), "Asked");
    EXPECT_FALSE(row(true)->btnAction->interactable);

    popup = look(false);
    tutorials.MarkAsInProgress(TutorialStep::EditNameTutorial);
    guest.TapOn("Join");
    guest.Write(guest.WaitFor<ChangeUsernamePopup>().inputField, "Tilda");
    EXPECT_FALSE(guest.guilds.MyGuild());
    guest.TapOn("Update");
    guest.WaitForServer([&] {
        EXPECT_FALSE(popup && popup->ownGuildActionsHolder->IsActive());  // "Leave" must not appear before the popup closes
        return !popup;
    });
    ASSERT_TRUE(guest.guilds.MyGuild());
    EXPECT_FALSE(view);
    EXPECT_EQ(errors, "");
}

TEST(GuildPages, ShowWhatIsKnownWhenTheServerIsSilent) {
    TeamGuest guest;
    auto guild = std::make_shared<GuildInfo>(GuildInfo{.id = Population::FirstId, .name = "{[level]} <b>", .logo = "nothing_of_ours"});
    for (bool isSilent : {true, false}) {
        if (isSilent)
            guest.server.Expect({.path = std::string(GetGuildFullInfoRequest::Url), .times = 2, .status = 503});
        auto& popup = guest.Visit(guild);
        EXPECT_EQ(popup.nameLabel->ShownText() == "{[level]} <b>", isSilent);
        EXPECT_EQ(popup.emblem->spriteName == "emblem_empty", isSilent);
        EXPECT_EQ(popup.membersList->Items().empty(), isSilent);
        EXPECT_EQ(popup.teamTypeLabel->ShownText(), "Open to all");
        EXPECT_EQ(guest.Said(), isSilent ? Words::Translate("trouble_no_answer") : "");
        guest.Wait(3);
    }
}

TEST(GuildPages, TellARefusalFromNoAnswer) {
    TeamGuest guest;
    auto guild = std::make_shared<GuildInfo>(GuildInfo{.id = Population::FirstId});
    for (auto& [trouble, term] : {std::pair{Trouble{.body = R"({"full": true})"}, "Guilds/failed_to_join_guild_toast"},
                                  {{.times = 2, .status = 503}, "trouble_no_answer"}}) {
        auto popup = Ref<GuildInfoPopup>(guest.Visit(guild));
        auto joining = trouble;
        joining.path = JoinGuildRequest::Url;
        guest.server.Expect(joining);
        guest.TapOn("Join");
        guest.WaitForServer([&] { return !popup; });
        EXPECT_EQ(guest.Said(), Words::Translate(term));
    }
    guest.Wait(3);
    guest.server.Expect({.path = std::string(CreateGuildRequest::Url), .times = 2, .status = 503});
    auto founding = guest.guilds.CreateGuild({.name = "Owls"});
    guest.WaitForServer([&] { return !founding.IsRunning(); });
    EXPECT_EQ(guest.Said(), Words::Translate("trouble_no_answer"));
    guest.Visit(guild);
    guest.TapOn("Join");
    guest.WaitForServer([&] { return !!guest.guilds.MyGuild(); });
}

// Each tap shows the notice, not only the first one.
TEST(GuildPages, SayThatTheDiskIsTooFullToFoundATeam) {
    TeamGuest guest;
    guest.TapOn("CreateTab");
    guest.Write(guest.Find<CreateGuildTabView>()->nameInput, "Owls");
    for (int taps = 0; taps < 2; ++taps)
        EXPECT_EQ(guest.TapOnFullDisk("Create"), Words::Translate("trouble_no_room"));
    EXPECT_FALSE(guest.guilds.MyGuild());
    guest.Found("Owls");
    EXPECT_EQ(WalletModel::Instance().Coins(), 0);
}

TEST(GuildPages, BearARestlessPlayerWhileAnswersAreLate) {
    TeamGuest guest;
    for (int i = 0; i < 80; ++i) {
        guest.ExpectNoTrouble();
        guest.server.Expect({.times = -1, .delay = 0.1 * guest.random.Range(0, 10), .status = guest.random.Range(0, 8) ? 0 : 503});
        WalletModel::Instance().AddCoins(100, RewardSource::Debug, false);
        if (guest.random.Range(0, 8) == 0)
            guest.ClosePopup();
        guest.TapAnything();
        InputField::Type("Owls");
        guest.Wait(static_cast<float>(guest.random.Range(0, 8)) * 0.1f);
        if (!MainScreenController::Instance)
            guest.Return();
    }
    guest.ExpectNoTrouble();
    guest.Wait(2);
    PopupManager::Instance().RemoveAllPopups();
    guest.Main().NavigateToGuild();
    guest.Wait(1);

    bool isIn = !!guest.guilds.MyGuild();
    EXPECT_EQ(!!guest.Find<GuildPrepareView>(), !isIn);
    EXPECT_EQ(!!guest.Find<GuildChatView>(), isIn);
    if (isIn) {
        guest.Visit(guest.guilds.MyGuild());
        guest.TapOn("Leave");
        guest.Answer(true);
        guest.WaitForServer([&] { return !guest.guilds.MyGuild() && !guest.Find<GuildInfoPopup>(); });
    }
    guest.Found("Calm Owls");
    EXPECT_EQ(guest.guilds.MyGuild()->name, "Calm Owls");
}
