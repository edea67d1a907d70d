#include "Engine/Input/Input.h"
#include "Engine/Lists/Spool.h"
#include "Engine/Scene/Graphic.h"
#include "Engine/Scene/World.h"
#include "Engine/Templates/ComponentTable.h"
#include "Utility/Resources.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace {
struct NumberRow : SpoolRenderer {
    static inline Ref<Spool> grows;  // by one item whenever its last one comes into view
    int shown = -1;
    void OnDataChanged() override {
        shown = *DataAs<int>();
        if (grows && Index + 1 == static_cast<int>(grows->Items().size()) && Index < 1100)
            grows->AddItem(Index + 1);
    }
};
struct Patch : Graphic {};
struct WordRow : SpoolRenderer {};
struct MixedList : VerticalSpoolWithMultipleRenderers {
    std::string GetRendererForItem(const std::any& item, int) override { return item.type() == typeid(int) ? "Number" : "Word"; }
};
}  // namespace

COMPONENT(NumberRow, SpoolRenderer)
COMPONENT(WordRow, SpoolRenderer)

TEST(Spool, ScrollsAThousandMixedRowsWithAHandfulOfObjects) {
    auto folder = std::filesystem::path(testing::TempDir()) / "list-test";
    auto oldFolder = Resources::Folder();
    std::filesystem::create_directories(folder / "Resources");
    std::ofstream(folder / "Resources/Number.json") << R"({"rect": {"size": [500, 100]}, "components": {"NumberRow": {}}})";
    std::ofstream(folder / "Resources/Word.json") << R"({"rect": {"size": [500, 40]}, "components": {"WordRow": {}}})";
    Resources::SetFolder(folder.string());
    {
        World world;
        auto object = SceneObject::Create("list");
        object->SetSize({500, 700});
        object->Add<Patch>();
        auto list = object->Add<MixedList>();
        list->content = SceneObject::Create("content", object);
        world.Step(0.1f);
        std::vector<std::any> items;
        for (int i = 0; i < 1000; ++i)
            items.push_back(i % 3 ? std::any(i) : std::any(std::string("word")));
        list->SetItems(items);
        EXPECT_EQ(list->FirstFullyVisibleIndex(), 0);
        EXPECT_EQ(list->LastFullyVisibleIndex(), 7);
        int rows = 0;
        for (float offset = 0; offset < list->MaxOffset(); offset += 130) {
            list->SetOffset(offset);
            rows = std::max(rows, list->RowCount());
            for (int i = list->FirstFullyVisibleIndex(); i <= list->LastFullyVisibleIndex(); ++i) {
                ASSERT_TRUE(list->RowOf(i));
                if (i % 3)
                    ASSERT_EQ(dynamic_cast<NumberRow&>(*list->RowOf(i)).shown, i);
            }
        }
        EXPECT_LE(rows, 24);
        for (float offset = list->MaxOffset(); offset > 0; offset -= 130) {  // upwards, too, later rows lie over earlier ones
            list->SetOffset(offset);
            for (int i = list->FirstFullyVisibleIndex(); i < list->LastFullyVisibleIndex(); ++i)
                ASSERT_LT(list->RowOf(i)->Object().SiblingIndex(), list->RowOf(i + 1)->Object().SiblingIndex());
        }
        list->ShowItem(999, 1);
        EXPECT_EQ(list->LastFullyVisibleIndex(), 999);
        NumberRow::grows = list;
        list->SetItems(std::vector<std::any>(990, 0));
        while (!list->RowOf(1100))
            list->ShowItem(1100);
        EXPECT_EQ(dynamic_cast<NumberRow&>(*list->RowOf(1100)).shown, 1100);
        // A finger throws it back; beyond the end it gives way and comes back by itself.
        Input::Press(1, {540, 960});
        Input::Move(1, {540, 1100});
        world.Step(0.02f);
        Input::Release(1, {540, 1100});
        EXPECT_GT(list->Offset(), list->MaxOffset());
        for (int i = 0; i < 60; ++i)
            world.Step(0.02f);
        EXPECT_FLOAT_EQ(list->Offset(), list->MaxOffset());
    }
    Resources::SetFolder(oldFolder);
    Template::ForgetAll();
    std::filesystem::remove_all(folder);
}
