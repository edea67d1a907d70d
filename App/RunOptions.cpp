#include "App/RunOptions.h"

#include "GameMechanics/Data/LevelDifficulty.h"
#include "GameMechanics/Data/RewardType.h"
#include "Utility/Log.h"

#include <charconv>
#include <cmath>
#include <stdexcept>

namespace {
constexpr int LevelReplacedByFile = 200;  // a level file from the command line is played in its place, so by an advanced player

float ParseNumber(std::string_view text, std::string_view option) {
    float number = 0;
    auto* end = text.data() + text.size();
    auto result = std::from_chars(text.data(), end, number);
    bool isNumber = result.ec == std::errc() && result.ptr == end && std::isfinite(number);
    if (!isNumber)
        throw std::runtime_error(Compose(option, ": \"", text, "\" is not a number"));
    return number;
}

int ParseCount(std::string_view text, std::string_view option, int min = 1) {
    int number = 0;
    auto* end = text.data() + text.size();
    auto result = std::from_chars(text.data(), end, number);
    bool isNumber = result.ec == std::errc() && result.ptr == end;
    if (!isNumber || number < min)
        throw std::runtime_error(Compose(option, ": \"", text, "\" is not a whole number of at least ", min));
    return number;
}

Vector2 ParsePair(std::string_view text, char separator, std::string_view option) {
    size_t position = text.find(separator);
    if (position == std::string_view::npos)
        throw std::runtime_error(Compose(option, ": expected two numbers with ", separator, " between them"));
    return {ParseNumber(text.substr(0, position), option), ParseNumber(text.substr(position + 1), option)};
}

LevelDifficulty ParseDifficulty(std::string_view name) {
    for (auto difficulty : {LevelDifficulty::Regular, LevelDifficulty::Hard, LevelDifficulty::ExtraHard, LevelDifficulty::Bonus})
        if (NameOf(difficulty) == name)
            return difficulty;
    throw std::runtime_error("--difficulty must be Regular, Hard, ExtraHard or Bonus");
}
RewardType ParsePowerUp(std::string_view name) {
    for (auto type : {RewardType::BalloonPowerUp, RewardType::MagnetPowerUp, RewardType::ZeppelinPowerUp})
        if (NameOf(type) == Compose(name, "PowerUp"))
            return type;
    throw std::runtime_error("--power-up must be Balloon, Magnet or Zeppelin");
}
}  // namespace

RunOptions RunOptions::Parse(int count, char** arguments) {
    RunOptions options;
    bool hasSize = false;  // whether the user has chosen a size
    for (int i = 1; i < count; ++i) {
        std::string_view option = arguments[i];
        auto value = [&]() -> std::string_view {
            if (i + 1 >= count || !*arguments[i + 1])
                throw std::runtime_error(Compose(option, " needs a value"));
            return arguments[++i];
        };

        if (option == "--help" || option == "-h")
            options.help = true;
        else if (option == "--version")
            options.version = true;
        else if (option == "--auto")
            options.plays = true;
        else if (option == "--show")
            options.show = value();
        else if (option == "--shot")
            options.shot = value();
        else if (option == "--script")
            options.script = value();
        else if (option == "--data")
            options.data = value();
        else if (option == "--restore")
            options.restore = value();
        else if (option == "--server")
            options.server = value();
        else if (option == "--language")
            options.language = value();
        else if (option == "--level") {
            auto level = value();
            bool isFile = level.ends_with(".json");
            options.level = isFile ? LevelReplacedByFile : ParseCount(level, option);
            if (isFile)
                options.levelFile = level;
        } else if (option == "--home")
            options.home = ParseCount(value(), option);
        else if (option == "--edit")
            options.edit = ParseCount(value(), option);
        else if (option == "--difficulty")
            options.difficulty = ParseDifficulty(value());
        else if (option == "--gifts")
            options.gifts = ParseCount(value(), option, 0);
        else if (option == "--power-up")
            options.powerUps.push_back({ParsePowerUp(value())});
        else if (option == "--after")
            options.after = ParseNumber(value(), option);
        else if (option == "--tap")
            options.taps.push_back(ParsePair(value(), ',', option));
        else if (option == "--size") {
            auto size = ParsePair(value(), 'x', option);
            if (size.x < 100 || size.y < 100 || size.x > 8192 || size.y > 8192)
                throw std::runtime_error("--size must be between 100x100 and 8192x8192");
            hasSize = true;
            options.width = static_cast<int>(size.x);
            options.height = static_cast<int>(size.y);
        } else
            throw std::runtime_error(Compose("unknown option ", option, "; --help lists them"));
    }

    if (!options.shot.empty() && !options.script.empty())
        throw std::runtime_error("--shot and --script can't be combined. To save a picture, add a line to the script: shot FILE.png");
    if (options.edit > 0 && !hasSize) {
        options.width = 1728;
        options.height = 1080;
    }
    return options;
}

const char* RunOptions::Help() {
    return "  --language NAME   language of the game, such as de or pt-BR; default: the device's\n"
           "  --data FOLDER     folder of the player's files; default: ~/.local/share/quilted-lantern\n"
           "  --restore FILE    go back to this saved game of that folder on all devices, for example other-game-0.keepsake\n"
           "  --server ADDRESS  use this game server; default: a local one, started with the game\n"
           "  --version         print name and version\n"
           "\n"
           "To try something out without changing your own progress:\n"
           "  --home NUMBER     begin at home, as a new player who has won this many levels\n"
           "  --level NUMBER    begin with this level file, as a new player who has reached it; after the last one, an endgame level.\n"
           "                    This isn't the number that players see. To begin with their level 96, use --home 95\n"
           "  --level FILE.json begin with any level file, as an advanced player\n"
           "  --difficulty NAME difficulty of that level: Regular, Hard, ExtraHard or Bonus; default: as in the journey\n"
           "  --gifts NUMBER    add Mom's Gift to that level, as after this many wins in a row\n"
           "  --power-up NAME   add a power-up to that level: Balloon, Magnet or Zeppelin; can be repeated\n"
           "  --auto            let the game play by itself, on and on; keeps its own progress, unless --data names a folder\n"
           "  --edit NUMBER     open this level in the level editor (in English)\n"
           "  --show TEMPLATE   show only this template, such as UI/Popup/AlertPopup; reloads it whenever a template changes\n"
           "\n"
           "To take pictures and to play without a window:\n"
           "  --shot FILE.png   save a picture and exit\n"
           "  --after SECONDS   time to play before the picture; default: 1\n"
           "  --tap X,Y         then tap here, counted from the upper left corner of a screen 1080 wide; can be repeated\n"
           "  --script FILE     run a script (see App/PlayScript.h), as a new player unless --data names a folder\n"
           "  --size WxH        size of the picture or the window; default: 1080x1920\n";
}
