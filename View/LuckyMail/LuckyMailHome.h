#pragma once

#include "Features/LuckyMail/LuckyMailModel.h"
#include "View/LiveEvents/EventIcon.h"
#include "View/LuckyMail/LuckyMailRenderer.h"
#include "View/Popup/Popup.h"

// The letter box beside the room.
class LuckyMailEntryController : public EventIcon {
public:
    Ref<LuckyMailBoxView> mailBoxView;

private:
    void OnCreated() override;
    void Refresh() override;
    std::optional<std::string> FindTimeLabel() const override;
    bool IsAnnounced() const override;
    void OnClick() override;

    const bool _wasOver = LuckyMailModel::Instance().IsFinished();  // when home was loaded; what ends later says so here
    bool _isOver = _wasOver;
};

// Sells another run.
class LuckyMailRerunPopup : public Popup {
public:
    Ref<Label> timeLabel, lblPrice;

    static Ref<LuckyMailRerunPopup> Show() { return FromTemplate<LuckyMailRerunPopup>("UI/LuckyMail/LuckyMailRerunPopup"); }

private:
    void OnStart() override;
    void OnSecond();
    void OnClick();
};
