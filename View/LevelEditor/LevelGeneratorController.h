#pragma once

#include "Engine/Input/Key.h"
#include "Engine/Input/TouchHandler.h"
#include "View/Level/LevelPicture.h"
#include "View/LevelEditor/LevelDraft.h"
#include "View/LevelEditor/RandomLevelTemplate.h"
#include "View/LevelEditor/RecordPanel.h"

// The level editor. It shows a level as it looks in the game; whoever builds levels drags, turns and stacks what lies there, and
// changes its records on the panel. After each change the whole table is drawn anew, so nothing of it is ever out of date.
class LevelGeneratorController : public Component, public TouchHandler {
public:
    static inline int FirstLevel = 1;

    Ref<SceneObject> holder, riggedDeckHolder;
    Ref<RecordPanel> panel;
    Ref<Label> levelLabel, stateLabel, messageLabel;
    TemplateRef frame, handle;

    void Reload(int level);
    // Whether the program may end now. If something isn't saved, it asks first.
    static bool MayLeave(Callback<> leave);
    static void Press(Key key);

    // ---- buttons
    void ProcessElementsAndSave();
    void OnLevelClicked();
    void OnUndoClicked();
    void OnRedoClicked();
    void OnAddClicked();
    void OnCopyClicked();
    void OnRemoveClicked();
    void OnRaiseClicked();
    void OnLowerClicked();
    void OnTurnLeftClicked() { TurnBy(5); }
    void OnTurnRightClicked() { TurnBy(-5); }
    void OnTieClicked();  // a rope between two cards
    void OnSeveralClicked();
    void OnFacesClicked();
    void OnDoublesClicked();
    void OnScatterClicked();
    void OnCloserClicked() { Zoom(0.7f); }
    void OnFartherClicked() { Zoom(1 / 0.7f); }
    void OnAllClicked();

private:
    using Place = TableElementSettings::Place;
    enum class Gesture : uint8_t { None, Select, Move, Turn, Resize, MoveArea, ResizeArea };
    struct Handle {
        Gesture gesture;
        Vector2 position;
        SpawnRect area;
    };
    struct Dragged {
        Ref<SceneObject> object;
        Vector3 start;
    };

    void OnStarted() override;
    bool TakesDrags() const override { return true; }
    void OnClick(const Touch& touch) override;
    void OnDragBegin(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch& touch) override;

    // ---- the picture
    void Redraw();
    void DrawLevel();
    void DrawDeck();
    void DrawFrames();
    void AddFrame(const Place& place, std::string_view name, Colour colour);
    void AddHandle(Handle added);
    void ShowPanel();
    void Say(std::string_view message) { messageLabel->SetText(message); }
    void Zoom(float factor);
    Vector2 ToTable(Vector2 world) const;
    Ref<TableViewRenderer> ViewOf(size_t place) const;
    Place PlaceOf(size_t place) const;  // what it takes up, also of what has no size of its own

    // ---- what is selected
    void Select(LevelDraft::Places places);
    bool IsSelected(size_t place) const;
    bool Contains(size_t place, Vector2 point) const;
    TableElementSettings& Element(size_t place) const { return *_draft.content.elements[place]; }
    template <class Change>
    void ChangeSelected(Change change);
    bool KeepSelected(FunctionRef<bool()> change);
    void TurnBy(float degrees);
    void MoveBy(Vector2 way);

    LevelDraft _draft;
    LevelDraft::Places _selected;  // in drawing order
    RandomLevelTemplateData _randomLevelTemplateData;
    Ref<LevelPicture> _picture;
    Ref<SceneObject> _frames;
    Rect _seen;
    Gesture _gesture = Gesture::None;
    std::vector<Handle> _handles;
    Handle _held{};
    Vector2 _start;
    std::vector<Dragged> _dragged;
    bool _isAddingToSelection = false, _showsFaces = false, _showsScattering = false;
};
