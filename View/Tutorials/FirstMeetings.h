#pragma once

#include "Model/Tutorial/TutorialStep.h"
#include "View/Level/LevelPart.h"

#include <span>
#include <string>
#include <variant>

class Card;
class TableController;
class TableElement;
enum class CardEffectType : int32_t;
enum class CardType : int32_t;
enum class TableElementType : int32_t;

// Explains a kind of card, effect or element when the player first sees it on the table.
struct ElementExplanation {
    enum class Moment : uint8_t { LiesOpen, Fits };

    TutorialStep Step;
    std::variant<CardEffectType, CardType, TableElementType, bool (*)(Card&)> Subject;
    Moment When = Moment::LiesOpen;  // Fits: the text tells the player to tap the card, so wait until it fits the waste

    static std::span<const ElementExplanation> All();
    static void FinishAllOn(TableController& table);
    bool Matches(TableElement& element) const;
    bool CanBeShown(TableElement& element) const;  // returns whether the element can be explained now, see When
    std::string Term(TableElement& element) const;  // key of the text, made from the name of the step
};

// Explains everything that lies on the table at the start and is new to the player, one thing after the other. Waits with each thing until
// no card covers it.
class FirstMeetings : public LevelPart {
public:
    void Initialize(LevelViewController& level) override;
    void OnLevelSettled() override { StopRoutines(); }

private:
    Routine Introduce();
    Routine Show(ElementExplanation meeting, TableElement& element);

    Ref<LevelViewController> _levelViewController;
};
