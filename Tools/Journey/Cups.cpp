#include "Cups.h"

#include "Engine/Singletons/MainThreadUtil.h"
#include "Features/Areas/AreasModel.h"
#include "Features/SolitaireCup/SolitaireCupModel.h"
#include "Features/SolitaireLeague/SolitaireLeagueModel.h"
#include "JourneyPlayer.h"
#include "Model/Progression/ProgressionModel.h"
#include "Model/Wallet/WalletModel.h"
#include "OtherProcess.h"
#include "Settings/Economy/UserJourneySettings.h"
#include "Utility/Log.h"
#include "Utility/Time/GameTime.h"

#include <algorithm>

namespace {
constexpr int64_t Hour = 60 * JourneyPlayer::Minute, Day = 24 * Hour;

struct Kind {
    const char* name;
    int firstDay, days;  // in a week that begins on Monday
};
constexpr Kind Kinds[] = {{"Lantern Cup", 0, 2}, {"Button Jar", 2, 2}, {"Garden League", 0, 7}};
constexpr int League = 2;
constexpr int Paces[] = {10, 25};  // won levels a day

struct Ending {
    int32_t kind = 0, levelsADay = 0;
    int32_t place = 0, points = 0;
};

class Competitor : public JourneyPlayer {
public:
    Competitor(uint64_t seed, int slipsEvery) : JourneyPlayer(seed, slipsEvery), _device(seed), _random(seed) { _device.LogIn(); }

    Ending Play(int kind, int levelsADay) {
        auto& [name, firstDay, days] = Kinds[kind];
        constexpr int64_t FirstMonday = 4 * Day;
        int64_t week = (GameTime::UtcNowTimestamp() - FirstMonday) / (7 * Day) + 1;
        int64_t begin = FirstMonday + (7 * week + firstDay) * Day, end = begin + days * Day;
        ComeBack(begin + 7 * Hour + _random.Range(0, 120) * Minute);
        auto& competition = kind == League ? static_cast<Competition&>(SolitaireLeagueModel::Instance()) : SolitaireCupModel::Instance();
        Enter(kind == League);
        for (int day = 0; day < days; ++day) {
            if (day > 0)
                ComeBack(begin + day * Day + 7 * Hour);
            for (int won = 0; won < levelsADay; won += PlayNextLevel(_device)) {
                WaitForLife(_device);
                WaitForServer();
            }
            WaitForServer();
        }
        ComeBack(end + Hour);
        if (!competition.IsFinished() || !competition.Me())
            throw std::runtime_error(Compose(name, " isn't there at its end"));
        Ending ending{kind, levelsADay, competition.Position() + 1, competition.Me()->points};
        competition.FinishEvent();
        WaitForServer();
        return ending;
    }

private:
    // People take longer for a level than it for its answer.
    void WaitForServer() {
        for (int i = 0; i < 10; ++i)
            _device.Frame();
    }

    void ComeBack(int64_t time) {
        _device.SwitchOff();
        _device.Wait(std::max(Minute, time - GameTime::UtcNowTimestamp()));
        _device.LogIn();
    }

    void Enter(bool isLeague) {
        auto levels = static_cast<int>(UserJourneySettings::Instance().levelJourneySettingsList.size());
        int won = isLeague ? levels : _random.Range(10, levels - 60);
        ProgressionModel::Instance().Reach(won + 1);
        if (!isLeague)
            return SolitaireCupModel::Instance().SetShownFirstTime(true);
        auto& rooms = AreasModel::Instance();
        WalletModel::Instance().AddStars(levels);
        for (rooms.AutoCompleteFully(); rooms.HasNextArea(); rooms.AutoCompleteFully())
            rooms.StartNextArea(rooms.CurrentAreaData());
        auto joining = MainThreadUtil::Run(SolitaireLeagueModel::Instance().JoinEvent());
        while (joining.IsRunning())
            _device.Frame();
    }

    JourneyDevice _device;
    FreeRandom _random;
};

std::vector<Ending> PlayAll(int cups, uint64_t seed, int slipsEvery) {
    Competitor player(seed, slipsEvery);
    std::vector<Ending> endings;
    for (int kind = 0; kind <= League; ++kind)
        for (int i = 0; i < (kind == League ? (cups + 3) / 4 : cups); ++i)
            for (int pace : Paces)
                endings.push_back(player.Play(kind, pace));
    return endings;
}
}  // namespace

bool Cups::Show(int cups, uint64_t seed, int slipsEvery) {
    constexpr int Players = 8;
    std::vector<OtherProcess<Ending>> players;
    for (uint64_t i = 0; i < Players; ++i)
        players.emplace_back([=] { return PlayAll((cups + Players - 1) / Players, seed + i, slipsEvery); });
    std::vector<Ending> endings;
    for (auto& player : players)
        for (auto& ending : player.Await())
            endings.push_back(ending);

    std::printf("Places of players who win so many levels a day.\n\n%-14s %6s %6s %6s %7s %6s %7s %14s %7s\n", "", "levels", "cups", "best",
                "median", "worst", "first", "fifth to 15th", "points");
    bool isFine = true;
    for (int kind = 0; kind <= League; ++kind)
        for (int pace : Paces) {
            std::vector<int> places;
            double points = 0;
            for (auto& ending : endings)
                if (ending.kind == kind && ending.levelsADay == pace) {
                    places.push_back(ending.place);
                    points += ending.points;
                }
            std::sort(places.begin(), places.end());
            auto share = [&](int from, int to) {
                auto count = std::count_if(places.begin(), places.end(), [=](int place) { return place >= from && place <= to; });
                return static_cast<int>(100 * static_cast<size_t>(count) / places.size());
            };
            std::printf("%-14s %6d %6zu %6d %7d %6d %5d %% %12d %% %7.0f\n", Kinds[kind].name, pace, places.size(), places.front(),
                        places[places.size() / 2], places.back(), share(1, 1), share(5, 15), points / static_cast<double>(places.size()));
            isFine &= pace == Paces[0] ? share(5, 15) >= 80 : share(1, 1) > 0;
        }
    return isFine;
}
