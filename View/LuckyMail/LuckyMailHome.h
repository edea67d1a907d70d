#pragma once

#include "Features/LuckyMail/LuckyMailModel.h"
#include "View/LiveEvents/EventIcon.h"
#include "View/LuckyMail/LuckyMailRenderer.h"
#include "View/Popup/Popup.h"

// The icon of the Lucky Mail event on the home screen, drawn as a letter box.
class LuckyMailEntryController : public EventIcon {
public:
    Ref<LuckyMailBoxView> mailBoxView;

private:
    void OnCreated() override;
    void Refresh() override;
    std::optional<std::string> FindTimeLabel() const override;
    bool IsAnnounced() const override;
    void OnClick() override;

    // Whether the event was over when home was loaded. If the event ends later, the icon stays and shows that it is over.
    const bool _wasOverWhenHomeLoaded = LuckyMailModel::Instance().IsFinished();
    bool _isOver = _wasOverWhenHomeLoaded;
};

// Sells another run of the Lucky Mail, the game in which the player opens letters to find gifts.
class LuckyMailRerunPopup : public Popup {
public:
    Ref<Label> timeLabel, lblPrice;

    static Ref<LuckyMailRerunPopup> Show() { return FromTemplate<LuckyMailRerunPopup>("UI/LuckyMail/LuckyMailRerunPopup"); }

private:
    void OnStart() override;
    void OnSecondPassed();
    void OnClick();
};
