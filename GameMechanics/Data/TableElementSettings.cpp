#include "GameMechanics/Data/TableElementSettings.h"

#include "GameMechanics/Data/CardSettingsInfo.h"
#include "GameMechanics/Data/DoughSettings.h"
#include "GameMechanics/Data/LevelSettings.h"

const RecordKinds& TableElementSettings::Kinds() {
    auto of = [](TableElementType type) { return static_cast<int64_t>(type); };
    static const RecordKinds kinds{"ElementType",
                                   {
                                       RecordKind::Of<CardSettingsInfo>(of(TableElementType::Card)),
                                       RecordKind::Of<DoughSettings>(of(TableElementType::Dough)),
                                   }};
    return kinds;
}

std::string TableElementSettings::Validate(const LevelSettingsInput& level) const {
    if (Id == 0)
        return "Id is 0 for some elements. Please re-save it!";
    if (ElementType == TableElementType::Card && (position.x > 540 || position.x < -540))
        return "Card is outside of visual border!";
    for (auto& effect : level.Board.LevelEffects)
        if (effect.LevelEffectType == LevelEffectType::Scroll)
            return {};
    if (position.y > 960)
        return "Card is outside of visual border (vertically) and Scroll Effect is not visible!";
    return {};
}
