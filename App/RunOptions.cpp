#include "App/RunOptions.h"

#include "Utility/Log.h"

#include <charconv>
#include <cmath>
#include <stdexcept>

namespace {
float NumberOf(std::string_view text, std::string_view option) {
    float number = 0;
    auto result = std::from_chars(text.data(), text.data() + text.size(), number);
    if (result.ec != std::errc() || result.ptr != text.data() + text.size() || !std::isfinite(number))
        throw std::runtime_error(Compose(option, ": \"", text, "\" is no number"));
    return number;
}

int CountOf(std::string_view text, std::string_view option, int least = 1) {
    int number = 0;
    auto result = std::from_chars(text.data(), text.data() + text.size(), number);
    if (result.ec != std::errc() || result.ptr != text.data() + text.size() || number < least)
        throw std::runtime_error(Compose(option, ": \"", text, "\" isn't a whole number from ", least, " on"));
    return number;
}

Vector2 PairOf(std::string_view text, char between, std::string_view option) {
    size_t place = text.find(between);
    if (place == std::string_view::npos)
        throw std::runtime_error(Compose(option, ": expected two numbers with ", between, " between them"));
    return {NumberOf(text.substr(0, place), option), NumberOf(text.substr(place + 1), option)};
}

LevelDifficulty DifficultyOf(std::string_view name) {
    for (auto difficulty : {LevelDifficulty::Regular, LevelDifficulty::Hard, LevelDifficulty::ExtraHard, LevelDifficulty::Bonus})
        if (NameOf(difficulty) == name)
            return difficulty;
    throw std::runtime_error("--difficulty: Regular, Hard, ExtraHard or Bonus");
}
RewardType PowerUpOf(std::string_view name) {
    for (auto type : {RewardType::BalloonPowerUp, RewardType::MagnetPowerUp, RewardType::ZeppelinPowerUp})
        if (NameOf(type) == Compose(name, "PowerUp"))
            return type;
    throw std::runtime_error("--power-up: Balloon, Magnet or Zeppelin");
}
}  // namespace

RunOptions RunOptions::Parse(int count, char** arguments) {
    RunOptions options;
    bool hasSize = false;
    for (int i = 1; i < count; ++i) {
        std::string_view option = arguments[i];
        auto value = [&]() -> std::string_view {
            if (i + 1 >= count || !*arguments[i + 1])
                throw std::runtime_error(Compose(option, " needs a value"));
            return arguments[++i];
        };
        if (option == "--help" || option == "-h")
            options.help = true;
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
            options.level = isFile ? 200 : CountOf(level, option);
            if (isFile)
                options.levelFile = level;
        } else if (option == "--home")
            options.home = CountOf(value(), option);
        else if (option == "--edit")
            options.edit = CountOf(value(), option);
        else if (option == "--difficulty")
            options.difficulty = DifficultyOf(value());
        else if (option == "--gifts")
            options.gifts = CountOf(value(), option, 0);
        else if (option == "--power-up")
            options.powerUps.push_back({PowerUpOf(value())});
        else if (option == "--after")
            options.after = NumberOf(value(), option);
        else if (option == "--tap")
            options.taps.push_back(PairOf(value(), ',', option));
        else if (option == "--size") {
            auto size = PairOf(value(), 'x', option);
            if (size.x < 100 || size.y < 100 || size.x > 8192 || size.y > 8192)
                throw std::runtime_error("--size: between 100x100 and 8192x8192");
            hasSize = true;
            options.width = static_cast<int>(size.x);
            options.height = static_cast<int>(size.y);
        } else
            throw std::runtime_error(Compose("unknown option ", option, "; --help lists them"));
    }
    if (!options.shot.empty() && !options.script.empty())
        throw std::runtime_error("--shot takes no picture of a script; a line of its own does: shot FILE.png");
    if (options.edit > 0 && !hasSize)
        options.width = 1728, options.height = 1080;
    return options;
}

const char* RunOptions::Help() {
    return "Quilted Lantern\n"
           "  --language NAME   speak it instead of the device's: de, pt-BR\n"
           "  --data FOLDER     keep the player's files there, not in ~/.local/share/quilted-lantern\n"
           "  --restore FILE    go back to this saved game among them, such as other-game-0.keepsake, on all devices\n"
           "  --server ADDRESS  play with this game server instead of one of our own\n"
           "\n"
           "To try something out; your own progress stays as it is:\n"
           "  --home NUMBER     begin at home, as a new player who has won so many levels\n"
           "  --level NUMBER    begin with this level file, as a new player who has reached its place; past the last, one for fun\n"
           "  --level FILE.json the same with any file, for a player who has come far\n"
           "  --difficulty NAME make that level Regular, Hard, ExtraHard or Bonus, whatever the journey says\n"
           "  --gifts NUMBER    bring Mom's Gift into it, as after so many wins in a row\n"
           "  --power-up NAME   bring a Balloon, Magnet or Zeppelin into it; may be repeated\n"
           "  --auto            play by itself, on and on, as a player of its own that lives on; --data FOLDER takes another\n"
           "  --edit NUMBER     lay out this level: the level editor, in English\n"
           "  --show TEMPLATE   one template alone, such as UI/Popup/AlertPopup; drawn again whenever a template changes\n"
           "\n"
           "Pictures, and playing without a window:\n"
           "  --shot FILE.png   take a picture and leave\n"
           "  --after SECONDS   how long to play before the picture; 1 if not given\n"
           "  --tap X,Y         then tap there, from the upper left corner of a screen 1080 wide; may be repeated\n"
           "  --script FILE     play by a script (see App/PlayScript.h), as a new player unless --data says whose game\n"
           "  --size WxH        size of the picture, or of the window; 1080x1920 if not given\n";
}
