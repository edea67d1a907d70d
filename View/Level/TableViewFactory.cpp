#include "View/Level/TableViewFactory.h"

#include "GameMechanics/TableElements/Dough.h"
#include "View/Level/Mechanics/Dough/DoughViewRenderer.h"
#include "View/Level/LevelViewController.h"

namespace {
// The elements that aren't cards, each with the function that makes its view.
Ref<TableViewRenderer> CreateElement(TableElement& element, Ref<SceneObject> parent) {
    switch (element.Type()) {
    case TableElementType::Dough: return DoughViewRenderer::Create(static_cast<Dough&>(element), parent);
    default: return {};
    }
}
}  // namespace

Ref<CardViewRenderer> TableViewFactory::CreateCard(Card& card, Ref<SceneObject> parent) {
    auto view = SceneObject::FromTemplate(Compose("Cards/", NameOf(card.CardType()), "CardViewRenderer"), parent)->Get<CardViewRenderer>();
    view->Data = &card;
    view->Object().SetName(Compose("CardViewRenderer_", card.Id));
    return view;
}

Ref<TableViewRenderer> TableViewFactory::Create(LevelViewController& level, TableElement& element, Ref<SceneObject> parent) {
    Ref<TableViewRenderer> view;
    if (auto* card = element.AsCard())
        view = CreateCard(*card, parent);
    else
        view = CreateElement(element, parent);
    if (!view) {
        LogError("Failed to create table element");
        return {};
    }
    view->SetOwner(parent);
    view->ViewController = level;
    return view;
}
