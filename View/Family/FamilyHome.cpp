#include "View/Family/FamilyHome.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Features/Family/FamilyModel.h"
#include "View/Family/FamilyCharacterRenderer.h"
#include "View/Family/FamilyPopup.h"

COMPONENT(FamilyBtnController, Component, OnClick)
COMPONENT(FamilyQuestOverlayController, Component, startPosition, endPosition, overlayRenderer)

void FamilyBtnController::OnClick() { FamilyPopup::Show(); }

// At home after a level, shows each member of the family whose quest was completed in it: the card of the member slides in, waits and
// slides out.
Routine FamilyQuestOverlayController::StartAnimation() {
    auto& family = FamilyModel::Instance();
    auto completedCharacters = std::move(family.LastLevelCompleted);
    family.LastLevelCompleted.clear();  // show each member only once
    if (completedCharacters.empty())
        co_return;

    co_await Seconds(1);
    auto card = SceneObject::FromTemplate(overlayRenderer, Object());
    for (auto id : completedCharacters) {
        auto* character = family.Find(id);
        if (!character || !character->CanClaim())
            continue;

        card->Get<FamilyCharacterRenderer>()->SetData(id);
        card->SetPosition(startPosition->Position());
        co_await Tween::Move(card, endPosition->Position(), 0.6f);
        co_await Seconds(0.6);
        co_await Tween::Move(card, startPosition->Position(), 0.6f);
    }
    card->Destroy();
}
