#pragma once

#include "Engine/Templates/Template.h"
#include "Model/LiveEvents/MiniGameModel.h"
#include "View/Home/HomeScreenController.h"
#include "View/LiveEvents/EventIcon.h"

// A game beside the room. What a won level has brought to play with flies to it.
class MiniGameIcon : public EventIcon {
public:
    TemplateRef preview;    // announces the game
    std::string claimTerm;  // says so in place of the time, as long as there is something to play with

    // What the last level has brought flies to the icon. A game's step at home (HomeOrder.h).
    template <class Icon>
    static Routine ShowEarned(Ref<HomeScreenController> home, HomeNews news) {
        for (auto& icon : home->leftColumn->FindAllBelow<Icon>())
            icon->FlyEarned(news);
        co_return;
    }

protected:
    void FlyEarned(const HomeNews& news);
    void OnCreated() override;
    std::optional<std::string> FindTimeLabel() const override;
    bool IsAnnounced() const override { return Game().ShowPreview(); }
    void OnClick() override;

    virtual MiniGameModel& Game() const = 0;
    virtual void OpenGame() = 0;
};
