#include "App/OwnCalendar.h"
#include "App/PlayersDevice.h"
#include "Model/Progression/ProgressionData.h"
#include "Model/Save/SaveInfo.h"
#include "Model/Tutorial/TutorialDefinition.h"
#include "Model/Tutorial/TutorialModel.h"
#include "Model/User/UserInfo.h"
#include "Model/Wallet/WalletModel.h"
#include "Records/Rewards/RewardSource.h"

#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <fstream>

namespace {
class KilledLevels : public PlayersDevice {
protected:
    KilledLevels() : PlayersDevice(SocketMode::Real) {}  // the real program needs sockets to talk to the same server

    // Runs the real program on this device until a level has begun, uses an undo there and kills the program.
    void PlayAndKill() {
        auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "QuiltedLantern";
        auto script = folder + "/script.txt", sign = folder + "/in-the-level.png";
        std::ofstream(script) << "until Play 30\ntap Play\nuntil PlayLevel 30\ntap PlayLevel\nuntil Stock 30\ntap Stock\nwait 1\nuntil "
                                 "Undo 10\ntap Undo\nwait 1\n"
                              << "tap Stock\nshot " << sign << "\nwait 1000000\n";
        auto data = FileUtils::DataFolder(), address = server->Address();
        auto process = fork();
        ASSERT_GE(process, 0);  // kill(-1) would end all processes of this user
        if (process == 0) {
            execl(program.c_str(), program.c_str(), "--script", script.c_str(), "--data", data.c_str(), "--server", address.c_str(),
                  nullptr);
            _exit(127);
        }
        int status = 0;
        for (int i = 0; i < 6000 && !std::filesystem::exists(sign) && waitpid(process, &status, WNOHANG) == 0; ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        EXPECT_TRUE(std::filesystem::exists(sign)) << "the program ended with " << status;
        std::filesystem::remove(sign);
        kill(process, SIGKILL);
        waitpid(process, &status, 0);
    }

    UserData& Data() { return *UserStateModel::Instance().Data; }
};
}  // namespace

TEST_F(KilledLevels, CostOneLifeAndNothingElse) {
    Database database(folder + "/players.sqlite");
    RunOnlyEvent("none", 0, database);  // events would change the document
    ASSERT_TRUE(LogIn());
    Data().Get<ProgressionData>().wonLevel = 6;
    Data().Get<ProgressionData>().currentUserJourneyLevel = 7;
    Data().Get<ProgressionData>().currentWinningStreak = 3;
    WalletModel::Instance().AddStars(6);
    WalletModel::Instance().AddCoins(1234, RewardSource::Debug, true);
    // From now on, changes of the tutorials go into the document.
    TutorialModel::Instance().FinishTutorial(TutorialStep::TasksIntroduction, true);
    TutorialModel::Instance().ClearAll();
    world.Step(0.01f);
    auto before = Data();
    SwitchOff();

    PlayAndKill();
    for (int start = 0; start < 2; ++start) {  // the second start has no killed level to settle
        ASSERT_TRUE(start == 0 ? LogIn() : StartAgain());
        auto expected = before;
        expected.Get<WalletData>().Lives = Data().Get<WalletData>().Lives;  // includes the time of the next life
        expected.Get<SaveInfo>() = Data().Get<SaveInfo>();
        expected.Get<UserInfo>().LastVisit = Data().Get<UserInfo>().LastVisit;
        EXPECT_EQ(Data().Get<WalletData>().Lives.Amount, before.Get<WalletData>().Lives.Amount - 1);
        --expected.Get<WalletData>().UndoWallet.Amount;
        expected.Get<ProgressionData>().currentWinningStreak = 0;
        expected.Get<ProgressionData>().currentLoseStreak = expected.Get<ProgressionData>().totalPlayedLevels = 1;
        std::erase(expected.Get<TutorialDefinition>().UncompletedTutorials, TutorialStep::UndoIntroduction);
        expected.Get<std::vector<TutorialStep>>() = expected.Get<TutorialDefinition>().UncompletedTutorials;
        EXPECT_EQ(ToJson(Data()), ToJson(expected));
    }
}
