#include "View/Level/Mechanics/Airplane/AirplaneLevelEffectView.h"

#include "Engine/Scene/World.h"
#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Mechanics/Airplane/AirplaneCardEffect.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Airplane/RunwayCardEffectView.h"

COMPONENT(AirplaneLevelEffectView, LevelPart)

void AirplaneLevelEffectView::Initialize(LevelViewController& level) {
    _level = level;
    _sky = level.levelTableViewController->AddLayer("Sky");
}

Ref<AirplaneCardEffectView> AirplaneLevelEffectView::FindInTheSky(const AirplaneCardEffect& airplane) const {
    for (auto& flying : _sky->FindAllBelow<AirplaneCardEffectView>())
        if (flying->CardEffect == &airplane)
            return flying;
    return {};
}

void AirplaneLevelEffectView::Send(AirplaneCardEffect& airplane, const Card* from, const Card* to, bool isTakenBack) {
    auto viewOf = [this](const Card* card) { return card ? _level->GetCardViewRenderer(card->Id) : Ref<CardViewRenderer>(); };
    auto start = viewOf(from), target = viewOf(to);
    const Vector3 outside{-200, World::Get().ScreenSize().y + 300};
    auto plane = FindInTheSky(airplane);
    std::vector<Vector3> points;
    if (!plane) {
        bool isOnCard = start && start->GetEffectView(CardEffectType::Airplane);
        auto card = isOnCard ? start : target;
        if (!card)
            return;
        if (!card->GetEffectView(CardEffectType::Airplane))
            card->AddEffect(airplane);
        plane = dynamic_cast<AirplaneCardEffectView*>(card->GetEffectView(CardEffectType::Airplane).Find());
        if (!plane)
            return;
        card->RemoveEffectSilentlyEqual(*plane);
        plane->Object().SetParent(_sky);
        if (!isOnCard)
            plane->Object().SetPosition(outside);
        else if (target && !isTakenBack)
            points = RunwayCardEffectView::Find(*start)->PathTo(*RunwayCardEffectView::Find(*target));
    }
    if (!target)
        return plane->FlyTo({}, {outside}, 0, 1);
    if (points.empty())
        points = RunwayCardEffectView::Find(*target)->Landing();
    plane->FlyTo(target, std::move(points), isTakenBack ? 0 : 0.3f, isTakenBack ? 0.6f : 2.5f);
}
