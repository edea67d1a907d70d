#pragma once

#include "GameMechanics/Data/CardFilter.h"
#include "Utility/Contains.h"
#include "Utility/RecordTypes.h"

struct CardSettingsInfo;
struct LevelSettingsInput;

enum class CardEffectType : int32_t;

// How a box or window blinds open and close by themselves. Durations are numbers of moves.
struct BoxEffectSettings {
    bool RandomStartOpen = false, StartOpen = false;
    int32_t OpenDuration = 1, CloseDuration = 1;
    int32_t InitialCounter = 0;  // 0: the duration of the first state
    RECORD(BoxEffectSettings, RandomStartOpen, StartOpen, OpenDuration, CloseDuration, InitialCounter)
};

// Level files contain the numbers: never change one.
ENUM(AirplaneColor, int32_t, Red = 0, Purple = 1, Green = 2, Yellow = 3)

struct AirplaneSettings {
    int32_t WaitCounter = 3;
    AirplaneColor Color = AirplaneColor::Red;
    RECORD(AirplaneSettings, WaitCounter, Color)
};

struct AirplaneColorsList {
    std::vector<AirplaneColor> AirplaneColors;
    RECORD(AirplaneColorsList, AirplaneColors)

    bool Accepts(AirplaneColor color) const { return Contains(AirplaneColors, color); }
};

// Level files contain the numbers: never change one.
ENUM(RopePointPosition, int32_t, LowerCenter = 1, UpperCenter = 2, UpperLeft = 3, UpperRight = 4, MiddleLeft = 5, MiddleCenter = 6,
     MiddleRight = 7, LowerLeft = 8, LowerRight = 9)

// Level files contain the numbers: never change one.
ENUM(JuiceIngredientType, int32_t, Banana = 1, Strawberry = 2)

// Level files contain the numbers: never change one.
ENUM(MailBoxIngredientType, int32_t, Mail = 1)

// Settings of a generator: which effect it puts onto other cards, and when.
struct GeneratorSettings {
    int32_t MaxTargets = 3;  // the most cards that get the effect
    int32_t Counter = 0;     // for Freeze: moves until the ice is thrown. Jelly is thrown when the card is played
    CardEffectType EffectType{};  // Freeze (ice) or Jelly
    int32_t BlockerLayer = 0;
    CardColor TargetColor = static_cast<CardColor>(0);  // the jelly is removed with cards of this colour
    bool isRandomColor = false;
    RECORD_IN_SOURCE
};

// A card effect in a level file. EffectType decides which of the other members are used.
struct CardEffectSettings {
    CardEffectType EffectType{};
    int32_t Parameter = 1;  // number of layers or moves, depending on the type
    std::optional<::BoxEffectSettings> BoxEffectSettings;
    bool Increment = false;  // for Counter: the card's rank goes up, not down
    bool IsRandomCounter = false;
    int32_t CounterValue = 1;
    ::CardFiltersList CardFiltersList;
    bool isRandomColor = false;
    ::RandomCardFilterType RandomCardFilterType = ::RandomCardFilterType::RandomColor;
    std::vector<int32_t> RopeOwners;
    ::RopePointPosition RopePointPosition = ::RopePointPosition::LowerCenter;
    ::JuiceIngredientType JuiceIngredientType = ::JuiceIngredientType::Banana;
    std::optional<::GeneratorSettings> GeneratorSettings;
    std::optional<::AirplaneSettings> AirplaneSettings;
    std::optional<::AirplaneColorsList> AirplaneColorsList;
    bool isVertical = false;  // for Split: the new cards appear above and below the old one, not beside it
    ::MailBoxIngredientType MailBoxIngredientType = ::MailBoxIngredientType::Mail;
    RECORD_IN_SOURCE

    static CardEffectSettings CreateDefaultSettings(CardEffectType type);
    std::string Validation(const LevelSettingsInput& level, const CardSettingsInfo& owner) const;
    void OnLevelSave();  // called by the level editor
};
