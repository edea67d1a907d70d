#include "Engine/Lists/Spool.h"

#include "Engine/Templates/ComponentTable.h"
#include "Utility/Guard.h"

#include <algorithm>

COMPONENT(SpoolRenderer, Component)
COMPONENT(Spool, ScrollRect, rowTemplate, spacing, poolSize)
COMPONENT(VerticalSpoolWithMultipleRenderers, Spool)
COMPONENT(HorizontalSpoolWithMultipleRenderers, Spool)

int Spool::FindPool(const std::string& path) {
    for (size_t i = 0; i < _pools.size(); ++i)
        if (_pools[i].path == path)
            return static_cast<int>(i);
    _pools.push_back({path});
    auto& pool = _pools.back();
    auto row = Make(pool);  // one is made to know its size
    Vector2 size = row->Object().Size();
    pool.rowLength = isVertical ? size.y : size.x;
    pool.free.push_back(row);
    return static_cast<int>(_pools.size()) - 1;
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
    _pools[_places[shown.index].pool].free.push_back(shown.row);
}

void Spool::SetItems(std::vector<std::any> items) {
    Prepare();
    for (auto& shown : _shown)
        Return(shown);
    _shown.clear();
    _items = std::move(items);
    Measure();
    SetOffset(Offset());
    Fill();
}

void Spool::AddItem(std::any item) {
    _items.push_back(std::move(item));
    Measure();
    Fill();
}

void Spool::Measure() {
    _places.resize(_items.size());
    float start = 0;
    for (size_t i = 0; i < _items.size(); ++i) {
        auto& place = _places[i];
        place.pool = FindPool(GetRendererForItem(_items[i], static_cast<int>(i)));
        place.start = start;
        place.length = _pools[place.pool].rowLength;
        start += place.length + spacing;
    }
    _length = _items.empty() ? 0 : start - spacing;
    Vector2 size = content->SizeDelta();
    content->SetSizeDelta(isVertical ? Vector2{size.x, _length} : Vector2{_length, size.y});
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
    // A row that sees its item may add more, or bring others: nothing is held over that call.
    for (size_t i = first - _places.begin(); i < _places.size() && _places[i].start < to; ++i) {
        int index = static_cast<int>(i);
        if (RowOf(index))
            continue;
        auto place = _places[i];
        auto row = Take(place.pool);
        auto& object = row->Object();
        Vector2 size = object.Size();
        object.SetAnchors({0, 1}, isVertical ? Vector2{1, 1} : Vector2{0, 1});
        object.SetSizeDelta(isVertical ? Vector2{0, size.y} : size);
        Vector2 pivot = object.Pivot();
        Vector2 now = object.Size();
        object.SetAnchoredPosition(isVertical ? Vector2{0, -place.start - now.y * (1 - pivot.y)}
                                              : Vector2{place.start + now.x * pivot.x, -now.y * (1 - pivot.y)});
        PutInOrder(object, index);
        _shown.push_back({index, row});
        Guard("row of a list", [&] {
            row->Index = index;
            row->SetData(_items[index]);
        });
    }
}

// Rows overlap: a later one lies over those before it, wherever its object came from.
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

void Spool::OnLateUpdate() {
    if (_isStale)
        Fill();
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
