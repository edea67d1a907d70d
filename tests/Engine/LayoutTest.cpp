#include "Engine/Layout/CustomGridLayoutGroup.h"
#include "Engine/Layout/LayoutElement.h"
#include "Engine/Layout/RowLayout.h"
#include "Engine/Scene/World.h"
#include "Engine/Text/Label.h"
#include "Engine/Tweens/Tween.h"

#include <gtest/gtest.h>

namespace {
struct Layouts : testing::Test {
    World world;
    Ref<SceneObject> group = SceneObject::Create("group");

    Ref<SceneObject> AddChild() {
        auto child = SceneObject::Create("child", group);
        child->SetSize({100, 50});
        return child;
    }
    // Returns the child's upper left corner, relative to that of the group.
    Vector2 PlaceOf(int index) {
        auto child = group->Child(index)->WorldRect(), all = group->WorldRect();
        return {child.min.x - all.min.x, all.max.y - child.max.y};
    }
};
}  // namespace

TEST_F(Layouts, ARowFollowsItsChildrensTweenedWidths) {
    group->SetSize({400, 50});
    auto row = group->Add<RowLayout>();
    row->spacing = -20;
    row->childAlignment = Align::MiddleCenter;
    for (int i = 0; i < 3; ++i)
        AddChild();
    auto element = group->Child(1)->Add<LayoutElement>();
    element->preferredWidth = 0;
    Tween::Value(
        element, [](LayoutElement& e) { return e.preferredWidth; }, [](LayoutElement& e, float w) { e.preferredWidth = w; }, 100.0f, 0.2f)
        .Ease(Ease::Linear);
    world.Step(0.1f);
    EXPECT_EQ(PlaceOf(0), (Vector2{95, 0}));
    EXPECT_EQ(PlaceOf(2), (Vector2{205, 0}));
    world.Step(0.2f);
    EXPECT_EQ(PlaceOf(2), (Vector2{230, 0}));
}

TEST_F(Layouts, TheLastLineOfAGridIsAlignedOnItsOwn) {
    group->SetSize({400, 400});
    auto grid = group->Add<CustomGridLayoutGroup>();
    grid->cellSize = {100, 100};
    grid->childAlignment = Align::UpperCenter;
    grid->constraint = GridConstraint::FixedColumnCount;
    grid->constraintCount = 3;
    for (int i = 0; i < 7; ++i)
        AddChild();
    world.Step(0.1f);
    EXPECT_EQ(PlaceOf(0), (Vector2{50, 0}));
    EXPECT_EQ(PlaceOf(6), (Vector2{150, 200}));
    group->Child(6)->Destroy();
    world.Step(0.1f);
    EXPECT_EQ(PlaceOf(5), (Vector2{250, 100}));
}

TEST_F(Layouts, LabelUpdatesPreferredSizeAfterEachChange) {
    auto label = AddChild()->Add<Label>();
    std::vector<std::pair<const char*, void (*)(Label&)>> changes{{"text", [](Label& l) { l.SetText("<size=90>{[name]}</size> ahead"); }},
                                                                  {"parameter", [](Label& l) { l.SetParameter("name", "Marigold"); }},
                                                                  {"size", [](Label& l) { l.size = 70; }},
                                                                  {"markup", [](Label& l) { l.hasMarkup = true; }},
                                                                  {"style", [](Label& l) { l.style = "heading"; }}};
    Vector2 last = label->PreferredSize();
    for (auto& [what, change] : changes) {
        change(*label);
        Vector2 now = label->PreferredSize();
        EXPECT_NE(now, last) << what;
        EXPECT_EQ(label->PreferredSize(), now) << what;
        last = now;
    }
}
