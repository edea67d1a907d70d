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

// Something on the table that is explained when somebody first sees it.
struct FirstMeeting {
    enum class Moment : uint8_t { LiesOpen, Fits };

    TutorialStep Step;
    std::variant<CardEffectType, CardType, TableElementType, bool (*)(Card&)> Subject;
    Moment When = Moment::LiesOpen;  // Fits: one is told to tap it, and can do so

    static std::span<const FirstMeeting> All();
    static void FinishAllOn(TableController& table);
    bool IsWith(TableElement& element) const;
    bool CanBeSeen(TableElement& element) const;  // now: nothing lies on it, and it still is what is explained
    std::string Term(TableElement& element) const;  // follows from the step's name
};

// Goes through all that lies on the table at the start and is new to the player, one after another, as soon as each lies open.
class FirstMeetings : public LevelPart {
public:
    void Initialize(LevelViewController& level) override;
    void OnLevelSettled() override { StopRoutines(); }

private:
    Routine Introduce();
    Routine Show(FirstMeeting meeting, TableElement& element);

    Ref<LevelViewController> _levelViewController;
};
