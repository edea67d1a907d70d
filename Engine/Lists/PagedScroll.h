#pragma once

#include "Engine/Input/TouchHandler.h"
#include "Engine/Scene/Component.h"
#include "Utility/Event.h"

#include <cmath>

// Shows one of several pages. A horizontal swipe goes to the next one.
class PagedScroll : public Component, public TouchHandler {
public:
    Ref<SceneObject> content;  // its children are the pages
    bool wrapsAround = false;
    float duration = 0.3f;
    Event<> pageChanged{"page changed"};  // raised when the new page has stopped moving

    int Page() const { return _page; }
    int TargetPage() const { return _moveTime < 0 ? _page : PageAt(_moveEnd); }  // the page to which it is moving, or the current one
    float Place() const { return _place; }  // the scroll position in pages; 1.5 is between two pages
    bool IsDragged() const { return _isDragged; }
    int PageCount() const;
    void GoTo(int page, bool atOnce = false);

private:
    void OnCreated() override;
    void OnUpdate() override;
    void OnRectChanged() override { PlacePages(); }
    bool AcceptsPresses() const override { return false; }
    bool AcceptsDrags() const override { return true; }
    bool AcceptsDragsAlong(Vector2 way) const override { return std::abs(way.x) > std::abs(way.y); }
    void OnDragBegin(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch& touch) override;
    void PlacePages();
    int PageAt(float place) const;

    float _place = 0;  // the scroll position in pages
    float _moveStart = 0, _moveEnd = 0;  // scroll positions
    float _moveTime = -1;                // seconds since the start of the movement; below 0: not moving
    float _startOfDrag = 0;
    int _page = 0;
    bool _isDragged = false;
};
