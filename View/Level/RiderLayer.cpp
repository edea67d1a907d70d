#include "View/Level/RiderLayer.h"

#include "View/Level/LevelViewController.h"

#include <algorithm>

void RiderLayer::Fill(LevelViewController& level, const Carrier& carrier) {
    _carrier = &carrier;
    _layer = level.levelTableViewController->AddLayer("Riders");
    for (auto* rider : carrier.AllElements)
        if (auto view = level.GetTableViewRenderer(rider->Id))
            Add(*view);
}

// Puts the view of a card, or of another element, onto the belt that carries it, at the element's place in the drawing order.
void RiderLayer::Add(TableViewRenderer& view) {
    auto* element = view.GetData();
    if (!_carrier || !_carrier->AllElements.Contains(element))
        return;
    bool isAlreadyHere = std::any_of(_riders.begin(), _riders.end(), [&](auto& rider) { return rider.element == element; });
    if (isAlreadyHere)
        return;

    // Insert the rider directly below the first one that must be drawn above it.
    auto above = std::find_if(_riders.begin(), _riders.end(), [&](auto& rider) { return rider.element->CardIndex > element->CardIndex; });
    auto holder = SceneObject::Create("Rider", _layer);
    holder->SetSize({});
    holder->SetSiblingIndex(static_cast<int>(above - _riders.begin()));
    holder->SetLocalPosition(_carrier->ShiftOf(*element));
    _riders.insert(above, {element, holder});

    view.SetOwner(holder);
    view.Object().SetParent(holder, Keep::LocalPose);
}

void RiderLayer::RestoreDrawingOrder() {
    for (size_t i = 0; i < _riders.size(); ++i)
        _riders[i].holder->SetSiblingIndex(static_cast<int>(i));
}

void RiderLayer::SlideTo(Vector3 shift, float duration, float delay) {
    for (auto& rider : _riders) {
        Tween::KillAll(*rider.holder);
        Tween::LocalMove(rider.holder, shift, duration).Ease(Ease::OutSine).Delay(delay);
    }
}
