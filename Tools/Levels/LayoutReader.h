#pragma once

#include "Layout.h"
#include "Utility/Text/ScriptWord.h"

#include <span>

// The level whose lines are being read. Its words put cards and other things on the table, or change the cards of the last
// line that put any. A word enters itself at the end of its .cpp, and has its line in Layout.h:
//
//     LAYOUT_WORD(tall, [](LayoutReader& level, ScriptLine&) { level.Target.isTall = true; })
//
class LayoutReader {
public:
    explicit LayoutReader(Layout& target) : Target(target) {}

    Layout& Target;

    void Read(std::string_view word, ScriptLine& line);

    void PutCard(float x, float y, float angle = 0);
    int32_t PutElement(const TableElementSettings& element) { return PutElement(Held<TableElementSettings>(element.Clone())); }
    int32_t PutElement(Held<TableElementSettings> element);  // its id

    std::span<CardSettingsInfo> LastCards();  // those of the last line that put any
    void PutEffect(const CardEffectSettings& effect);  // on these

    static constexpr BoxEffectSettings FriendlyCrate{.StartOpen = true, .OpenDuration = 3, .CloseDuration = 2, .InitialCounter = 3};

    static int CountCards(ScriptLine& line);
    static CardFilter ReadFilter(ScriptLine& line);
    static std::vector<CardFilter> ReadFilters(ScriptLine& line);  // all that are left
    static SpawnRect ReadArea(ScriptLine& line);

private:
    size_t _first = 0;
};

using LayoutWord = ScriptWord<LayoutReader>;

#define LAYOUT_WORD(name, ...) static const bool isLayoutWord_##name = LayoutWord::Enter(#name, __VA_ARGS__);
