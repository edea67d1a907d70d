#include "Engine/Graphics/DrawList.h"
#include "Engine/Images/AtlasImage.h"
#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Scene/DrawOrder.h"
#include "Engine/Scene/World.h"
#include "Engine/Text/Label.h"

#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>
#include <fstream>

namespace {
struct Images : testing::Test {
    World world;
    Ref<SceneObject> object = SceneObject::Create("image");
    Ref<AtlasImage> image = object->Add<AtlasImage>();

    static void SetUpTestSuite() {
        // A picture of 100 × 100 whose outer 10 pixels are empty, with borders of 30. The second picture is for tests of names that
        // consist of two parts, here "event" and "pot".
        auto folder = std::filesystem::path(testing::TempDir()) / "quilted-lantern-image-test";
        std::filesystem::create_directories(folder);
        std::ofstream(folder / "atlas.json") << R"({
            "square": {"file": "a.sprite", "rect": [0, 0, 80, 80], "offset": [10, 10], "size": [100, 100], "border": [30, 30, 30, 30]},
            "event_pot": {"file": "a.sprite", "rect": [0, 0, 80, 80], "offset": [10, 10], "size": [100, 100], "border": [0, 0, 0, 0]}})";
        SpriteAtlas::Open(folder.string());
        std::filesystem::remove_all(folder);
    }
    void SetUp() override {
        object->SetSize({200, 200});
        object->SetPosition({500, 500});
        image->spriteName = "square";
        world.Step(0.01f);
    }

    DrawList Draw() {
        DrawList list;
        DrawOrder::Draw(list);
        return list;
    }
    static float AreaOf(const DrawList& list) {
        float area = 0;
        auto& indices = list.Indices();
        for (size_t i = 0; i < indices.size(); i += 3) {
            auto a = list.Vertices()[indices[i]].position;
            auto b = list.Vertices()[indices[i + 1]].position - a, c = list.Vertices()[indices[i + 2]].position - a;
            area += std::abs(b.x * c.y - b.y * c.x) / 2;
        }
        return area;
    }
};
}  // namespace

TEST_F(Images, UnknownSpriteNameDrawsNothing) {
    EXPECT_EQ(Draw().Pieces().size(), 1u);
    image->spriteName = "no_such_sprite";
    EXPECT_EQ(Draw().Pieces().size(), 0u);
    image->spriteAtlas = "event";
    image->spriteName = "pot";
    EXPECT_EQ(Draw().Pieces().size(), 1u);
}

TEST_F(Images, SetSpriteAppendsNameEnding) {
    image->nameEnding = "_pot";
    image->SetSprite("event");
    EXPECT_EQ(image->spriteName, "event_pot");
    EXPECT_EQ(Draw().Pieces().size(), 1u);
}

TEST_F(Images, TrimmedEdgesKeepTheirSpace) {
    auto list = Draw();
    EXPECT_EQ(list.BoundsOf(list.Pieces()[0]), (Rect{{420, 420}, {580, 580}}));
}

TEST_F(Images, SlicedCornersKeepTheirSizeUntilThereIsNoRoom) {
    image->type = ImageType::Sliced;
    auto list = Draw();
    ASSERT_EQ(list.Pieces().size(), 9u);
    EXPECT_EQ(list.BoundsOf(list.Pieces()[0]), (Rect{{410, 410}, {430, 430}}));
    EXPECT_EQ(list.BoundsOf(list.Pieces()[4]), (Rect{{430, 430}, {570, 570}}));
    object->SetSize({30, 200});
    EXPECT_EQ(Draw().Pieces().size(), 6u);
}

TEST_F(Images, FilledImageShowsOnlyItsFillAmount) {
    image->type = ImageType::Filled;
    object->SetSize({100, 100});
    struct Case {
        FillMethod method;
        int origin;
        float amount, area;
    };
    for (auto [method, origin, amount, area] : {Case{FillMethod::Horizontal, 0, 0.5f, 3200},
                                                {FillMethod::Horizontal, 1, 0.05f, 0},
                                                {FillMethod::Vertical, 0, 1, 6400},
                                                {FillMethod::Radial, 0, 0.5f, 3200},
                                                {FillMethod::Radial, 2, 0.25f, 1600},
                                                {FillMethod::Radial, 3, 0.625f, 4000},
                                                {FillMethod::Radial, 0, 0, 0},
                                                {FillMethod::Radial, 1, 2, 6400}}) {
        image->fillMethod = method;
        image->fillOrigin = origin;
        image->fillAmount = amount;
        for (bool isClockwise : {false, true}) {
            image->fillClockwise = isClockwise;
            EXPECT_NEAR(AreaOf(Draw()), area, 1) << static_cast<int>(method) << " " << amount;
        }
    }
    // A quarter, clockwise from the top, covers the upper right.
    image->fillMethod = FillMethod::Radial;
    image->fillOrigin = 2;
    image->fillAmount = 0.25f;
    auto list = Draw();
    for (auto& vertex : list.Vertices()) {
        EXPECT_GE(vertex.position.x, 499.9f);
        EXPECT_GE(vertex.position.y, 499.9f);
    }
}

TEST_F(Images, GroupAndOwnAlphaMultiply) {
    object->Add<CanvasGroup>()->alpha = 0.5f;
    image->SetAlpha(0.5f);
    EXPECT_EQ(Draw().Vertices()[0].colour >> 24, 64u);
    image->SetAlpha(0);
    EXPECT_TRUE(Draw().Pieces().empty());
}

TEST_F(Images, ALabelFollowsItsStyleTermAndLanguage) {
    auto label = SceneObject::Create("label")->Add<Label>();
    label->style = "heading";
    label->SetTerm("level_title");
    label->SetParameter("level", "7");
    EXPECT_EQ(label->ShownText(), "Level 7");
    label->Layout();
    EXPECT_EQ(label->colour, Colour::Of("#2B2142"));

    label->colour = Colour::Of("#00FF00");  // a colour that was set stays when the style changes
    label->style = "body";
    label->Layout();
    EXPECT_EQ(label->colour, Colour::Of("#00FF00"));

    label->SetTerm("level_won_title");
    Words::SetLanguage("de");
    EXPECT_NE(label->ShownText(), "All sewn up!");
    Words::SetLanguage("en");
    EXPECT_EQ(label->ShownText(), "All sewn up!");
    label->SetText("as it is");
    EXPECT_EQ(label->ShownText(), "as it is");
}
