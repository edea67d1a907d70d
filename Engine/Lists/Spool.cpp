#include "Engine/Lists/Spool.h"

#include "Engine/Frame/Time.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Ease.h"
#include "Utility/Guard.h"

#include <algorithm>

namespace {
// Removing an item with an animation takes this time twice: first its row shrinks, then the rows after it close the gap.
constexpr float ShrinkSeconds = 0.3f;

// Returns which part of a row or gap is left if it began to shrink so many seconds ago: 1 at the start and before, 0 after ShrinkSeconds.
float RemainingPart(float seconds) { return 1 - Eased(Ease::OutQuad, std::clamp(seconds / ShrinkSeconds, 0.0f, 1.0f)); }
}  // namespace

COMPONENT(SpoolRenderer, Component)
COMPONENT(Spool, ScrollRect, rowTemplate, spacing, margin, endMargin, poolSize)
COMPONENT(VerticalSpoolWithMultipleRenderers, Spool)
COMPONENT(HorizontalSpoolWithMultipleRenderers, Spool)

// Returns the index of the pool with all rows from this template, and creates the pool if it is missing. Its first row also measures the
// items.
int Spool::FindPool(const std::string& path) {
    auto pool = std::find_if(_pools.begin(), _pools.end(), [&](auto& existing) { return existing.path == path; });
    if (pool == _pools.end())
        pool = _pools.insert(pool, Pool{path});

    if (!pool->sample) {
        pool->sample = CreateRow(*pool);
        Vector2 size = pool->sample->Object().Size();
        pool->rowLength = isVertical ? size.y : size.x;
        pool->freeRows.push_back(pool->sample);
    }
    return static_cast<int>(pool - _pools.begin());
}

Ref<SpoolRenderer> Spool::CreateRow(Pool& pool) {
    auto object = SceneObject::FromTemplate(pool.path, content);
    object->SetActive(false);
    ++pool.rowCount;
    return object->Get<SpoolRenderer>();
}

// Returns a row that shows no item at the moment. Creates several rows if none is left.
Ref<SpoolRenderer> Spool::AcquireRow(int index) {
    auto& pool = _pools[index];
    std::erase_if(pool.freeRows, [](auto& row) { return !row; });
    if (pool.freeRows.empty()) {
        int newRows = std::max({1, poolSize, pool.rowCount});  // at least doubles the pool
        for (int i = 0; i < newRows; ++i)
            pool.freeRows.push_back(CreateRow(pool));
    }

    auto row = pool.freeRows.back();
    pool.freeRows.pop_back();
    row->Object().SetActive(true);
    return row;
}

void Spool::ReleaseRow(VisibleRow& visible) {
    if (!visible.row)
        return;
    visible.row->Object().SetActive(false);
    visible.row->Object().SetFittingScale(1);
    _pools[_places[visible.index].pool].freeRows.push_back(visible.row);
}

// Shows other items. The list stays at the same offset if it is still long enough.
void Spool::SetItems(std::vector<std::any> items) {
    Prepare();
    for (auto& visible : _visibleRows)
        ReleaseRow(visible);
    _visibleRows.clear();

    _items = std::move(items);
    _places.clear();
    for (size_t i = 0; i < _items.size(); ++i)
        _places.push_back(MeasureItem(static_cast<int>(i)));

    ArrangeFrom(0);
    SetOffset(Offset());  // scrolls back if the new list ends before the view
    UpdateVisibleRows();
}

// Inserts an item. If it is above the view, scrolls by its length, so that the visible items stay where they are.
void Spool::InsertItem(int index, std::any item) {
    Prepare();
    _items.insert(_items.begin() + index, std::move(item));
    auto place = MeasureItem(index);
    bool isAboveView = index < static_cast<int>(_places.size()) && _places[index].start < Offset();
    _places.insert(_places.begin() + index, place);

    ShiftIndices(index, 1);
    ArrangeFrom(index);
    if (isAboveView)
        Shift(place.length + spacing);
    UpdateVisibleRows();
}

// Removes an item. If it is above the view, scrolls by its length, so that the visible items stay where they are.
void Spool::RemoveItem(int index) {
    auto place = _places[index];
    std::erase_if(_visibleRows, [&](VisibleRow& visible) {
        if (visible.index != index)
            return false;
        ReleaseRow(visible);
        return true;
    });
    _items.erase(_items.begin() + index);
    _places.erase(_places.begin() + index);

    ShiftIndices(index, -1);
    ArrangeFrom(index);
    bool wasAboveView = place.start + place.length <= Offset();
    if (wasAboveView)
        Shift(-place.length - spacing);
    UpdateVisibleRows();
}

