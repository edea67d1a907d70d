#pragma once

#include "Engine/Text/Label.h"

#include <optional>

// The button of an offer at the side of the home screen, with a countdown. It looks for the offer when the home screen is loaded. When the
// offer is gone, the button is switched off for good and leaves no gap.
class TimedOfferButton : public Component {
public:
    Ref<Label> timerLabel;

protected:
    void OnCreated() override;
    virtual void Refresh();  // called each second, and after each purchase

    virtual std::optional<std::string> FindTimeLabel() const = 0;  // nullopt: there is no offer; empty: the offer has no time
    // Returns the time that is left, such as "23:41:07", or nullopt if there is no offer.
    static std::optional<std::string> FormatRemainingTime(bool isOffered, int64_t endTimestamp);
};
