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

Ref<AirplaneCardEffectView> AirplaneLevelEffectView::FindFlyingPlane(const AirplaneCardEffect& airplane) const {
    for (auto& plane : _sky->FindAllInSubtree<AirplaneCardEffectView>())
        if (plane->CardEffect == &airplane)
            return plane;
    return {};
}

// Takes the plane off the card and returns it. Returns an empty Ref if the plane isn't there: the view of the card may have been created
// again, without a plane or with the next one.
Ref<AirplaneCardEffectView> AirplaneLevelEffectView::DetachPlane(CardViewRenderer& card, const AirplaneCardEffect& airplane) {
    auto plane = dynamic_cast<AirplaneCardEffectView*>(card.GetEffectView(CardEffectType::Airplane).Find());
    if (!plane || plane->CardEffect != &airplane)
        return {};
    card.RemoveEffectSilentlyEqual(*plane);
    return plane;
}

// Returns a view of the plane that can fly freely above the table. Takes it off the card, or creates it where the card lies.
Ref<AirplaneCardEffectView> AirplaneLevelEffectView::DetachOrCreatePlane(CardViewRenderer& card, AirplaneCardEffect& airplane) {
    auto plane = DetachPlane(card, airplane);
    if (!plane) {
        plane = dynamic_cast<AirplaneCardEffectView*>(EffectViewFactory::Create(airplane, card.Object()).Find());
        if (!plane)
            return {};
        plane->Attach(airplane, card);
    }
    plane->Object().SetParent(_sky);
    return plane;
}

Ref<CardViewRenderer> AirplaneLevelEffectView::FindCardView(const Card* card) const {
    return card ? _level->GetCardViewRenderer(card->Id) : Ref<CardViewRenderer>();
}

// Lets a plane fly from one card to another. `from` is null if it comes from outside the screen, `to` if it leaves the screen. The player
// goes on playing meanwhile, so the plane may still be in the air from its previous flight. Then it changes its direction there.
void AirplaneLevelEffectView::Send(AirplaneCardEffect& airplane, const Card* from, const Card* to, bool isTakenBack) {
    auto startCard = FindCardView(from);
    auto targetCard = FindCardView(to);
    const Vector3 outsideScreen{-200, World::Get().ScreenSize().y + 300};

    auto plane = FindFlyingPlane(airplane);
    bool isAlreadyFlying = static_cast<bool>(plane);
    if (!isAlreadyFlying) {
        if (!startCard && !targetCard)
            return;
        auto& cardWithPlane = startCard ? *startCard : *targetCard;
        plane = DetachOrCreatePlane(cardWithPlane, airplane);
        if (!plane)
            return;
        if (!startCard)
            plane->Object().SetPosition(outsideScreen);
    } else if (startCard) {
        // The view of the card may have been created again before the plane had landed. Then the card has a second view of the plane.
        if (auto secondView = DetachPlane(*startCard, airplane))
            secondView->Object().Destroy();
    }

    if (!targetCard) {
        plane->FlyTo({}, {outsideScreen}, 0, 1);
        return;
    }

    // A card with a plane always has a runway, too. A plane that takes off there first flies along the runway. In all other cases, also for
    // an undo, it flies straight to the point where the landing begins.
    auto targetRunway = RunwayCardEffectView::Find(*targetCard);
    bool takesOffFromRunway = !isAlreadyFlying && startCard && !isTakenBack;
    std::vector<Vector3> path;
    if (takesOffFromRunway)
        path = RunwayCardEffectView::Find(*startCard)->PathTo(*targetRunway);
    if (path.empty())
        path = targetRunway->Landing();
    float delay = isTakenBack ? 0 : 0.3f;
    float duration = isTakenBack ? 0.6f : 2.5f;  // an undo is shown faster
    plane->FlyTo(targetCard, std::move(path), delay, duration);
}