// Corrects the indices of the visible rows after an item was inserted or removed at `first`. `by` is 1 or -1.
void Spool::ShiftIndices(int first, int by) {
    for (auto& visible : _visibleRows) {
        if (visible.index < first)
            continue;
        visible.index += by;
        if (visible.row)
            visible.row->Index = visible.index;
    }
}

void Spool::RemoveWithAnimation(int index) {
    if (!RowOf(index)) {  // out of view
        RemoveItem(index);
        return;
    }

    auto& place = _places[index];
    bool isAlreadyShrinking = place.shrinkingTime >= 0;
    if (isAlreadyShrinking)
        return;
    place.shrinkingTime = 0;
    place.fullLength = place.length;
}

void Spool::OnUpdate() {
    // A larger view may reach beyond the end of the list. Then scroll back, because only a finger may pull the list that far.
    if (_hasViewResized && !IsDragged() && Offset() > MaxOffset())
        SetOffset(MaxOffset());
    if (_hasViewResized)
        UpdateVisibleRows();  // also resets _hasViewResized
    ScrollRect::OnUpdate();

    for (size_t i = _places.size(); i-- > 0;) {  // backwards, because items are removed when they have shrunk
        bool exists = i < _places.size();        // a removed item may have removed others
        if (exists && _places[i].shrinkingTime >= 0)
            UpdateShrinking(static_cast<int>(i));
    }
}

// Continues the animation of RemoveWithAnimation(): first the row shrinks, then the gap closes, then the item is removed. The state belongs
// to the item and not to its row, because the row may show another item in the meantime.
void Spool::UpdateShrinking(int index) {
    auto& place = _places[index];
    place.shrinkingTime += Time::Delta();
    if (place.shrinkingTime >= 2 * ShrinkSeconds) {
        RemoveItem(index);
        return;
    }

    float previousLength = place.length;
    bool isAboveView = place.start + previousLength <= Offset();
    float secondsOfClosing = place.shrinkingTime - ShrinkSeconds;  // below 0 while the row is still shrinking: keep the full length
    // Ends at -spacing, because the spacing after the row must disappear, too.
    place.length = (place.fullLength + spacing) * RemainingPart(secondsOfClosing) - spacing;
    float change = place.length - previousLength;

    ArrangeFrom(index);
    if (isAboveView)
        Shift(change);  // so that the visible rows stay where they are
    UpdateVisibleRows();
}

// Returns how long the item's row will be, and from which pool it comes. ArrangeFrom() adds where it starts.
Spool::ItemPlace Spool::MeasureItem(int index) {
    ItemPlace place{.pool = FindPool(GetRendererForItem(_items[index], index))};
    auto& pool = _pools[place.pool];
    place.length = pool.sample->LengthFor(_items[index], pool.rowLength);
    return place;
}

// Calculates where the items start, from this one on, and how long the whole list is. Then moves the visible rows there.
void Spool::ArrangeFrom(int first) {
    float start = first > 0 ? _places[first - 1].start + _places[first - 1].length + spacing : margin;
    for (size_t i = first; i < _places.size(); ++i) {
        _places[i].start = start;
        start += _places[i].length + spacing;
    }

    _length = _places.empty() ? 0 : start - spacing + margin + endMargin;
    Vector2 size = content->SizeDelta();
    content->SetSizeDelta(isVertical ? Vector2{size.x, _length} : Vector2{_length, size.y});
    for (auto& visible : _visibleRows)
        if (visible.row && visible.index >= first)
            PositionRow(visible);
}

// Places a row where its item is. While the item is being removed, its row keeps its Size() and is only drawn smaller, and place.length is
// the gap that it leaves.
void Spool::PositionRow(const VisibleRow& visible) {
    auto& place = _places[visible.index];
    auto& object = visible.row->Object();
    float length = place.length;
    float height = object.Size().y;  // only used in a horizontal list
    bool isBeingRemoved = place.shrinkingTime >= 0;
    if (isBeingRemoved) {
        length = place.fullLength;
        object.SetFittingScale(RemainingPart(place.shrinkingTime));
    }
    object.SetAnchors({0, 1}, isVertical ? Vector2{1, 1} : Vector2{0, 1});
    object.SetSizeDelta(isVertical ? Vector2{0, length} : Vector2{length, height});

    Vector2 pivot = object.Pivot();
    Vector2 size = object.Size();
    float y = -size.y * (1 - pivot.y);
    object.SetAnchoredPosition(isVertical ? Vector2{0, y - place.start} : Vector2{place.start + size.x * pivot.x, y});
}

