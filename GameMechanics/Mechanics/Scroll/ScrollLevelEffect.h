#pragma once

#include "GameMechanics/Controllers/LevelEffectController.h"

// A level that is higher than the screen. The player sees the table through a window, and the table scrolls down when its lowest cards
// have left. Cards above the window can't be played yet.
class ScrollLevelEffect final : public BaseLevelEffect {
public:
    static constexpr auto Type = LevelEffectType::Scroll;
    static constexpr float WindowTop = 510;  // y position of the window's upper edge, before the table has scrolled

    ScrollLevelEffect(SolitaireEngine& engine, const LevelEffectSettings& settings);

    float Scrolled() const { return _yOffset - _startOffset; }
    bool HasHiddenCards() const { return HighestCardTop() > WindowTop + Scrolled(); }
    // Returns the y position at which the screen should show the table, in units of the level file. The table doesn't scroll further
    // than necessary to see all cards. The first call that finds no hidden cards stores that limit, and later calls can only raise it.
    float YOffset();

    std::string Describe() const override;
    void OnTableInitialized() override;
    void OnUndoAction(BaseUndoAction&) override { CalculateOffset(); }
    void AddAutoCompleteActions(BaseUserAction& owner, List<BaseUserAction*>& actions) override;

    // CalculateOffset() is called after each move and each complete undo. IncludeNewCards() adds a hiding effect to the cards that
    // were created since its last call, and returns how many elements there were before.
    void CalculateOffset();
    size_t IncludeNewCards();
    void ForgetCardsSince(size_t count);

private:
    std::optional<float> FindLowestPosition() const;  // y position of the lowest element that stops the table
    float HighestCardTop() const;                // y position of its upper edge
    void UpdateHiddenEffects();

    CardEffectSettings _hidden;
    size_t _includedElements = 0;                     // number of table elements that IncludeNewCards() has already looked at
    float _startOffset = 0, _yOffset = 0;  // y position of the lowest element, at the start and now
    std::optional<float> _realMaxOffset;
};
