#include "View/Level/Mechanics/Airplane/AirplaneLevelEffectView.h"

#include "Engine/Scene/World.h"
#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Airplane/AirplaneCardEffect.h"
#include "View/Level/Effects/EffectViewFactory.h"
#include "View/Level/LevelViewController.h"
#include "View/Level/Mechanics/Airplane/RunwayCardEffectView.h"

COMPONENT(AirplaneLevelEffectView, LevelPart)

void AirplaneLevelEffectView::Initialize(LevelViewController& level) {
    _level = level;
    _sky = level.levelTableViewController->AddLayer("Sky");
}

Ref<AirplaneCardEffectView> AirplaneLevelEffectView::FindInTheSky(const AirplaneCardEffect& airplane) const {
    for (auto& flying : _sky->FindAllInSubtree<AirplaneCardEffectView>())
        if (flying->CardEffect == &airplane)
            return flying;
    return {};
}

// Takes the plane off the card and returns it. Returns an empty Ref if the plane isn't there: the view of the card may have been created
// again, without a plane or with the next one.
Ref<AirplaneCardEffectView> AirplaneLevelEffectView::TakeFrom(CardViewRenderer& card, const AirplaneCardEffect& airplane) {
    auto plane = dynamic_cast<AirplaneCardEffectView*>(card.GetEffectView(CardEffectType::Airplane).Find());
    if (!plane || plane->CardEffect != &airplane)
        return {};
    card.RemoveEffectSilentlyEqual(*plane);
    return plane;
}

Ref<AirplaneCardEffectView> AirplaneLevelEffectView::TakeOrMake(CardViewRenderer& card, AirplaneCardEffect& airplane) {
    auto plane = TakeFrom(card, airplane);
    if (!plane) {
        plane = dynamic_cast<AirplaneCardEffectView*>(EffectViewFactory::Create(airplane, card.Object()).Find());
        if (!plane)
            return {};
        plane->Attach(airplane, card);
    }
    plane->Object().SetParent(_sky);
    return plane;
}

void AirplaneLevelEffectView::Send(AirplaneCardEffect& airplane, const Card* from, const Card* to, bool isTakenBack) {
    auto viewOf = [this](const Card* card) { return card ? _level->GetCardViewRenderer(card->Id) : Ref<CardViewRenderer>(); };
    auto start = viewOf(from), target = viewOf(to);
    const Vector3 outside{-200, World::Get().ScreenSize().y + 300};
    auto plane = FindInTheSky(airplane);
    std::vector<Vector3> points;
    if (!plane) {
        if (!start && !target)
            return;
        plane = TakeOrMake(start ? *start : *target, airplane);
        if (!plane)
            return;
        if (!start)
            plane->Object().SetPosition(outside);
        else if (target && !isTakenBack)
            points = RunwayCardEffectView::Find(*start)->PathTo(*RunwayCardEffectView::Find(*target));
    } else if (auto second = start ? TakeFrom(*start, airplane) : Ref<AirplaneCardEffectView>()) {
        // The view of the card was created again, with a second view of the plane, before the first one had landed.
        second->Object().Destroy();
    }
    if (!target)
        return plane->FlyTo({}, {outside}, 0, 1);
    if (points.empty())
        points = RunwayCardEffectView::Find(*target)->Landing();
    plane->FlyTo(target, std::move(points), isTakenBack ? 0 : 0.3f, isTakenBack ? 0.6f : 2.5f);
}
