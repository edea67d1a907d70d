#pragma once

#include "Engine/Lists/ScrollRect.h"
#include "Engine/Templates/Template.h"

#include <any>

// One row of a recycling list. It shows another item whenever the list needs it elsewhere.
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

    // How long the row is that shows this item; asked once for each, of any row of the kind. Otherwise all are as long as
    // their template.
    virtual float LengthFor(const std::any& item, float templateLength) { return templateLength; }

protected:
    virtual void OnDataChanged() {}

private:
    std::any _data;
};

// A list of any length that has row objects only for what is in view. Rows may come from several templates, picked by
// item; each template has a pool of its own. Items that come or go above the view don't move what is in it.
class Spool : public ScrollRect {
public:
    TemplateRef rowTemplate;
    float spacing = 0;
    float margin = 0;     // free before the first row and after the last
    float endMargin = 0;  // the same at the end only: what lies over it hides no row for good
    int poolSize = 4;

    void SetItems(std::vector<std::any> items);
    const std::vector<std::any>& Items() const { return _items; }
    void AddItem(std::any item) { InsertItem(static_cast<int>(_items.size()), std::move(item)); }
    void InsertItem(int index, std::any item);
    void RemoveItem(int index);
    void ShrinkAway(int index);  // its row gets small, the others close up, and only then the item is gone
    bool IsShrinkingAway(int index) const { return _places[index].shrinking >= 0; }
    void Clear() { SetItems({}); }
    void RefreshVisible();  // lets the rows in view redraw themselves

    // Puts an item at the start of the view, its middle or its end (0, 0.5, 1), moved by an offset.
    void ShowItem(int index, float alignment = 0, float offset = 0);
    void ScrollToItem(int index, float speed, float alignment = 0);

    int FirstFullyVisibleIndex() const;  // -1 when there is none
    int LastFullyVisibleIndex() const;
    Ref<SpoolRenderer> RowOf(int index) const;  // empty while it is out of view
    int RowCount() const;                       // row objects there are

protected:
    // The template of the row for an item; the list's one by default.
    virtual std::string GetRendererForItem(const std::any& item, int index) { return rowTemplate.path; }

    void OnScrolled() override;
    void OnRectChanged() override { _isStale = true; }
    void OnUpdate() override;
    float ContentLength() const override { return _length; }

private:
    struct Pool {
        std::string path;
        float rowLength = 0;
        Ref<SpoolRenderer> sample;  // tells how long the others are
        std::vector<Ref<SpoolRenderer>> free;
        int made = 0;
    };
    struct Place {
        float start = 0, length = 0;
        int pool = 0;
        float shrinking = -1;  // for so many seconds
        float fullLength = 0;
    };
    struct Shown {
        int index;
        Ref<SpoolRenderer> row;
    };

    int FindPool(const std::string& path);
    Ref<SpoolRenderer> Make(Pool& pool);
    Ref<SpoolRenderer> Take(int pool);
    void Return(Shown& shown);
    void PutInOrder(SceneObject& row, int index);
    bool IsFullyVisible(const Shown& shown) const;
    Place Measure(int index);
    void Arrange(int first);
    void PutInPlace(const Shown& shown);
    void Renumber(int first, int by);
    void Shrink(int index);
    void Fill();

    std::vector<std::any> _items;
    std::vector<Place> _places;
    std::vector<Pool> _pools;
    std::vector<Shown> _shown;
    float _length = 0;
    bool _isStale = false;
};

class VerticalSpoolWithMultipleRenderers : public Spool {};
class HorizontalSpoolWithMultipleRenderers : public Spool {
public:
    HorizontalSpoolWithMultipleRenderers() { isVertical = false; }
};
