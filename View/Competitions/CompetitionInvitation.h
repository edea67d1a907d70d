#pragma once

#include "Engine/Text/Label.h"
#include "Model/Competitions/Competition.h"
#include "View/Popup/Popup.h"

// Says what a competition is about: with a lock before its level, then how to join, later how to win. Opened from the
// leaderboard, it leads back there.
class CompetitionInvitation : public Popup {
public:
    enum class From : uint8_t { Home, Leaderboard };

    Ref<Label> timerLabel, lblPlay;
    Ref<SceneObject> imgLock;
    Ref<AtlasImage> btnPlayImg;
    Ref<Label> description;  // where it says something else to those who have joined
    std::string joinTerm, joinedTerm;
    std::string unlockTerm = "SolitaireCup/solitaire_cup_unlock_level";  // on the button, with the level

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

    bool HasContent() const override { return _event; }
    void OnStart() override;
    void OnClose() override;
    virtual void Play();  // those who have unlocked it first need a name
    virtual void OpenLeaderboard() = 0;
    Competition& Event() const { return *_event; }

private:
    void OnSecond();
    void OnPlayButtonClicked();

    Competition* _event = nullptr;
    From _from = From::Home;
};
