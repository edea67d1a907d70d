#pragma once

#include "GameMechanics/Data/CardSettingsInfo.h"

class SolitaireEngine;

// Quests know these by number.
ENUM(LevelGoalsType, int32_t, Card = 1, CounterEffect, BoxEffect, Freeze, Bonus,
     Cactus,    // counts watering cans
     Airplane,  // counts runways
     Tied, PackedBox = 13, Jelly, RandomCard, IceGenerator, Ivy, CardDealer, MagicBox, PaintRoller, BananaJuicer, StrawberryJuicer, Scarf,
     JellyMaker, Bomb, Split, Mailbox, MagicPackedBox)

// What there can be to clear away in a level: a row of the table in LevelGoalKind.cpp. A level that has an effect, a card or an
// element of a row has its goal.
struct LevelGoalKind {
    LevelGoalsType GoalsType;
    std::string_view SpriteName;
    CardEffectType effect{};  // is counted, unless `count` says how
    CardEffectType made{};    // by the maker that is counted
    CardType card{};
    int (*count)(const SolitaireEngine& engine) = nullptr;
    TableElementType element{};  // brings the effects that are counted
    JuiceIngredientType fruit{};

    bool IsOf(const CardEffectSettings& settings) const;
    bool IsBroughtBy(const TableElementSettings& settings) const;
    int Count(const SolitaireEngine& engine) const;

    static const LevelGoalKind& Of(LevelGoalsType type);
    // The cards first, the others as the level file brings them.
    static std::vector<const LevelGoalKind*> FindAllLevelGoals(const LevelSettingsInput& level);
    // For whoever builds levels: more than four are too much to keep in mind. Empty when all is right.
    static std::string FindFault(const LevelSettingsInput& level);
};
