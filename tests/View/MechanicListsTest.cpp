#include "GameMechanics/CardEffects/CardEffectFactory.h"
#include "GameMechanics/Cards/CardFactory.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Data/LevelSettings.h"
#include "GameMechanics/TableElements/TableElementFactory.h"
#include "LevelFiles.h"
#include "Settings/GameplaySettings.h"
#include "Utility/Contains.h"
#include "View/LevelEditor/NewElements.h"
#include "View/Tutorials/FirstMeetings.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace {
constexpr std::string_view SmallLevels = "tests/View/Levels", EditorElements = "View/LevelEditor/NewElements.cpp",
                           Explanations = "View/Tutorials/FirstMeetings.cpp", CopterWeights = "GameplaySettings.json";

// Mechanics that a list leaves out on purpose.
struct Exception {
    std::string_view list, mechanic, reason;
};
constexpr std::string_view FromPlayer = "players bring it to a level", ActsByItself = "acts by itself, so players see what it does",
                           ActsOnTap = "players see what it does when they tap it";
constexpr Exception Exceptions[] = {
    {SmallLevels, "Wildcard", "tests add wildcards to any level"},
    {SmallLevels, "RandomEffect", "comes with a card of the type Random"},
    {SmallLevels, "BalloonPowerUp", FromPlayer},
    {SmallLevels, "MagnetPowerUp", FromPlayer},
    {SmallLevels, "ZeppelinPowerUp", FromPlayer},

    {EditorElements, "Rope", "the editor has a button that ties cards"},

    {Explanations, "Card", "there is an explanation for each kind of card"},
    {Explanations, "Regular", "LevelToolTutorials explains how to play"},
    {Explanations, "Wildcard", "LevelToolTutorials explains it"},
    {Explanations, "BalloonPowerUp", "StartLevelPopup explains it"},
    {Explanations, "MagnetPowerUp", "StartLevelPopup explains it"},
    {Explanations, "ZeppelinPowerUp", "StartLevelPopup explains it"},
    {Explanations, "Joker", "there are two explanations, for a colour and for a suit"},
    {Explanations, "Generator", "there are two explanations, for ice and for jelly"},
    {Explanations, "Random", "RandomEffect is explained"},
    {Explanations, "Runway", "Airplane is explained"},
    {Explanations, "JuiceIngredient", "Juicer is explained"},
    {Explanations, "SemaphoreCloud", "Semaphore is explained"},
    {Explanations, "SemaphoreCloudHiddenEffect", "Semaphore is explained"},
    {Explanations, "ExtraCards", ActsByItself},
    {Explanations, "PropellerCard", ActsByItself},
    {Explanations, "ZeppelinCard", ActsByItself},
    {Explanations, "FanCard", ActsByItself},
    {Explanations, "LuggageTrack", ActsByItself},
    {Explanations, "CuttingBoard", ActsByItself},
    {Explanations, "DoubleJoker", ActsOnTap},
    {Explanations, "PaperMerge", ActsOnTap},
};

using Names = std::vector<std::string_view>;

// Returns the names of all types that are registered, for example with CARD_TYPE.
template <class Type>
Names FindRegistered(bool (*isRegistered)(Type)) {
    Names registered;
    for (auto& [number, name] : GetEnumNames(Type()))
        if (isRegistered(static_cast<Type>(number)))
            registered.push_back(name);
    return registered;
}

// Returns a line for each mechanic that the list should contain but doesn't.
std::string FindMissing(std::string_view list, const Names& contained, std::initializer_list<Names> wanted) {
    std::string missing;
    for (auto& names : wanted)
        for (auto name : names) {
            bool isException = std::ranges::any_of(Exceptions, [&](auto& left) { return left.list == list && left.mechanic == name; });
            if (!isException && !Contains(contained, name))
                missing += Compose(list, " lacks ", name, "\n");
        }
    return missing;
}

Names FindInSmallLevels() {
    Names found;
    for (auto& name : LevelFiles::Small()) {
        auto level = LevelSettings::Read(LevelFiles::Read(name));
        for (auto& element : level.Input.Board.allTableObjects) {
            found.push_back(NameOf(element->ElementType));
            if (element->ElementType != TableElementType::Card)
                continue;
            auto& card = static_cast<const CardSettingsInfo&>(*element);
            found.push_back(NameOf(card.CardType));
            for (auto& effect : card.EffectsList)
                found.push_back(NameOf(effect.EffectType));
        }
    }
    return found;
}

Names FindInEditor() {
    Names found;
    for (size_t choice = 0; choice < NewElements::Names().size(); ++choice)
        for (auto& element : NewElements::Make(choice))
            found.push_back(NameOf(element->ElementType));
    return found;
}

Names FindExplained() {
    Names found;
    auto addName = [&](auto subject) {
        if constexpr (HasEnumNames<decltype(subject)>)
            found.push_back(NameOf(subject));
    };
    for (auto& explanation : ElementExplanation::All())
        std::visit(addName, explanation.Subject);
    return found;
}

Names FindWithCopterWeight() {
    Names found;
    for (auto& weight : GameplaySettings::Instance().CardEffectPropellerWeights)
        found.push_back(NameOf(weight.EffectType));
    for (auto& weight : GameplaySettings::Instance().CardTypePropellerWeights)
        found.push_back(NameOf(weight.CardType));
    return found;
}
}  // namespace

// Finds the lists that a developer has forgotten when adding a mechanic. If a list doesn't need it, add it to Exceptions.
TEST(Mechanics, AreInAllTheirLists) {
    auto cards = FindRegistered(&CardFactory::HasKind), effects = FindRegistered(&CardEffectFactory::HasKind),
         elements = FindRegistered(&TableElementFactory::HasKind);
    EXPECT_EQ(FindMissing(SmallLevels, FindInSmallLevels(), {cards, effects, elements}), "");
    EXPECT_EQ(FindMissing(EditorElements, FindInEditor(), {elements}), "");
    EXPECT_EQ(FindMissing(Explanations, FindExplained(), {cards, effects, elements}), "");
    EXPECT_EQ(FindMissing(CopterWeights, FindWithCopterWeight(), {cards, effects}), "");
}