// Takes the rows away from items that have left the view, and gives rows to those that have come into it.
void Spool::UpdateVisibleRows() {
    _hasViewResized = false;
    float viewStart = Offset();
    float viewEnd = viewStart + ViewLength();
    std::erase_if(_visibleRows, [&](VisibleRow& visible) {
        auto& place = _places[visible.index];
        bool isInView = place.start < viewEnd && place.start + place.length > viewStart;
        if (visible.row && isInView)
            return false;
        ReleaseRow(visible);
        return true;
    });

    auto firstInView = std::upper_bound(_places.begin(), _places.end(), viewStart,
                                        [](float offset, const ItemPlace& place) { return offset < place.start + place.length; });
    // SetData() may add or remove items. So don't keep references or iterators across that call.
    for (size_t i = firstInView - _places.begin(); i < _places.size() && _places[i].start < viewEnd; ++i) {
        int index = static_cast<int>(i);
        if (RowOf(index))
            continue;

        auto row = AcquireRow(_places[i].pool);
        SetDrawingOrder(row->Object(), index);
        _visibleRows.push_back({index, row});
        PositionRow(_visibleRows.back());
        Guard("row of a list", [&] {
            row->Index = index;
            row->SetData(_items[index]);
        });
    }
}

// Draws the rows in the order of their items, although their objects are reused in
// any order. Rows may overlap, and a later one must cover those before it.
void Spool::SetDrawingOrder(SceneObject& row, int index) {
    row.MoveToFront();

    const VisibleRow* nextRow = nullptr;
    for (auto& visible : _visibleRows) {
        bool isLater = visible.row && visible.index > index;
        if (isLater && (!nextRow || visible.index < nextRow->index))
            nextRow = &visible;
    }
    if (nextRow)
        row.SetSiblingIndex(nextRow->row->Object().SiblingIndex());
}

void Spool::OnScrolled() {
    UpdateVisibleRows();
    ScrollRect::OnScrolled();
}

void Spool::RefreshVisible() {
    for (auto visible : std::vector<VisibleRow>(_visibleRows))  // a copy, because SetData() may change the list
        if (visible.row && visible.index < static_cast<int>(_items.size()))
            visible.row->SetData(_items[visible.index]);
}

void Spool::ShowItem(int index, float alignment, float offset) {
    if (_places.empty())
        return;
    auto& place = _places[std::clamp(index, 0, static_cast<int>(_places.size()) - 1)];
    SetOffset(place.start - (ViewLength() - place.length) * alignment + offset);
}

void Spool::ScrollToItem(int index, float speed, float alignment) {
    if (_places.empty())
        return;
    auto& place = _places[std::clamp(index, 0, static_cast<int>(_places.size()) - 1)];
    ScrollTo(place.start - (ViewLength() - place.length) * alignment, speed);
}

bool Spool::IsFullyVisible(const VisibleRow& visible) const {
    constexpr float RoundingError = 0.5f;
    auto& place = _places[visible.index];
    return place.start >= Offset() - RoundingError && place.start + place.length <= Offset() + ViewLength() + RoundingError;
}

int Spool::FirstFullyVisibleIndex() const {
    int first = -1;
    for (auto& visible : _visibleRows)
        if (IsFullyVisible(visible) && (first < 0 || visible.index < first))
            first = visible.index;
    return first;
}

int Spool::LastFullyVisibleIndex() const {
    int last = -1;
    for (auto& visible : _visibleRows)
        if (IsFullyVisible(visible))
            last = std::max(last, visible.index);
    return last;
}

Ref<SpoolRenderer> Spool::RowOf(int index) const {
    for (auto& visible : _visibleRows)
        if (visible.index == index)
            return visible.row;
    return {};
}

int Spool::RowCount() const {
    int count = 0;
    for (auto& pool : _pools)
        count += pool.rowCount;
    return count;
}
