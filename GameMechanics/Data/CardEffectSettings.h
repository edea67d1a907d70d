#pragma once

#include "GameMechanics/Data/CardFilter.h"
#include "Utility/RecordTypes.h"

#include <algorithm>

struct CardSettingsInfo;
struct LevelSettingsInput;

ENUM(CardEffectType, int32_t, Freeze = 1, Bomb, Box, Counter, Runway, Airplane, ScrollHiddenEffect, SemaphoreCloudHiddenEffect, Tied, Hint,
     Jelly, PackedBox, RopePoint, RandomEffect, WindowBlinds, PaperMerge, Oyster, JuiceIngredient, Generator, MagicBox,
     DirectionalScrollHiddenEffect, CardDealer, LuggageTrack, BushEffect, SliderBoxEffect, PaintRoller, Scarf, IceAreaCardEffect, Split,
     MailBoxIngredient, MagicPackedBox)

// These come with an element of the table; in the list of a card they mean nothing.
constexpr bool IsMadeByElement(CardEffectType type) {
    switch (type) {
    case CardEffectType::WindowBlinds:
    case CardEffectType::LuggageTrack:
    case CardEffectType::BushEffect:
    case CardEffectType::SliderBoxEffect:
    case CardEffectType::IceAreaCardEffect:
    case CardEffectType::MailBoxIngredient: return true;
    default: return false;
    }
}

struct BoxEffectSettings {
    bool RandomStartOpen = false, StartOpen = false;
    int32_t OpenDuration = 1, CloseDuration = 1;
    int32_t InitialCounter = 0;  // 0: begins with the duration of its first state
    RECORD(BoxEffectSettings, RandomStartOpen, StartOpen, OpenDuration, CloseDuration, InitialCounter)
};

ENUM(AirplaneColor, int32_t, Red, Purple, Green, Yellow)

struct AirplaneSettings {
    int32_t WaitCounter = 3;
    AirplaneColor Color = AirplaneColor::Red;
    RECORD(AirplaneSettings, WaitCounter, Color)
};

struct AirplaneColorsList {
    std::vector<AirplaneColor> AirplaneColors;
    RECORD(AirplaneColorsList, AirplaneColors)

    bool Takes(AirplaneColor color) const { return std::find(AirplaneColors.begin(), AirplaneColors.end(), color) != AirplaneColors.end(); }
};

ENUM(RopePointPosition, int32_t, LowerCenter = 1, UpperCenter, UpperLeft, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft,
     LowerRight)

ENUM(JuiceIngredientType, int32_t, Banana = 1, Strawberry)

ENUM(MailBoxIngredientType, int32_t, Mail = 1)

// Which effect a maker throws onto other cards, and how often.
struct GeneratorSettings {
    int32_t MaxTargets = 3;  // at once
    int32_t Counter = 0;     // moves until the next time
    CardEffectType EffectType = static_cast<CardEffectType>(0);  // ice or jelly
    int32_t BlockerLayer = 0;
    CardColor TargetColor = static_cast<CardColor>(0);  // that melts the jelly
    bool isRandomColor = false;
    RECORD(GeneratorSettings, MaxTargets, Counter, EffectType, BlockerLayer, TargetColor, isRandomColor)
};

// One effect of a card in a level file. Which members count depends on the type.
struct CardEffectSettings {
    CardEffectType EffectType = static_cast<CardEffectType>(0);
    int32_t Parameter = 1;  // layers, moves: by type
    std::optional<::BoxEffectSettings> BoxEffectSettings;
    bool Increment = false;  // a counter steps up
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
    bool isVertical = false;  // how a card is split
    ::MailBoxIngredientType MailBoxIngredientType = ::MailBoxIngredientType::Mail;
    RECORD(CardEffectSettings, EffectType, Parameter, BoxEffectSettings, Increment, IsRandomCounter, CounterValue, CardFiltersList,
           isRandomColor, RandomCardFilterType, RopeOwners, RopePointPosition, JuiceIngredientType, GeneratorSettings, AirplaneSettings,
           AirplaneColorsList, isVertical, MailBoxIngredientType)

    static CardEffectSettings CreateDefaultSettings(CardEffectType type);
    std::string Validation(const LevelSettingsInput& level, const CardSettingsInfo& owner) const;
    void OnLevelSave();  // by the level editor
};
