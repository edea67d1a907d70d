#pragma once

#include "Engine/Templates/Template.h"
#include "Model/LiveEvents/MiniGameModel.h"
#include "View/Home/HomeScreenController.h"
#include "View/LiveEvents/EventIcon.h"

// The icon of a mini game on the home screen. The game's currency that the player gets in a won level flies to the icon.
class MiniGameIcon : public EventIcon {
public:
    TemplateRef preview;    // popup that announces the game
    std::string claimTerm;  // text shown instead of the remaining time while the player can pay for a move; may be empty

    // Lets the currency that the player got in the last level fly to the icon. Each game registers this function with HOME_STEP.
    template <class Icon>
    static Routine ShowEarnedCurrency(Ref<HomeScreenController> home, LevelOutcome outcome) {
        for (auto& icon : home->icons->FindAll<Icon>())
            icon->FlyEarnedCurrency(outcome);
        co_return;
    }

protected:
    void FlyEarnedCurrency(const LevelOutcome& outcome);
    void OnCreated() override;
    std::optional<std::string> FindTimeLabel() const override;
    bool IsAnnounced() const override { return Game().ShowPreview(); }
    void OnClick() override;

    virtual MiniGameModel& Game() const = 0;
    virtual void OpenGame() = 0;
};
