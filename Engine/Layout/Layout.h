#pragma once

#include "Engine/Layout/Align.h"
#include "Engine/Scene/Component.h"
#include "Utility/Vector.h"

#include <vector>

struct Padding {
    float left = 0, top = 0, right = 0, bottom = 0;
    RECORD(Padding, left, top, right, bottom)
};

// Whoever knows how large it would like to be: texts, groups that fit themselves to what they hold.
class SizedContent {
public:
    virtual Vector2 PreferredSize() const = 0;  // below 0: no wish along that axis

protected:
    ~SizedContent() = default;
};

// What a child tells the group above: a wish that goes before all others, tweened as one likes; or to be left alone.
class LayoutElement : public Component {
public:
    float preferredWidth = -1, preferredHeight = -1;  // below 0: none
    bool ignoreLayout = false;
};

// Lays out the active children of its object, every frame, from the top of the tree down.
class LayoutGroup : public Component, public SizedContent {
public:
    Padding padding;
    Align childAlignment = Align::UpperLeft;
    bool fitsWidth = false, fitsHeight = false;  // to what it holds

    // Now, for whoever reads the places in the same frame.
    void ArrangeNow();

protected:
    struct Child {
        SceneObject* object;
        Vector2 size;
    };
    std::vector<Child> Children() const;
    Vector2 Inner() const;  // without the padding
    // Where a block of this size begins along an axis, counted from the upper left.
    float StartOf(int axis, float size) const;
    static void Place(SceneObject& child, Vector2 upperLeft, Vector2 size);

    virtual void Arrange() = 0;

private:
    void OnLayout() override { ArrangeNow(); }
};

// Children beside or below each other. A negative spacing makes them overlap.
class RowLayout : public LayoutGroup {
public:
    float spacing = 0;
    bool isVertical = false;
    bool isReversed = false;
    bool controlsSize = true;  // children get the size they wish for; otherwise they keep theirs
    bool expands = false;      // and share what is left
    bool pilesUp = false;      // those that would stick out at the start lie there on one pile

    Vector2 PreferredSize() const override;

private:
    void Arrange() override;
};

enum class GridCorner : uint8_t { UpperLeft, UpperRight, LowerLeft, LowerRight };
ENUM_NAMES(GridCorner, UpperLeft, UpperRight, LowerLeft, LowerRight)
enum class GridAxis : uint8_t { Horizontal, Vertical };
ENUM_NAMES(GridAxis, Horizontal, Vertical)
enum class GridConstraint : uint8_t { Flexible, FixedColumnCount, FixedRowCount };
ENUM_NAMES(GridConstraint, Flexible, FixedColumnCount, FixedRowCount)

// A grid of equal cells whose last, incomplete line is aligned as a line of its own.
class CustomGridLayoutGroup : public LayoutGroup {
public:
    Vector2 cellSize{100, 100}, spacing;
    GridCorner startCorner = GridCorner::UpperLeft;
    GridAxis startAxis = GridAxis::Horizontal;
    GridConstraint constraint = GridConstraint::Flexible;
    int constraintCount = 2;

    Vector2 PreferredSize() const override;

private:
    struct Cells {
        int columns, rows, mainAxis;
    };
    Cells CountCells(int children) const;
    void Arrange() override;
};

// Children on a circle, or a part of one.
class RadialLayout : public LayoutGroup {
public:
    float distance = 200;
    float startAngle = 0, minAngle = 0, maxAngle = 360;  // degrees, against the clock from the right

    Vector2 PreferredSize() const override { return {-1, -1}; }

private:
    void Arrange() override;
};

// Caps the wish of the layout element beside it once its rectangle has grown beyond. 0: no cap.
class MaxSizeLayoutElement : public Component {
public:
    float maxWidth = 0, maxHeight = 0;

private:
    void OnLateUpdate() override;
};

// As large as fits into its parent with this shape.
class AspectFitter : public Component {
public:
    float ratio = 1;  // width by height
    bool covers = false;  // the whole parent, and beyond it

private:
    void OnLayout() override;
};

// Drawn smaller as a whole where its parent has less room than this.
class ShrinkToFit : public Component {
public:
    Vector2 room{1080, 1920};
    bool fills = false;  // the whole parent, all the same

private:
    void OnLayout() override;
};

// A rectangle that keeps clear of notches and rounded corners.
class SafeAreaRect : public Component {
public:
    bool fixTop = true, fixBottom = true;
    float bottomMultiplier = 1;

private:
    void OnLayout() override;
};
