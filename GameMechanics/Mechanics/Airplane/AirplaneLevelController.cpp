#include "GameMechanics/Mechanics/Airplane/AirplaneLevelController.h"

#include "GameMechanics/Cards/Card.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Deal/SeedSort.h"
#include "GameMechanics/Mechanics/Airplane/AirplaneCardEffect.h"
#include "GameMechanics/Mechanics/Airplane/AirplaneEffectAction.h"
#include "GameMechanics/Mechanics/Airplane/RunwayCardEffect.h"
#include "Utility/Log.h"

#include <algorithm>

LEVEL_EFFECT(AirplaneLevelController)

AirplaneLevelController::AirplaneColorInfo& AirplaneLevelController::FindOrAddColor(AirplaneColor color) {
    for (auto& info : _colors)
        if (info.Color == color)
            return info;
    return _colors.emplace_back(AirplaneColorInfo{color, {}});
}

bool AirplaneLevelController::HasActive(AirplaneColor color) const {
    for (auto& info : _colors) {
        if (info.Color != color)
            continue;
        for (auto* plane : info.AirplaneCardEffects)
            if (plane->IsActive())
                return true;
    }
    return false;
}

int AirplaneLevelController::TotalActivePlanes() const {
    int count = 0;
    for (auto& info : _colors)
        for (auto* plane : info.AirplaneCardEffects)
            if (plane->IsActive())
                ++count;
    return count;
}

// Leaves out planes on cards, because the cards describe them.
std::string AirplaneLevelController::Describe() const {
    std::string text = "planes";
    for (auto& info : _colors)
        for (auto* plane : info.AirplaneCardEffects)
            if (!plane->HasOwnCard())
                text += Compose(' ', plane->AirplaneId, plane->IsDeactivated ? " gone" : " in the sky, ", plane->Describe());
    return text;
}

// ---- The deal

// Lists the planes and runways that the level file has put onto cards. Then creates the other planes of the level.
void AirplaneLevelController::OnTableInitialized() {
    for (auto* card : Engine.TableController.GetTableCards())
        if (auto* airplane = card->GetEffect(CardEffectType::Airplane))
            AddAirplane(static_cast<AirplaneCardEffect&>(*airplane));

    // Cards that are dealt during play can add runways. So each move searches for new ones, and each undo forgets all that were found after
    // this point, because it may have removed their cards.
    AddNewRunways();
    _runwaysAtStart = _runways.size();
    _elementsAtStart = _searchedElements;

    // Keep this order of the colours. It decides which planes move first, and saved seeds depend on it.
    for (auto* runway : _runways)
        for (auto color : runway->Colors())
            FindOrAddColor(color);

    for (auto& settings : MySettings.AirplaneSettingsList)
        AddAirplane(CreateAirplane(settings));
}

// Also finds the runways of cards that were dealt during play. A joker that has replaced a card has taken over its runway, which
// must be listed only once.
void AirplaneLevelController::AddNewRunways() {
    auto& elements = Engine.TableController.AllTableElements();
    for (; _searchedElements < elements.size(); ++_searchedElements) {
        auto* card = elements[_searchedElements]->AsCard();
        auto* runway = card ? RunwayCardEffect::Find(*card) : nullptr;
        if (runway && !_runways.Contains(runway))
            _runways.push_back(runway);
    }
}

// Forgets the runways of dealt cards, because the undo may have removed these cards. The next move searches again.
void AirplaneLevelController::OnUndoAction(BaseUndoAction&) {
    _runways.resize(_runwaysAtStart);
    _searchedElements = _elementsAtStart;
}

void AirplaneLevelController::AddAirplane(AirplaneCardEffect& airplane) {
    auto& planes = FindOrAddColor(airplane.Color()).AirplaneCardEffects;
    planes.push_back(&airplane);
    airplane.AirplaneId = ++_airplanes;
    airplane.ColorSeqId = static_cast<int32_t>(planes.size());
}

// Puts the plane onto a random free runway, or into the air if there is none.
AirplaneCardEffect& AirplaneLevelController::CreateAirplane(const AirplaneSettings& settings) {
    auto& record = Engine.Make<CardEffectSettings>(CardEffectSettings::CreateDefaultSettings(CardEffectType::Airplane));
    record.AirplaneSettings = settings;

    List<Card*, 8> freeRunways;
    for (auto* runway : _runways)
        if (runway->Accepts(settings.Color) && AirplaneEffectAction::CanLandOn(*runway->MyCard))
            freeRunways.push_back(runway->MyCard);
    auto* chosenRunway = Engine.RandomnessProvider.GetRandom(freeRunways);
    if (!chosenRunway)
        return Engine.Make<AirplaneCardEffect>(record);

    auto& card = **chosenRunway;
    auto& airplane = Engine.Make<AirplaneCardEffect>(record, card);
    card.AddEffect(&airplane);
    return airplane;
}

// ---- During play

int AirplaneLevelController::GetValidRunways(AirplaneColor color) const {
    auto isValid = [&](auto* runway) { return runway->MyCard->InTable() && runway->Accepts(color); };
    return static_cast<int>(std::count_if(_runways.begin(), _runways.end(), isValid));
}

// Adds a move for each active plane. Starts with the colours that have the fewest runways. Of each colour, planes in the air and planes
// whose card has left the table come first, then the newest ones.
void AirplaneLevelController::AddAutoCompleteActions(BaseUserAction&, List<BaseUserAction*>& actions) {
    AddNewRunways();

    struct Group {
        AirplaneColorInfo* info;
        int runways;
    };
    List<Group, 4> groups;
    for (auto& info : _colors)
        groups.push_back({&info, GetValidRunways(info.Color)});
    // Saved seeds depend on the order in which SeedSort leaves groups with the same number of runways.
    SeedSort(groups, [](const Group& a, const Group& b) { return a.runways - b.runways; });

    auto isFirst = [](const AirplaneCardEffect* a, const AirplaneCardEffect* b) {
        if (a->HasOwnCard() != b->HasOwnCard())
            return !a->HasOwnCard();
        return a->AirplaneId > b->AirplaneId;
    };
    for (auto& group : groups) {
        auto planes = group.info->AirplaneCardEffects;
        std::sort(planes.begin(), planes.end(), isFirst);
        for (auto* plane : planes)
            if (plane->IsActive())
                actions.push_back(&Engine.Make<AirplaneEffectAction>(*this, *plane));
    }
}
