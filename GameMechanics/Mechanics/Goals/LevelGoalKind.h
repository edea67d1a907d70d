#pragma once

#include "GameMechanics/Data/CardSettingsInfo.h"

class SolitaireEngine;

ENUM(LevelGoalsType, int32_t, Card, CounterEffect, BoxEffect, Freeze, Bonus,
     Cactus,    // counts watering cans
     Airplane,  // counts runways
     Tied, PackedBox, Jelly, RandomCard, IceGenerator, Ivy, CardDealer, MagicBox, PaintRoller, BananaJuicer, StrawberryJuicer, Scarf,
     JellyMaker, Bomb, Split, Mailbox, MagicPackedBox)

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
