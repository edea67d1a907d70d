#include "View/Level/LevelSkin.h"

#include "Utility/Log.h"

std::string LevelSkin::Sprite(std::string_view subject) const { return Compose(subject, "_", colour); }

const LevelSkin& LevelSkin::Of(LevelDifficulty difficulty, bool isLeague) {
    static const LevelSkin blue{"blue", Colour::Of("#1B3557")}, purple{"purple", Colour::Of("#3B2150")}, red{"red", Colour::Of("#561317")},
        yellow{"yellow", Colour::Of("#6B420C")}, turquoise{"turquoise_blue", Colour::Of("#114749")};
    if (isLeague)
        return turquoise;
    switch (difficulty) {
    case LevelDifficulty::Hard: return purple;
    case LevelDifficulty::ExtraHard: return red;
    case LevelDifficulty::Bonus: return yellow;
    case LevelDifficulty::Regular: break;
    }
    return blue;
}
