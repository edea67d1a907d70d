#pragma once

#include "Engine/Input/Key.h"
#include "View/LevelEditor/EditorTable.h"
#include "View/LevelEditor/RandomLevelTemplate.h"
#include "View/LevelEditor/RecordPanel.h"

// The level editor. The user drags, rotates and stacks elements on the table, and changes their records in the panel. After each change
// everything is drawn again, so nothing can be out of date.
class LevelGeneratorController : public Component {
public:
    static inline int FirstLevel = 1;

    Ref<EditorTable> table;
    Ref<RecordPanel> panel;
    Ref<SceneObject> riggedDeckHolder;
    Ref<Label> levelLabel, stateLabel, messageLabel;

    void Reload(int level);
    // Returns whether the program may end now. If there are unsaved changes, returns false and asks the user, and calls `leave` if the user
    // wants to drop the changes.
    static bool CanLeaveOrAsk(Callback<> leave);
    static void Press(Key key);

    // ---- Buttons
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
    void OnTieClicked();  // adds a rope between two selected cards
    void OnSeveralClicked();
    void OnFacesClicked();
    void OnDoublesClicked();
    void OnScatterClicked();
    void OnCloserClicked() { table->Zoom(0.7f); }
    void OnFartherClicked() { table->Zoom(1 / 0.7f); }
    void OnAllClicked() { table->ShowAll(); }

private:
    void OnStarted() override;
    void OpenLevel(const std::string& number);
    void Redraw();
    void Change(void (LevelDraft::*change)());
    void Nudge(Vector2 offset);
    void UpdateRiggedDeck();
    void ShowPanel();
    std::string NextStep() const;  // what the user should do after saving
    void ShowMessage(std::string_view message) { messageLabel->SetText(message); }
    void AskToDiscardChanges(Callback<> drop);  // asks before unsaved changes are lost; calls drop at once if there are none

    LevelDraft _draft;
    RandomLevelTemplateData _randomLevelTemplateData;
    bool _isScatterPanelOpen = false;  // the panel shows the settings for random cards, not a part of the level
    Callback<> _onDiscard;
};
