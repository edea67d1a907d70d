#pragma once

#include "Engine/Text/Label.h"

#include <optional>

// The button of an offer beside the room, with a countdown. It looks for its offer when home is loaded; as soon as there is none
// it is switched off for good, and leaves no gap.
class TimedOfferButton : public Component {
public:
    Ref<Label> timerLabel;

protected:
    void OnCreated() override;
    virtual void Refresh();  // also comes by itself: each second, and when something was bought

    virtual std::optional<std::string> FindTimeLabel() const = 0;  // nothing: there is no offer; empty: it has no time
    // "23:41:07", as long as there is one.
    static std::optional<std::string> CountDown(bool isOffered, int64_t endTimestamp);
};
