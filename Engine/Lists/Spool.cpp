#include "Engine/Lists/Spool.h"

#include "Engine/Frame/Time.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Ease.h"
#include "Utility/Guard.h"

#include <algorithm>

namespace {
constexpr float ShrinkSeconds = 0.3f;  // for shrinking the row, and as long again for closing the gap

float Left(float seconds) { return 1 - Eased(Ease::OutQuad, std::clamp(seconds / ShrinkSeconds, 0.0f, 1.0f)); }
}  // namespace

COMPONENT(SpoolRenderer, Component)
COMPONENT(Spool, ScrollRect, rowTemplate, spacing, margin, endMargin, poolSize)
COMPONENT(VerticalSpoolWithMultipleRenderers, Spool)
COMPONENT(HorizontalSpoolWithMultipleRenderers, Spool)

int Spool::FindPool(const std::string& path) {
    auto found = std::find_if(_pools.begin(), _pools.end(), [&](auto& pool) { return pool.path == path; });
    if (found == _pools.end())
        found = _pools.insert(found, Pool{path});
    if (!found->sample) {
        found->sample = Make(*found);
        Vector2 size = found->sample->Object().Size();
        found->rowLength = isVertical ? size.y : size.x;
        found->free.push_back(found->sample);
    }
    return static_cast<int>(found - _pools.begin());
}

Ref<SpoolRenderer> Spool::Make(Pool& pool) {
    auto object = SceneObject::FromTemplate(pool.path, content);
    object->SetActive(false);
    ++pool.made;
    return object->Get<SpoolRenderer>();
}

Ref<SpoolRenderer> Spool::Take(int index) {
    auto& pool = _pools[index];
    std::erase_if(pool.free, [](auto& row) { return !row; });
    if (pool.free.empty())
        for (int count = std::max(pool.made, std::max(1, poolSize)); count > 0; --count)
            pool.free.push_back(Make(pool));
    auto row = pool.free.back();
    pool.free.pop_back();
    row->Object().SetActive(true);
    return row;
}

void Spool::Return(Shown& shown) {
    if (!shown.row)
        return;
    shown.row->Object().SetActive(false);
    shown.row->Object().SetFittingScale(1);
    _pools[_places[shown.index].pool].free.push_back(shown.row);
}

void Spool::SetItems(std::vector<std::any> items) {
    Prepare();
    for (auto& shown : _shown)
        Return(shown);
    _shown.clear();
    _items = std::move(items);
    _places.clear();
    for (size_t i = 0; i < _items.size(); ++i)
        _places.push_back(Measure(static_cast<int>(i)));
    Arrange(0);
    SetOffset(Offset());
    Fill();
}

void Spool::InsertItem(int index, std::any item) {
    Prepare();
    _items.insert(_items.begin() + index, std::move(item));
    auto place = Measure(index);
    bool isAboveView = index < static_cast<int>(_places.size()) && _places[index].start < Offset();
    _places.insert(_places.begin() + index, place);
    Renumber(index, 1);
    Arrange(index);
    if (isAboveView)
        Shift(place.length + spacing);
    Fill();
}

void Spool::RemoveItem(int index) {
    auto place = _places[index];
    std::erase_if(_shown, [&](Shown& shown) {
        if (shown.index == index)
            Return(shown);
        return shown.index == index;
    });
    _items.erase(_items.begin() + index);
    _places.erase(_places.begin() + index);
    Renumber(index, -1);
    Arrange(index);
    if (place.start + place.length <= Offset())
        Shift(-place.length - spacing);
    Fill();
}

// Corrects the indices of the visible rows after an item was inserted or removed at `first`. `by` is 1 or -1.
void Spool::Renumber(int first, int by) {
    for (auto& shown : _shown)
        if (shown.index >= first) {
            shown.index += by;
            if (shown.row)
                shown.row->Index = shown.index;
        }
}

void Spool::ShrinkAway(int index) {
    auto& place = _places[index];
    if (!RowOf(index))
        RemoveItem(index);
    else if (place.shrinking < 0) {
        place.shrinking = 0;
        place.fullLength = place.length;
    }
}

void Spool::OnUpdate() {
    // The view has grown beyond the end of the list. Only a finger may pull the list that far.
    if (_isStale && !IsDragged() && Offset() > MaxOffset())
        SetOffset(MaxOffset());
    if (_isStale)
        Fill();
    ScrollRect::OnUpdate();
    for (size_t i = _places.size(); i-- > 0;)
        if (i < _places.size() && _places[i].shrinking >= 0)
            Shrink(static_cast<int>(i));
}

