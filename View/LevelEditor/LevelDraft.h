#pragma once

#include "GameMechanics/Data/LevelSettings.h"
#include "GameMechanics/TableElements/TableLayout.h"

// What the level editor changes of a level.
struct LevelDraftContent {
    TableLayout::Table elements;  // in drawing order
    std::vector<LevelEffectSettings> LevelEffects;
    std::vector<CardSettingsInfo> RankInfos;  // the deck in the order in which it is drawn
    ::RandomnessAlgorithm RandomnessAlgorithm = ::RandomnessAlgorithm::Fast;
    RECORD(LevelDraftContent, elements, LevelEffects, RankInfos, RandomnessAlgorithm)
};

// A level while it is laid out. It knows the level files of the project, never a downloaded one, and no screen.
class LevelDraft {
public:
    LevelDraftContent content;

    int Number() const { return _number; }
    // An empty one when there is no such file yet. Throws for one that can't be read.
    void Load(int number);
    bool IsChanged() const;
    // Writes the file, unless it would say the same. The answer is what is wrong with the level; then nothing is written.
    std::string Save();

    // ---- what can be taken back
    void BeforeChange();
    bool Undo() { return Restore(_before, _after); }
    bool Redo() { return Restore(_after, _before); }

    // ---- the level as it would be saved now: with its ids, places and covers
    LevelSettings Build() const;
    static LevelDraftContent Finish(LevelDraftContent content);

    // ---- elements. Those named by their place in the drawing order end up at the places that are answered.
    using Places = std::vector<size_t>;
    // On top, or below all others. What names each other among them still does so.
    Places Add(TableLayout::Table added, bool isBelow = false);
    void Remove(const Places& places);
    Places Copy(const Places& places);
    Places Raise(const Places& places);  // over the next thing that they lie under
    Places Lower(const Places& places);
    // Of cards that lie at the same place at the same angle only the last one stays.
    int DeleteCardsFromSamePosition();
    // Each colour of a runway gets a plane. Without runways there are none.
    void TryUpdateLevelEffects();

    // The list of layouts, once this level's board is no longer laid out there.
    static std::string MarkAsEdited(const std::string& layouts, int number);

private:
    bool Restore(std::vector<LevelDraftContent>& from, std::vector<LevelDraftContent>& to);
    int32_t NewId() const;

    int _number = 0;
    LevelSettings _file;  // as it was read or written last
    LevelDraftContent _stored;
    std::vector<LevelDraftContent> _before, _after;
};
