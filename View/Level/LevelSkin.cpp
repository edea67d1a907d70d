#include "View/Level/LevelSkin.h"

#include "GameMechanics/Data/LevelConfig.h"
#include "Utility/Log.h"

std::string LevelSkin::Sprite(std::string_view subject) const { return Compose(subject, "_", colour); }

std::string LevelSkin::FrameSprite(std::string_view subject) const { return Compose(subject, "_", frame); }

const LevelSkin& LevelSkin::Of(const LevelConfig& level) {
    return Of(level.LevelJourneySettings.UserDifficulty, level.LevelLiveEvents.IsSolitaireLeague);
}

// Regular levels are blue, hard ones purple, and very hard ones red. Bonus levels are yellow, and all levels of a league turquoise.
const LevelSkin& LevelSkin::Of(LevelDifficulty difficulty, bool isLeague) {
    // The texts are parts of sprite names. The colours lie behind the letters of titles, the second one on the ribbon of a popup.
    static const LevelSkin blue{"blue", "regular", Colour::Of("#1B3557"), Colour::Of("#561317")};  // blue popups have a red ribbon
    static const LevelSkin purple{"purple", "hard", Colour::Of("#3B2150"), Colour::Of("#3B2150")};
    static const LevelSkin red{"red", "extra_hard", Colour::Of("#561317"), Colour::Of("#561317")};
    static const LevelSkin yellow{"yellow", "bonus", Colour::Of("#6B420C"), Colour::Of("#6B420C")};
    static const LevelSkin turquoise{"turquoise_blue", "solitaire_league", Colour::Of("#114749"), Colour::Of("#114749")};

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
