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

// Something on the table that is explained when the player first sees it.
struct FirstMeeting {
    enum class Moment : uint8_t { LiesOpen, Fits };

    TutorialStep Step;
    std::variant<CardEffectType, CardType, TableElementType, bool (*)(Card&)> Subject;
    Moment When = Moment::LiesOpen;  // Fits: the player is told to tap the card, so it must fit

    static std::span<const FirstMeeting> All();
    static void FinishAllOn(TableController& table);
    bool IsWith(TableElement& element) const;
    bool CanBeSeen(TableElement& element) const;  // now: nothing lies on it, and it still has what is explained
    std::string Term(TableElement& element) const;  // key of the text, made from the name of the step
};

// Explains everything that lies on the table at the start and is new to the player. Shows one thing after the
// other, each as soon as it lies open.
class FirstMeetings : public LevelPart {
public:
    void Initialize(LevelViewController& level) override;
    void OnLevelSettled() override { StopRoutines(); }

private:
    Routine Introduce();
    Routine Show(FirstMeeting meeting, TableElement& element);

    Ref<LevelViewController> _levelViewController;
};
