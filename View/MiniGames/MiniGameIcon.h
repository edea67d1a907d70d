#pragma once

#include "Engine/Templates/Template.h"
#include "Model/LiveEvents/MiniGameModel.h"
#include "View/Home/HomeStep.h"
#include "View/LiveEvents/EventIcon.h"

// A game beside the room. What a won level has brought to play with flies to it.
class MiniGameIcon : public EventIcon {
public:
    TemplateRef preview;    // announces the game
    std::string claimTerm;  // says so in place of the time, as long as there is something to play with

    static void ShowEarned(Ref<MiniGameIcon> icon, HomeNews news);  // by the last level

protected:
    void OnCreated() override;
    std::optional<std::string> FindTimeLabel() const override;
    bool IsAnnounced() const override { return Game().ShowPreview(); }
    void OnClick() override;

    virtual MiniGameModel& Game() const = 0;
    virtual void OpenGame() = 0;
};
