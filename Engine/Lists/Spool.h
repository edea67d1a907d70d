#pragma once

#include "Engine/Lists/ScrollRect.h"
#include "Engine/Templates/Template.h"

#include <any>

// Base class of a row in a Spool. Rows are reused, so the same object shows different items one after the other.
class SpoolRenderer : public Component {
public:
    int Index = -1;

    const std::any& Data() const { return _data; }
    template <class T>
    const T* DataAs() const {
        return std::any_cast<T>(&_data);
    }
    void SetData(std::any data) {
        _data = std::move(data);
        OnDataChanged();
    }

    // Returns the length of a row that shows this item. Called once for each item, on any row
    // from the same template. By default all rows are as long as their template.
    virtual float LengthFor(const std::any& item, float templateLength) { return templateLength; }

protected:
    virtual void OnDataChanged() {}

private:
    std::any _data;
};

// A list of any length that only creates row objects for the visible items. The rows can come from several templates, depending on the
// item. Adding or removing items above the view doesn't move the visible ones.
class Spool : public ScrollRect {
public:
    TemplateRef rowTemplate;
    float spacing = 0;
    float margin = 0;  // empty space before the first row and after the last one
    // More empty space after the last row, to scroll this row out from under something that covers the end of the list.
    float endMargin = 0;
    int poolSize = 4;

    void SetItems(std::vector<std::any> items);
    const std::vector<std::any>& Items() const { return _items; }
    void AddItem(std::any item) { InsertItem(static_cast<int>(_items.size()), std::move(item)); }
    void InsertItem(int index, std::any item);
    void RemoveItem(int index);
    void RemoveWithAnimation(int index);  // removes an item with an animation: its row shrinks, then the gap closes
    bool IsBeingRemoved(int index) const { return _places[index].shrinkingTime >= 0; }
    void Clear() { SetItems({}); }
    void RefreshVisible();  // sets the data of all visible rows again

    // Jumps to an item. It appears at the start, middle or end of the view (alignment 0, 0.5 or 1), moved by `offset`.
    void ShowItem(int index, float alignment = 0, float offset = 0);
    void ScrollToItem(int index, float speed, float alignment = 0);

    int FirstFullyVisibleIndex() const;  // -1 if there is none
    int LastFullyVisibleIndex() const;
    Ref<SpoolRenderer> RowOf(int index) const;  // empty while it is out of view
    int RowCount() const;                       // how many row objects exist, visible or not

protected:
    // Returns the path of the template for an item's row.
    virtual std::string GetRendererForItem(const std::any& item, int index) { return rowTemplate.path; }

    void OnScrolled() override;
    void OnRectChanged() override { _hasViewResized = true; }
    void OnUpdate() override;
    float ContentLength() const override { return _length; }

private:
    struct Pool {
        std::string path;
        float rowLength = 0;
        Ref<SpoolRenderer> sample;  // measures the items of this template
        std::vector<Ref<SpoolRenderer>> freeRows;
        int rowCount = 0;
    };
    struct ItemPlace {
        float start = 0, length = 0;
        int pool = 0;
        float shrinkingTime = -1;  // seconds since RemoveWithAnimation(); below 0: not shrinking
        float fullLength = 0;
    };
    struct VisibleRow {
        int index;
        Ref<SpoolRenderer> row;
    };

    int FindPool(const std::string& path);
    Ref<SpoolRenderer> CreateRow(Pool& pool);
    Ref<SpoolRenderer> AcquireRow(int pool);
    void ReleaseRow(VisibleRow& visible);
    void SetDrawingOrder(SceneObject& row, int index);
    bool IsFullyVisible(const VisibleRow& visible) const;
    ItemPlace MeasureItem(int index);
    void ArrangeFrom(int first);
    void PositionRow(const VisibleRow& visible);
    void ShiftIndices(int first, int by);
    void UpdateShrinking(int index);
    void UpdateVisibleRows();

    std::vector<std::any> _items;
    std::vector<ItemPlace> _places;
    std::vector<Pool> _pools;
    std::vector<VisibleRow> _visibleRows;
    float _length = 0;
    bool _hasViewResized = false;  // since the visible rows were updated
};

class VerticalSpoolWithMultipleRenderers : public Spool {};
class HorizontalSpoolWithMultipleRenderers : public Spool {
public:
    HorizontalSpoolWithMultipleRenderers() { isVertical = false; }
};
