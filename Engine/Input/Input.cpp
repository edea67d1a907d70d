#include "Engine/Input/Input.h"

#include "Engine/Frame/Time.h"
#include "Engine/Input/TouchHandler.h"
#include "Engine/Scene/DrawOrder.h"
#include "Engine/Scene/SceneObject.h"
#include "Utility/FunctionRef.h"
#include "Utility/Guard.h"

#include <optional>

namespace {
constexpr float DragDistance = 12;  // a finger is never quite still

struct Held {
    Touch touch;
    Ref<Graphic> touched;
    Ref<TouchHandler> pressed, dragged;
    bool isDragging = false;
};

struct State {
    bool isEnabled = true;
    std::optional<Held> held;
    uint64_t lastPress = 0;
    Vector2 lastPosition;
};
State state;

Ref<TouchHandler> FindHandler(const Ref<Graphic>& touched, FunctionRef<bool(const TouchHandler&)> takes) {
    if (!touched)
        return {};
    for (auto object = Ref<SceneObject>(touched->Object()); object; object = object->Parent())
        for (auto* component : object->Components())
            if (auto* handler = dynamic_cast<TouchHandler*>(component); handler && component->IsEnabled() && takes(*handler))
                return Ref<TouchHandler>(handler, component->GetLife());
    return {};
}

Ref<TouchHandler> FindPressed(const Ref<Graphic>& touched) {
    return FindHandler(touched, [](auto& handler) { return handler.TakesPresses(); });
}

void Tell(const Ref<TouchHandler>& handler, void (TouchHandler::*call)(const Touch&), const Touch& touch) {
    if (auto* target = handler.Find())
        Guard("touch", [&] { (target->*call)(touch); });
}

bool IsHeldBy(int id) { return state.held && state.held->touch.id == id; }
bool IsHeldByAnother(int id) { return state.held && state.held->touch.id != id; }
}  // namespace

void Input::SetEnabled(bool enabled) {
    state.isEnabled = enabled;
    if (!enabled)
        CancelAll();
}

bool Input::IsEnabled() { return state.isEnabled; }
int Input::TouchCount() { return state.held ? 1 : 0; }
uint64_t Input::LastPressFrame() { return state.lastPress; }
Vector2 Input::LastPosition() { return state.lastPosition; }

void Input::Press(int id, Vector2 position) {
    if (IsHeldByAnother(id))
        return;
    state.lastPress = Time::Frame() + 1;  // touches come before the frame that shows their effect
    state.lastPosition = position;
    if (!state.isEnabled || state.held)
        return;
    auto touched = DrawOrder::FindAt(position);
    Held held{{id, position, position, {}}, touched, FindPressed(touched), FindHandler(touched, [](auto& handler) {
                  return handler.TakesDrags();
              })};
    state.held = held;
    Tell(held.pressed, &TouchHandler::OnPress, held.touch);
}

void Input::Move(int id, Vector2 position) {
    if (IsHeldByAnother(id))
        return;
    state.lastPosition = position;
    if (!state.held)
        return;
    auto& held = state.held;
    held->touch.delta = position - held->touch.position;
    held->touch.position = position;
    if (!held->dragged)
        return;
    auto now = *held;  // callbacks may end the touch
    if (!held->isDragging) {
        if ((position - held->touch.start).Length() < DragDistance)
            return;
        held->isDragging = true;
        // A list lets those pass that want to turn the page, as long as there is one.
        auto way = position - held->touch.start;
        if (auto along = FindHandler(held->touched, [way](auto& handler) { return handler.TakesDragsAlong(way); }))
            now.dragged = held->dragged = along;
        if (held->pressed != held->dragged) {
            held->pressed = {};
            Tell(now.pressed, &TouchHandler::OnRelease, now.touch);
        }
        Tell(now.dragged, &TouchHandler::OnDragBegin, now.touch);
    }
    Tell(now.dragged, &TouchHandler::OnDrag, now.touch);
}

void Input::Release(int id, Vector2 position) {
    if (!IsHeldBy(id))
        return;
    Move(id, position);
    if (!IsHeldBy(id))
        return;
    auto held = *std::exchange(state.held, {});
    Tell(held.pressed, &TouchHandler::OnRelease, held.touch);
    if (held.isDragging)
        Tell(held.dragged, &TouchHandler::OnDragEnd, held.touch);
    if (held.pressed && FindPressed(DrawOrder::FindAt(position)) == held.pressed)
        Tell(held.pressed, &TouchHandler::OnClick, held.touch);
}

void Input::CancelAll() {
    auto held = std::exchange(state.held, {});
    if (!held)
        return;
    Tell(held->pressed, &TouchHandler::OnRelease, held->touch);
    if (held->isDragging)
        Tell(held->dragged, &TouchHandler::OnDragEnd, held->touch);
}

void Input::Tap(Vector2 position) {
    Press(0, position);
    Release(0, position);
}
