#pragma once

#include "Engine/Input/TouchHandler.h"
#include "Utility/Event.h"
#include "View/Level/LevelPicture.h"
#include "View/LevelEditor/LevelDraft.h"

// The table of the level editor. Shows the level as it looks in the game, with frames around the selected elements. The user selects,
// drags, rotates and resizes elements here.
class EditorTable : public Component, public TouchHandler {
public:
    Ref<SceneObject> holder;  // parent of the level; below this object, so that its cards get no taps
    TemplateRef frame, handle;
    bool showsFaces = false;  // shows the faces of covered cards, too
    bool addsToSelection = false;  // a tap adds to the selection
    Event<> selected{"selected in the editor"}, changed{"changed in the editor"};

    void Edit(LevelDraft& draft);  // the draft must live as long as the table; call Draw() next
    void Draw();  // draws everything again, after any change
    // Valid until the next Draw(). Empty if the level can't be dealt.
    Ref<LevelPicture> Picture() const { return _picture; }

    void Mark(std::string fault);  // marks all elements that the fault names
    void Select(LevelDraft::Indices indices);
    void TurnBy(float degrees);

    Vector2 Middle() const { return _visibleArea.Centre(); }
    void Zoom(float factor);
    void ShowAll();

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

    bool AcceptsDrags() const override { return true; }
    void OnPress(const Touch& touch) override { _gesture = Gesture::None; }
    void OnClick(const Touch& touch) override;
    void OnDragBegin(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch& touch) override;

    void Show(Rect seen);
    void DrawLevel();
    void DrawFrames();
    void AddFramesOf(size_t index);
    void AddHandlesOf(size_t index);
    Ref<SceneObject> AddFrame(const Place& place, std::string_view name, Colour colour);
    Ref<SceneObject> AddHandle(const Handle& added);

    TableElementSettings& Element(size_t index) const { return *_draft->content.elements[index]; }
    bool IsSelected(size_t index) const;
    bool IsMarked(size_t index) const;
    Ref<TableViewRenderer> ViewOf(size_t index) const;
    Place PlaceOf(size_t index) const;  // the area that the element takes up, even if its record has no size
    bool Contains(size_t index, Vector2 point) const;
    Vector2 ToTable(Vector2 world) const;
    void MoveSelected(FunctionRef<void(Place&)> move);
    void ChangeArea(const SpawnRect& before, Vector2 dragEnd);
    void SelectWithin(Rect band);

    LevelDraft* _draft = nullptr;
    Ref<LevelPicture> _picture;
    Ref<SceneObject> _frames;
    std::vector<Ref<SceneObject>> _guidesOfSelection;  // frames and handles that move along when the selected elements are dragged
    std::vector<Handle> _handles;
    Rect _visibleArea;
    std::string _fault;

    Gesture _gesture = Gesture::None;
    SpawnRect _area;  // the spawn area that is being dragged
    Vector2 _start;
    std::vector<Dragged> _dragged;
};
