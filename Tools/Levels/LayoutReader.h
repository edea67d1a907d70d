#pragma once

#include "Layout.h"
#include "Utility/Text/ScriptWord.h"

#include <span>

// Reads the lines of one level. A word puts cards or other elements on the table, or changes the cards of the last line that put any. Each
// word registers itself at the end of its .cpp and is described in Layout.h:
//
//     LAYOUT_WORD(tall, [](LayoutReader& level, ScriptLine&) { level.Target.isTall = true; })
class LayoutReader {
public:
    explicit LayoutReader(Layout& target) : Target(target) {}

    Layout& Target;

    void Read(std::string_view word, ScriptLine& line);

    void AddCard(float x, float y, float angle = 0);
    int32_t AddElement(const TableElementSettings& element) { return AddElement(ClonePtr<TableElementSettings>(element.Clone())); }
    int32_t AddElement(ClonePtr<TableElementSettings> element);  // returns its id

    std::span<CardSettingsInfo> LastCards();  // the cards of the last line that put any
    void AddEffect(const CardEffectSettings& effect);  // on LastCards()

    static constexpr BoxEffectSettings FriendlyCrate{.StartOpen = true, .OpenDuration = 3, .CloseDuration = 2, .InitialCounter = 3};

    static int CountCards(ScriptLine& line);
    static CardFilter ReadFilter(ScriptLine& line);
    static std::vector<CardFilter> ReadFilters(ScriptLine& line);  // all remaining words
    static SpawnRect ReadArea(ScriptLine& line);

private:
    size_t _firstOfLastCards = 0;
};

using LayoutWord = ScriptWord<LayoutReader>;

#define LAYOUT_WORD(name, ...) static const bool isLayoutWord_##name = LayoutWord::Register(#name, __VA_ARGS__);
