#pragma once

#include "GameMechanics/Data/LevelSettings.h"
#include "GameMechanics/TableElements/TableLayout.h"

// The part of a level that the level editor changes.
struct LevelDraftContent {
    TableLayout::Table elements;  // in drawing order
    std::vector<LevelEffectSettings> LevelEffects;
    std::vector<CardSettingsInfo> RankInfos;  // the cards of the deck, in the order in which the player draws them
    ::RandomnessAlgorithm RandomnessAlgorithm = ::RandomnessAlgorithm::Fast;
    RECORD(LevelDraftContent, elements, LevelEffects, RankInfos, RandomnessAlgorithm)
};

// A level in the editor: loads, changes and saves it, and undoes changes. Only uses the level files of the project, never downloaded ones.
// Doesn't need a screen.
class LevelDraft {
public:
    LevelDraft();
    explicit LevelDraft(std::string assets) : _assets(std::move(assets)) {}  // assets: another folder than the game's own assets

    using Indices = std::vector<size_t>;
    LevelDraftContent content;
    Indices selected;  // indices of content.elements, in ascending order

    int Number() const { return _number; }
    // Starts an empty level if there is no such file yet. Throws if the file can't be read.
    void Load(int number);
    bool IsChanged() const;
    // Writes the level file, unless nothing has changed. If the level has a fault, returns the fault and writes nothing.
    std::string Save();
    LevelSettings Build() const;  // returns the level as it would be saved now
    // Call this after every change. Numbers the elements from 1 in drawing order, as in the file, and adds the settings that a newly chosen
    // effect needs.
    void NumberAndCompleteElements();

    // ---- Undo
    // Call SaveUndoState() before every change: it saves the current state.
    void SaveUndoState();
    bool Undo() { return Restore(_undoStack, _redoStack); }
    bool Redo() { return Restore(_redoStack, _undoStack); }

    // ---- Elements
    // Adds elements on top of all others, or below them. They get new ids, and their references to each other are changed accordingly.
    void Add(TableLayout::Table added, bool isBelow = false);
    void MoveSelected(FunctionRef<void(TableElementSettings::Place& place)> move);
    // Call this after the user has typed a new position into a record: also moves the record's other positions.
    void MoveRelatedPositions();
    void Nudge(Vector2 offset);  // one undo reverts all nudges in a row
    void RemoveSelected();
    void CopySelected();
    void RaiseSelected();  // moves each selected element above the next element that covers it
    void LowerSelected();
    // Removes each card that has the same position and angle as a later card. Returns the number of removed cards.
    int DeleteCardsFromSamePosition();
    // Adds a plane for each colour of a runway, if there is none yet. Removes the planes if there are no runways.
    void TryUpdateLevelEffects();

    // Returns the text of levels.txt, with the word "edited" instead of the layout of this level.
    static std::string MarkAsEdited(const std::string& layouts, int number);

private:
    struct State {
        LevelDraftContent content;
        Indices selected;
    };
    static LevelDraftContent AddCalculatedSettings(LevelDraftContent content);
    bool Restore(std::vector<State>& from, std::vector<State>& to);
    void Insert(TableLayout::Table added, size_t first);
    void Remove(const Indices& indices);

    std::string _assets;
    int _number = 0;
    LevelSettings _savedLevel;  // the level as it was last read or written
    LevelDraftContent _savedContent;  // the part of _savedLevel that the editor changes
    std::vector<State> _undoStack, _redoStack;
    Indices _lastNudged;  // the elements that the last change has moved by an arrow key; empty if it was another change
};
