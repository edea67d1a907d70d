#pragma once

#include "Engine/Input/TouchHandler.h"
#include "Utility/Event.h"
#include "View/Level/LevelPicture.h"
#include "View/LevelEditor/LevelDraft.h"

// The table of the level editor. It shows the level as it looks in the game, and frames around what is selected. Fingers select
// there, drag, turn and resize.
class EditorTable : public Component, public TouchHandler {
public:
    Ref<SceneObject> holder;  // of the level, below this object: its cards must not be played
    TemplateRef frame, handle;
    bool showsFaces = false;       // also those of covered cards
    bool addsToSelection = false;  // by a tap
    Event<> selected{"selected in the editor"}, changed{"changed in the editor"};

    void Edit(LevelDraft& draft);  // which lives as long as the table, and is drawn next
    void Draw();                   // again, whatever has changed
    // Until the next drawing; none when the level can't be dealt.
    Ref<LevelPicture> Picture() const { return _picture; }

    void Mark(std::string fault);  // all that it names
    void Select(LevelDraft::Places places);
    void TurnBy(float degrees);

    Vector2 Middle() const { return _seen.Centre(); }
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

    bool TakesDrags() const override { return true; }
    void OnPress(const Touch& touch) override { _gesture = Gesture::None; }
    void OnClick(const Touch& touch) override;
    void OnDragBegin(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch& touch) override;

    void Show(Rect seen);
    void DrawLevel();
    void DrawFrames();
    Ref<SceneObject> AddFrame(const Place& place, std::string_view name, Colour colour);
    Ref<SceneObject> AddHandle(const Handle& added);

    TableElementSettings& Element(size_t place) const { return *_draft->content.elements[place]; }
    bool IsSelected(size_t place) const;
    bool IsMarked(size_t place) const;
    Ref<TableViewRenderer> ViewOf(size_t place) const;
    Place PlaceOf(size_t place) const;  // what it takes up, also of what has no size of its own
    bool Contains(size_t place, Vector2 point) const;
    Vector2 ToTable(Vector2 world) const;
    void MoveSelected(FunctionRef<void(Place&)> move);
    void ChangeArea(const SpawnRect& before, Vector2 end);
    void SelectWithin(Rect band);

    LevelDraft* _draft = nullptr;
    Ref<LevelPicture> _picture;
    Ref<SceneObject> _frames;
    std::vector<Ref<SceneObject>> _ownFrames;  // of what is selected: they move with it
    std::vector<Handle> _handles;
    Rect _seen;
    std::string _fault;

    Gesture _gesture = Gesture::None;
    SpawnRect _area;  // that is dragged
    Vector2 _start;
    std::vector<Dragged> _dragged;
};
