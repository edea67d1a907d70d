#include "Engine/Input/Input.h"

#include "Engine/Frame/Time.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Templates/ComponentTable.h"
#include "Utility/Guard.h"

COMPONENT(Button, Component, interactable, click)

namespace {
constexpr float DragDistance = 12;  // a finger is never quite still

struct Held {
    Touch touch;
    Ref<TouchHandler> pressed, dragged;
    bool isDragging = false;
};

struct State {
    bool isEnabled = true;
    std::vector<Held> held;
    uint64_t lastPress = 0;
    Vector2 lastPosition;
};
State state;

Ref<TouchHandler> FindHandler(const Ref<Graphic>& touched, bool (TouchHandler::*takes)() const) {
    if (!touched)
        return {};
    for (auto object = Ref<SceneObject>(touched->Object()); object; object = object->Parent())
        for (auto* component : object->Components())
            if (auto* handler = dynamic_cast<TouchHandler*>(component); handler && component->IsEnabled() && (handler->*takes)())
                return Ref<TouchHandler>(handler, component->GetLife());
    return {};
}

void Tell(const Ref<TouchHandler>& handler, void (TouchHandler::*call)(const Touch&), const Touch& touch) {
    if (auto* target = handler.Find())
        Guard("touch", [&] { (target->*call)(touch); });
}

Held* Find(int id) {
    for (auto& held : state.held)
        if (held.touch.id == id)
            return &held;
    return nullptr;
}

Held Take(int id) {
    auto held = *Find(id);
    std::erase_if(state.held, [id](auto& other) { return other.touch.id == id; });
    return held;
}
}  // namespace

void Input::SetEnabled(bool enabled) {
    state.isEnabled = enabled;
    if (!enabled)
        CancelAll();
}

bool Input::IsEnabled() { return state.isEnabled; }
int Input::TouchCount() { return static_cast<int>(state.held.size()); }
uint64_t Input::LastPressFrame() { return state.lastPress; }
Vector2 Input::LastPosition() { return state.lastPosition; }

void Input::Press(int id, Vector2 position) {
    state.lastPress = Time::Frame() + 1;  // touches come before the frame that shows their effect
    state.lastPosition = position;
    if (!state.isEnabled || Find(id))
        return;
    auto touched = DrawOrder::FindAt(position);
    Held held{
        {id, position, position, {}}, FindHandler(touched, &TouchHandler::TakesPresses), FindHandler(touched, &TouchHandler::TakesDrags)};
    state.held.push_back(held);
    Tell(held.pressed, &TouchHandler::OnPress, held.touch);
}

void Input::Move(int id, Vector2 position) {
    state.lastPosition = position;
    auto* held = Find(id);
    if (!held)
        return;
    held->touch.delta = position - held->touch.position;
    held->touch.position = position;
    if (!held->dragged)
        return;
    auto now = *held;  // callbacks may end the touch
    if (!held->isDragging) {
        if ((position - held->touch.start).Length() < DragDistance)
            return;
        held->isDragging = true;
        if (held->pressed != held->dragged) {
            held->pressed = {};
            Tell(now.pressed, &TouchHandler::OnRelease, now.touch);
        }
        Tell(now.dragged, &TouchHandler::OnDragBegin, now.touch);
    }
    Tell(now.dragged, &TouchHandler::OnDrag, now.touch);
}

void Input::Release(int id, Vector2 position) {
    if (!Find(id))
        return;
    Move(id, position);
    if (!Find(id))
        return;
    auto held = Take(id);
    Tell(held.pressed, &TouchHandler::OnRelease, held.touch);
    if (held.isDragging)
        Tell(held.dragged, &TouchHandler::OnDragEnd, held.touch);
    if (held.pressed && FindHandler(DrawOrder::FindAt(position), &TouchHandler::TakesPresses) == held.pressed)
        Tell(held.pressed, &TouchHandler::OnClick, held.touch);
}

void Input::CancelAll() {
    auto all = std::exchange(state.held, {});
    for (auto& held : all) {
        Tell(held.pressed, &TouchHandler::OnRelease, held.touch);
        if (held.isDragging)
            Tell(held.dragged, &TouchHandler::OnDragEnd, held.touch);
    }
}

void Input::Tap(Vector2 position) {
    Press(0, position);
    Release(0, position);
}

void Button::OnClick(const Touch&) {
    if (IsInteractable())
        click.Raise();
}
