#include "View/LevelEditor/NewElements.h"

#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Data/CardSettingsInfo.h"
#include "Utility/Json.h"
#include "Utility/RecordTypes.h"

namespace {
struct Choice {
    const char* name;
    bool liesBelow;
    const char* records;
};
constexpr Choice Choices[] = {
    {"Card", false, R"([{"ElementType": "Card"}])"},
    {"Cloud and yarn", false,
     R"([{"ElementType": "SemaphoreCloud", "Id": 1, "Size": [360, 300]},
         {"ElementType": "Semaphore", "CloudsId": 1, "Conditions": [{"CardFilter": {"FilterType": "Color", "TargetColor": "Red"}}]}])"},
    {"Carpet", false,
     R"([{"ElementType": "RedCarpet", "Size": [258, 150], "leftPadding": 28, "rightPadding": 28, "scale": [1.5, 1.5, 1],
          "Conditions": [{"CardFilter": {"FilterType": "Color", "TargetColor": "Red"}}, {"CardFilter": {"FilterType": "Color", "TargetColor": "Black"}}]}])"},
    {"Blinds", false,
     R"([{"ElementType": "WindowBlinds", "Size": [280, 200],
          "CycleSettings": {"StartOpen": true, "OpenDuration": 3, "CloseDuration": 2, "InitialCounter": 3}}])"},
    {"Ice sheet", false, R"([{"ElementType": "IceArea", "Size": [280, 200], "LayerCount": 2}])"},
    {"Juicer", false, R"([{"ElementType": "Juicer", "Size": [107, 289], "IngredientType": "Banana", "Amount": 3, "isRandom": true}])"},
    {"Mailbox", false, R"([{"ElementType": "Mailbox", "Size": [150, 200], "Amount": 3}])"},
    {"Hedge", true, R"([{"ElementType": "Bush", "Size": [360, 260]}])"},
    {"Box with a lid", true, R"([{"ElementType": "Slider", "Size": [280, 210], "LeftPosition": [-70, 0], "RightPosition": [70, 0]}])"},
    {"Cutting board", true, R"([{"ElementType": "CuttingBoard", "Size": [440, 440], "ShuffleCounter": 3}])"},
    {"Spice mat", true, R"([{"ElementType": "MagicArea", "Size": [440, 440], "counter": 3}])"},
    {"Dough", true, R"([{"ElementType": "Dough", "Size": [440, 560]}])"},
    {"Card dealer", false,
     R"([{"ElementType": "MegaDealer", "NumCards": 1, "Turns": 2, "spawnRects": [{"y": 200, "width": 300, "height": 100}]}])"},
    {"Belt", true, R"([{"ElementType": "DirectionalScroll", "Size": [170, 700], "RayCastSize": [170, 700], "BottomPosition": [0, -350]}])"},
    {"Factory", true,
     R"([{"ElementType": "Factory", "Size": [170, 700], "RayCastSize": [170, 700], "BottomPosition": [0, -350],
          "ModulePosition": [0, -50], "ModuleSize": [170, 130], "ProductSettings": {"EffectType": "Freeze"}}])"},
    {"Luggage track", true,
     R"([{"ElementType": "LuggageTrack", "Size": [583, 250], "MovementParts": 8, "RayCastSize": [1440, 250], "RayCastPosition": [90, 0]}])"},
};

constexpr const char* NewCrate =
    R"({"BoxEffectSettings": {"StartOpen": true, "OpenDuration": 3, "CloseDuration": 2, "InitialCounter": 3}})";
constexpr const char* RedOpens = R"({"CardFiltersList": {"CardFilters": [{"FilterType": "Color", "TargetColor": "Red"}]}})";

// Effects that can't be played with their default settings, and the settings that they get when the user has just chosen them.
struct FirstSettings {
    CardEffectType type;
    const char* record;
};
constexpr FirstSettings FirstSettingsOfEffects[] = {
    {CardEffectType::Box, NewCrate},
    {CardEffectType::MagicBox, NewCrate},
    {CardEffectType::PaperMerge, NewCrate},
    {CardEffectType::PackedBox, NewCrate},
    {CardEffectType::PackedBox, RedOpens},
    {CardEffectType::MagicPackedBox, NewCrate},
    {CardEffectType::MagicPackedBox, RedOpens},
    {CardEffectType::Jelly, RedOpens},
    {CardEffectType::Tied, RedOpens},
    {CardEffectType::Oyster, RedOpens},
    {CardEffectType::Oyster, R"({"Parameter": 6})"},
    {CardEffectType::Runway, R"({"AirplaneColorsList": {"AirplaneColors": ["Red"]}})"},
    {CardEffectType::Generator, R"({"GeneratorSettings": {"EffectType": "Freeze", "Counter": 3, "MaxTargets": 2, "BlockerLayer": 1}})"},
};
constexpr const char* NewCardDealer =  // these settings belong to the card, not to the effect
    R"({"cards": [{"ElementType": "Card"}, {"ElementType": "Card"}], "spawnRects": [{"width": 600, "height": 650}]})";
}  // namespace

std::vector<std::string> NewElements::Names() {
    std::vector<std::string> names;
    for (auto& choice : Choices)
        names.emplace_back(choice.name);
    return names;
}

bool NewElements::LiesBelow(size_t choice) { return Choices[choice].liesBelow; }

TableLayout::Table NewElements::Make(size_t choice) {
    TableLayout::Table made;
    FromJson(Json::Parse(Choices[choice].records), made, {.refuseUnknown = true});
    return made;
}

// Adds settings to the effects that the user has just put on a card, so that they can be played at once. For example, the effect
// CardDealer, which deals new cards, gets two cards to deal.
void NewElements::Complete(CardSettingsInfo& card) {
    for (auto& effect : card.EffectsList) {
        bool isNew = SameRecords(effect, CardEffectSettings::CreateDefaultSettings(effect.EffectType));
        for (auto& [type, record] : FirstSettingsOfEffects)
            if (isNew && type == effect.EffectType)
                FromJson(Json::Parse(record), effect, {.refuseUnknown = true});

        if (effect.EffectType == CardEffectType::CardDealer && !card.CardDealerOptions)
            FromJson(Json::Parse(NewCardDealer), card.CardDealerOptions, {.refuseUnknown = true});
    }
}
