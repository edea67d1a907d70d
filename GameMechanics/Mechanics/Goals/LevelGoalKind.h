#pragma once

#include "GameMechanics/Data/CardSettingsInfo.h"

class SolitaireEngine;

ENUM(LevelGoalsType, int32_t, Card = 1, CounterEffect = 2, BoxEffect = 3, Freeze = 4, Bonus = 5,
     Cactus = 6,    // counts watering cans
     Airplane = 7,  // counts runways
     Tied = 8, PackedBox = 13, Jelly = 14, RandomCard = 15, IceGenerator = 16, Ivy = 17, CardDealer = 18, MagicBox = 19, PaintRoller = 20,
     BananaJuicer = 21, StrawberryJuicer = 22, Scarf = 23, JellyMaker = 24, Bomb = 25, Split = 26, Mailbox = 27, MagicPackedBox = 28)

// Something that players clear away in a level: a row of the table in LevelGoalKind.cpp. A level has this goal if it contains the effect,
// the card or the element of the row.
struct LevelGoalKind {
    LevelGoalsType GoalsType;
    std::string_view SpriteName;
    CardEffectType effect{};  // the effect that is counted, unless count is set
    CardEffectType thrownEffect{};    // for Generator effects: what they throw
    CardType card{};
    int (*count)(const SolitaireEngine& engine) = nullptr;
    TableElementType element{};  // the element that collects this effect, if any
    JuiceIngredientType fruit{};

    bool MatchesEffect(const CardEffectSettings& settings) const;
    bool MatchesElement(const TableElementSettings& settings) const;
    int Count(const SolitaireEngine& engine) const;

    static const LevelGoalKind& Of(LevelGoalsType type);
    // Returns the goals of a level: first the cards, then the others in the order of the level file.
    static std::vector<const LevelGoalKind*> FindAllLevelGoals(const LevelSettingsInput& level);
    // Returns a fault for the designer of the level if there are more than four goals, because players can't
    // remember more; otherwise an empty text.
    static std::string FindFault(const LevelSettingsInput& level);
};
