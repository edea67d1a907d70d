#pragma once

#include "Engine/Templates/Template.h"
#include "Model/LiveEvents/MiniGameModel.h"
#include "View/Home/HomeScreenController.h"
#include "View/LiveEvents/EventIcon.h"

// The icon of a mini game on the home screen. What a won level has brought for the game flies to the icon.
class MiniGameIcon : public EventIcon {
public:
    TemplateRef preview;    // popup that announces the game
    std::string claimTerm;  // text in place of the time while the player can pay for a move

    // What the last level has brought flies to the icon. A game's step at home (HomeOrder.h).
    template <class Icon>
    static Routine ShowEarned(Ref<HomeScreenController> home, LevelOutcome outcome) {
        for (auto& icon : home->leftColumn->FindAllInSubtree<Icon>())
            icon->FlyEarned(outcome);
        co_return;
    }

protected:
    void FlyEarned(const LevelOutcome& outcome);
    void OnCreated() override;
    std::optional<std::string> FindTimeLabel() const override;
    bool IsAnnounced() const override { return Game().ShowPreview(); }
    void OnClick() override;

    virtual MiniGameModel& Game() const = 0;
    virtual void OpenGame() = 0;
};
