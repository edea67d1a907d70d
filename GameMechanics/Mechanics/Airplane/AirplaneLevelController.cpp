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

AirplaneLevelController::AirplaneColorInfo& AirplaneLevelController::InfoOf(AirplaneColor color) {
    for (auto& info : _colors)
        if (info.Color == color)
            return info;
    return _colors.emplace_back(AirplaneColorInfo{color, {}});
}

bool AirplaneLevelController::HasActive(AirplaneColor color) const {
    for (auto& info : _colors)
        if (info.Color == color)
            return std::any_of(info.AirplaneCardEffects.begin(), info.AirplaneCardEffects.end(),
                               [](auto* plane) { return plane->IsActive(); });
    return false;
}

int AirplaneLevelController::TotalActivePlanes() const {
    int count = 0;
    for (auto& info : _colors)
        for (auto* plane : info.AirplaneCardEffects)
            count += plane->IsActive();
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

void AirplaneLevelController::OnTableInitialized() {
    for (auto* card : Engine.TableController.GetTableCards())
        if (auto* airplane = card->GetEffect(CardEffectType::Airplane))
            AddAirplane(static_cast<AirplaneCardEffect&>(*airplane));
    FindNewRunways();
    _runwaysAtStart = _runways.size();
    _elementsAtStart = _known;
    for (auto* runway : _runways)
        for (auto color : runway->Colors())
            InfoOf(color);
    for (auto& settings : MySettings.AirplaneSettingsList)
        AddAirplane(MakeAirplane(settings));
}

// Also finds the runways of cards that were dealt during play. A joker that has replaced a card has taken over its runway, which
// must be listed only once.
void AirplaneLevelController::FindNewRunways() {
    auto& elements = Engine.TableController.AllTableElements();
    for (; _known < elements.size(); ++_known)
        if (auto* card = elements[_known]->AsCard())
            if (auto* runway = RunwayCardEffect::Find(*card); runway && !_runways.Contains(runway))
                _runways.push_back(runway);
}

// Forgets the runways of dealt cards, because the undo may have removed these cards. The next move searches again.
void AirplaneLevelController::OnUndoAction(BaseUndoAction&) {
    _runways.resize(_runwaysAtStart);
    _known = _elementsAtStart;
}

void AirplaneLevelController::AddAirplane(AirplaneCardEffect& airplane) {
    auto& planes = InfoOf(airplane.Color()).AirplaneCardEffects;
    planes.push_back(&airplane);
    airplane.AirplaneId = ++_airplanes;
    airplane.ColorSeqId = static_cast<int32_t>(planes.size());
}

// Puts the plane onto a random free runway, or into the air if there is none.
AirplaneCardEffect& AirplaneLevelController::MakeAirplane(const AirplaneSettings& settings) {
    auto& record = Engine.Make<CardEffectSettings>(CardEffectSettings::CreateDefaultSettings(CardEffectType::Airplane));
    record.AirplaneSettings = settings;
    List<Card*, 8> free;
    for (auto* runway : _runways)
        if (runway->Takes(settings.Color) && AirplaneEffectAction::CanLandOn(*runway->MyCard))
            free.push_back(runway->MyCard);
    auto* chosen = Engine.RandomnessProvider.GetRandom(free);
    if (!chosen)
        return Engine.Make<AirplaneCardEffect>(record);
    auto& airplane = Engine.Make<AirplaneCardEffect>(record, **chosen);
    (*chosen)->AddEffect(&airplane);
    return airplane;
}

// ---- During play

int AirplaneLevelController::GetValidRunways(AirplaneColor color) const {
    return static_cast<int>(
        std::count_if(_runways.begin(), _runways.end(), [&](auto* runway) { return runway->MyCard->InTable() && runway->Takes(color); }));
}

// Adds a move for each active plane. Starts with the colours that have the fewest runways. Of each colour, planes without a runway come
// first, then the newest ones.
void AirplaneLevelController::AddAutoCompleteActions(BaseUserAction&, List<BaseUserAction*>& actions) {
    FindNewRunways();
    struct Group {
        AirplaneColorInfo* info;
        int runways;
    };
    List<Group, 4> groups;
    for (auto& info : _colors)
        groups.push_back({&info, GetValidRunways(info.Color)});
    SeedSort(groups, [](const Group& a, const Group& b) { return a.runways - b.runways; });
    for (auto& group : groups) {
        auto planes = group.info->AirplaneCardEffects;
        std::sort(planes.begin(), planes.end(),
                  [](auto* a, auto* b) { return a->HasOwnCard() != b->HasOwnCard() ? !a->HasOwnCard() : a->AirplaneId > b->AirplaneId; });
        for (auto* plane : planes)
            if (plane->IsActive())
                actions.push_back(&Engine.Make<AirplaneEffectAction>(*this, *plane));
    }
}
