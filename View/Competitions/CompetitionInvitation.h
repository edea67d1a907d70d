#pragma once

#include "Engine/Text/Label.h"
#include "Model/Competitions/Competition.h"
#include "View/Popup/Popup.h"

// Explains a competition: which level unlocks it, then how to join, and after joining how to win. If the popup was opened from the
// leaderboard, the leaderboard opens again when the popup is closed.
class CompetitionInvitation : public Popup {
public:
    enum class From : uint8_t { Home, Leaderboard };

    Ref<Label> timerLabel, lblPlay;
    Ref<SceneObject> imgLock;
    Ref<AtlasImage> btnPlayImg;
    Ref<Label> description;  // empty unless players who have joined see another text
    std::string joinTerm, joinedTerm;
    // Text of the button while the competition is locked, with a placeholder for the level that unlocks it.
    std::string unlockTerm = "SolitaireCup/solitaire_cup_unlock_level";

protected:
    template <class T>
    static Ref<T> Open(std::string_view path, Competition& event, From from) {
        if (event.Stage() == CompetitionStage::None)
            return {};
        auto popup = FromTemplate<T>(path);
        popup->_event = &event;
        popup->_from = from;
        return popup;
    }

    bool HasContent() const override { return _event && _event->Record(); }  // it may have ended since Open()
    void OnStart() override;
    void OnClose() override;
    virtual void Play();  // starts a level, or asks for a name if the competition is unlocked and the player has none
    virtual void OpenLeaderboard() = 0;
    Competition& Event() const { return *_event; }

private:
    void OnSecondPassed();
    void OnPlayButtonClicked();

    Competition* _event = nullptr;
    From _from = From::Home;
};
