#pragma once

#include "GameMechanics/Controllers/LevelEffectController.h"

// A level that is higher than the screen. The table is seen through a window, and comes down as its lower cards go. Cards
// above the window can't be played yet.
class ScrollLevelEffect final : public BaseLevelEffect {
public:
    static constexpr auto Type = LevelEffectType::Scroll;
    static constexpr float WindowTop = 510;  // when nothing has been scrolled yet

    ScrollLevelEffect(SolitaireEngine& engine, const LevelEffectSettings& settings);

    float Scrolled() const { return _yOffset - _startOffset; }
    bool HasHiddenCards() const { return HighestCard() > WindowTop + Scrolled(); }
    // Where the table should lie, in units of the level file. It comes down no further than it takes to see all cards; this
    // is settled once, when it is asked for.
    float YOffset();

    std::string Describe() const override;
    void OnTableInitialized() override;
    void OnUndoAction(BaseUndoAction&) override { CalculateOffset(); }
    void AddAutoCompleteActions(BaseUserAction& owner, List<BaseUserAction*>& actions) override;

    // After a move, and when all of a move has been taken back. Cards that came onto the table since the last time can be
    // hidden, too, from now on; the answer is how many elements there had been before.
    void CalculateOffset();
    size_t IncludeNewCards();
    void ForgetCardsSince(size_t count);

private:
    std::optional<float> FindLowest() const;  // of what holds the table up
    float HighestCard() const;                // its upper edge
    void UpdateHiddenEffects();

    CardEffectSettings _hidden;
    size_t _known = 0;                         // elements of the table, from its first on
    float _startOffset = 0, _yOffset = 0;      // of the lowest element, at first and now
    std::optional<float> _realMaxOffset;
};
