#include "Engine/Clips/ClipPlayer.h"
#include "Engine/Scene/CanvasGroup.h"
#include "Engine/Scene/World.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Templates/Template.h"
#include "Utility/Resources.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

namespace {
class Knob : public Component {
public:
    Event<> click;

private:
    int weight = 1;
};

class Panel : public Component {
public:
    int okClicks = 0;
    int knobsAtCreation = -1;
    Ref<Knob> ok;
    std::vector<Ref<Knob>> all;
    Vector2 reach;

    void OnCreated() override { knobsAtCreation = ok ? static_cast<int>(all.size()) : 0; }
    void OnOk() { ++okClicks; }
};

struct FancyPanel : Panel {};
struct FanciestPanel : FancyPanel {};

struct Templates : testing::Test {
    World world;
    std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / "templates-test";
    std::string oldFolder = Resources::Folder();

    Templates() {
        Resources::SetFolder(folder.string());
        std::filesystem::create_directories(folder / "Resources");
        Write("Base", R"({"partial": true, "components": {"FancyPanel": {"ok": "@Ok", "all": ["@Ok", "@Row/Ok2"], "reach": [3, 4]}},
            "children": [{"name": "Ok", "components": {"Knob": {}}, "on": {"click": "Panel.OnOk"}},
                         {"name": "Row", "children": [{"name": "Ok2", "components": {"Knob": {"weight": 5}}}]}]})");
    }
    ~Templates() override {
        std::filesystem::remove_all(folder);
        Resources::SetFolder(oldFolder);
        Template::ClearCache();
    }
    void Write(const char* name, const char* text) {
        Template::ClearCache();
        std::ofstream(folder / "Resources" / (std::string(name) + ".json")) << text;
    }
};
}  // namespace

COMPONENT(Knob, Component, click, weight)
COMPONENT(Panel, Component, ok, all, reach, OnOk)
COMPONENT(FancyPanel, Panel)
COMPONENT(FanciestPanel, FancyPanel)

TEST_F(Templates, InheritAndOverrideUsedTemplate) {
    Write("Popup", R"({"use": "Base", "name": "Popup", "components": {"FancyPanel": {"reach": [5, 6]}},
        "children": [{"name": "Ok", "rect": {"anchor": "top", "position": [0, -10], "size": [100, 40]}}, {"name": "New"}]})");
    auto popup = SceneObject::FromTemplate("Popup");
    auto panel = popup->Get<Panel>();
    EXPECT_EQ(panel->knobsAtCreation, 2);  // references are set before OnCreated() runs
    EXPECT_EQ(panel->reach, (Vector2{5, 6}));
    EXPECT_EQ(popup->ChildCount(), 3);
    EXPECT_FLOAT_EQ(panel->ok->Object().WorldRect().max.y, popup->WorldRect().max.y - 10);
    panel->ok->click.Raise();
    EXPECT_EQ(panel->okClicks, 1);
}

TEST_F(Templates, DerivedComponentReplacesBaseComponent) {
    Write("Popup", R"({"use": "Base", "components": {"FanciestPanel": {"ok": null}}})");
    auto popup = SceneObject::FromTemplate("Popup");
    ASSERT_EQ(popup->Components().size(), 1u);
    auto panel = popup->Get<FanciestPanel>();
    EXPECT_EQ(panel->reach, (Vector2{3, 4}));
    EXPECT_EQ(panel->all.size(), 2u);
    EXPECT_FALSE(panel->ok);
}

TEST_F(Templates, ReportErrorsWithoutLeavingObjects) {
    struct Case {
        const char* text;
        const char* error;
    };
    int before = World::Get().SceneRoot().ChildCount();
    for (auto [text, error] : {
             Case{R"({"components": {"Knobb": {}}})", "template Bad: root: Knobb: there is no such component"},
             {R"({"name": "A", "components": {"Knob": {"size": 1}}})", "template Bad: A: Knob.size: there is no such field"},
             {R"({"use": "Base", "components": {"FancyPanel": {"ok": "@Cancel"}}})",
              "template Bad: root: FancyPanel.ok: there is no \"Cancel\" below"},
             {R"({"use": "Base", "components": {"FancyPanel": {"ok": "@Row"}}})",
              "template Bad: root: FancyPanel.ok: @Row is of another kind"},
             {R"({"use": "Base", "children": [{"name": "Ok", "on": {"click": "Panel.OnNo"}}]})",
              "template Bad: Ok: on click: Panel has no operation \"OnNo\""},
             {R"({"use": "Base", "children": [{"name": "Ok2"}]})",
              "template Bad: the used template has its \"Ok2\" below \"Row\": change it there, or call this one otherwise"},
             {R"({"use": "Bad"})", nullptr},
             {R"({"colour": 1})", "template Bad: an object has no \"colour\""},
         }) {
        Write("Bad", text);
        try {
            SceneObject::FromTemplate("Bad");
            ADD_FAILURE() << text;
        } catch (const std::exception& thrown) {
            if (error)
                EXPECT_STREQ(thrown.what(), error);
        }
    }
    EXPECT_EQ(World::Get().SceneRoot().ChildCount(), before);
}

TEST_F(Templates, ClipPlayerAnimatesFromOriginalPositions) {
    std::filesystem::create_directories(folder / "Resources/Clips");
    Write("Clips/Leap", R"({"duration": 1, "tracks": [
        {"target": "Ear", "ease": "Linear", "position": [[0, 0, 10], [1, 0, 50]], "rotation": [[0, 0], [0.5, 90]], "alpha": [[0, 1], [1, 0]]}]})");
    auto cat = SceneObject::Create("Cat"), ear = SceneObject::Create("Ear", cat);
    ear->SetAnchoredPosition({3, 100});
    auto group = ear->Add<CanvasGroup>();
    auto player = cat->Add<ClipPlayer>();
    player->folder = "Clips";
    int ends = 0;
    player->finished.Subscribe(*player, [&ends] { ++ends; });
    world.Step(0.01f);
    for (int round = 0; round < 3; ++round) {
        player->Play("Leap");
        EXPECT_EQ(ear->AnchoredPosition(), (Vector2{3, 110}));
        world.Step(0.5f);
        EXPECT_NEAR(ear->AnchoredPosition().y, 130, 0.01f);
        EXPECT_NEAR(ear->LocalRotation().Degrees().z, 90, 0.01f);
        EXPECT_NEAR(group->alpha, 0.5f, 0.01f);
        if (round == 0)
            player->Stop();
        world.Step(0.6f);
    }
    EXPECT_EQ(ends, 2);
    EXPECT_EQ(ear->AnchoredPosition(), (Vector2{3, 150}));
}
