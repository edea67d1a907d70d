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

// A kind of card, effect or element that is explained when the player first sees it on the table.
struct FirstMeeting {
    enum class Moment : uint8_t { LiesOpen, Fits };

    TutorialStep Step;
    std::variant<CardEffectType, CardType, TableElementType, bool (*)(Card&)> Subject;
    Moment When = Moment::LiesOpen;  // Fits: the text tells the player to tap the card, so wait until it fits the waste

    static std::span<const FirstMeeting> All();
    static void FinishAllOn(TableController& table);
    bool Matches(TableElement& element) const;
    bool CanBeSeen(TableElement& element) const;  // returns whether it can be explained now, see When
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
    Routine Show(FirstMeeting meeting, TableElement& element);

    Ref<LevelViewController> _levelViewController;
};