// Shrinks an item. The state belongs to the item and not to its row, because the row may show another item in the meantime.
void Spool::Shrink(int index) {
    auto& place = _places[index];
    place.shrinking += Time::Delta();
    if (place.shrinking >= 2 * ShrinkSeconds)
        return RemoveItem(index);
    float before = place.length;
    bool isAboveView = place.start + before <= Offset();
    place.length = (place.fullLength + spacing) * Left(place.shrinking - ShrinkSeconds) - spacing;
    float change = place.length - before;
    Arrange(index);
    if (isAboveView)
        Shift(change);
    Fill();
}

Spool::Place Spool::Measure(int index) {
    Place place{.pool = FindPool(GetRendererForItem(_items[index], index))};
    auto& pool = _pools[place.pool];
    place.length = pool.sample->LengthFor(_items[index], pool.rowLength);
    return place;
}

void Spool::Arrange(int first) {
    float start = first > 0 ? _places[first - 1].start + _places[first - 1].length + spacing : margin;
    for (size_t i = first; i < _places.size(); ++i) {
        _places[i].start = start;
        start += _places[i].length + spacing;
    }
    _length = _places.empty() ? 0 : start - spacing + margin + endMargin;
    Vector2 size = content->SizeDelta();
    content->SetSizeDelta(isVertical ? Vector2{size.x, _length} : Vector2{_length, size.y});
    for (auto& shown : _shown)
        if (shown.row && shown.index >= first)
            PutInPlace(shown);
}

void Spool::PutInPlace(const Shown& shown) {
    auto& place = _places[shown.index];
    auto& object = shown.row->Object();
    float length = place.length, width = object.Size().y;
    if (place.shrinking >= 0) {
        length = place.fullLength;
        object.SetFittingScale(Left(place.shrinking));
    }
    object.SetAnchors({0, 1}, isVertical ? Vector2{1, 1} : Vector2{0, 1});
    object.SetSizeDelta(isVertical ? Vector2{0, length} : Vector2{length, width});
    Vector2 pivot = object.Pivot();
    Vector2 now = object.Size();
    object.SetAnchoredPosition(isVertical ? Vector2{0, -place.start - now.y * (1 - pivot.y)}
                                          : Vector2{place.start + now.x * pivot.x, -now.y * (1 - pivot.y)});
}

void Spool::Fill() {
    _isStale = false;
    float from = Offset(), to = from + ViewLength();
    std::erase_if(_shown, [&](Shown& shown) {
        auto& place = _places[shown.index];
        if (shown.row && place.start < to && place.start + place.length > from)
            return false;
        Return(shown);
        return true;
    });
    auto first = std::upper_bound(_places.begin(), _places.end(), from,
                                  [](float offset, const Place& place) { return offset < place.start + place.length; });
    // SetData() may add or remove items. So don't keep references or iterators across that call.
    for (size_t i = first - _places.begin(); i < _places.size() && _places[i].start < to; ++i) {
        int index = static_cast<int>(i);
        if (RowOf(index))
            continue;
        auto row = Take(_places[i].pool);
        PutInOrder(row->Object(), index);
        _shown.push_back({index, row});
        PutInPlace(_shown.back());
        Guard("row of a list", [&] {
            row->Index = index;
            row->SetData(_items[index]);
        });
    }
}

// Draws the rows in the order of their items, although their objects are reused in
// any order. Rows may overlap, and a later one must cover those before it.
void Spool::PutInOrder(SceneObject& row, int index) {
    row.MoveToFront();
    const Shown* next = nullptr;
    for (auto& shown : _shown)
        if (shown.row && shown.index > index && (!next || shown.index < next->index))
            next = &shown;
    if (next)
        row.SetSiblingIndex(next->row->Object().SiblingIndex());
}

void Spool::OnScrolled() {
    Fill();
    ScrollRect::OnScrolled();
}

void Spool::RefreshVisible() {
    for (auto shown : std::vector<Shown>(_shown))
        if (shown.row && shown.index < static_cast<int>(_items.size()))
            shown.row->SetData(_items[shown.index]);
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

bool Spool::IsFullyVisible(const Shown& shown) const {
    auto& place = _places[shown.index];
    return place.start >= Offset() - 0.5f && place.start + place.length <= Offset() + ViewLength() + 0.5f;
}

int Spool::FirstFullyVisibleIndex() const {
    int first = -1;
    for (auto& shown : _shown)
        if (IsFullyVisible(shown))
            first = first < 0 ? shown.index : std::min(first, shown.index);
    return first;
}

int Spool::LastFullyVisibleIndex() const {
    int last = -1;
    for (auto& shown : _shown)
        if (IsFullyVisible(shown))
            last = std::max(last, shown.index);
    return last;
}

Ref<SpoolRenderer> Spool::RowOf(int index) const {
    for (auto& shown : _shown)
        if (shown.index == index)
            return shown.row;
    return {};
}

int Spool::RowCount() const {
    int count = 0;
    for (auto& pool : _pools)
        count += pool.made;
    return count;
}
