#pragma once

#include "Engine/Input/Key.h"
#include "View/LevelEditor/EditorTable.h"
#include "View/LevelEditor/RandomLevelTemplate.h"
#include "View/LevelEditor/RecordPanel.h"

// The level editor. Whoever builds levels drags, turns and stacks what lies on the table, and changes its records on the panel.
// After each change all is drawn anew, so nothing is ever out of date.
class LevelGeneratorController : public Component {
public:
    static inline int FirstLevel = 1;

    Ref<EditorTable> table;
    Ref<RecordPanel> panel;
    Ref<SceneObject> riggedDeckHolder;
    Ref<Label> levelLabel, stateLabel, messageLabel;

    void Reload(int level);
    // Whether the program may end now. When something isn't saved, it asks first.
    static bool MayLeave(Callback<> leave);
    static void Press(Key key);

    // ---- buttons
    void ProcessElementsAndSave();
    void OnLevelClicked();
    void OnUndoClicked();
    void OnRedoClicked();
    void OnAddClicked();
    void OnCopyClicked() { Change(&LevelDraft::CopySelected); }
    void OnRemoveClicked() { Change(&LevelDraft::RemoveSelected); }
    void OnRaiseClicked() { Change(&LevelDraft::RaiseSelected); }
    void OnLowerClicked() { Change(&LevelDraft::LowerSelected); }
    void OnTurnLeftClicked() { table->TurnBy(5); }
    void OnTurnRightClicked() { table->TurnBy(-5); }
    void OnTieClicked();  // a rope between two cards
    void OnSeveralClicked();
    void OnFacesClicked();
    void OnDoublesClicked();
    void OnScatterClicked();
    void OnCloserClicked() { table->Zoom(0.7f); }
    void OnFartherClicked() { table->Zoom(1 / 0.7f); }
    void OnAllClicked() { table->ShowAll(); }

private:
    void OnStarted() override;
    void Redraw();
    void Change(void (LevelDraft::*change)());
    void Nudge(Vector2 way);
    void UpdateRiggedDeck();
    void ShowPanel();
    std::string NextStep() const;  // of somebody who has saved a level
    void Say(std::string_view message) { messageLabel->SetText(message); }
    void AskToDrop(Callback<> drop);  // what isn't saved

    LevelDraft _draft;
    RandomLevelTemplateData _randomLevelTemplateData;
    bool _showsScattering = false;
    Callback<> _drop;
};
