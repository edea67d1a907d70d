#pragma once

#include "Utility/Event.h"
#include "Utility/Record.h"

#include <cstdint>
#include <string>

// The kinds of notification badges. A badge is a small dot on a button.
ENUM(BadgeType, int32_t, None, GuildMenu, AreaTask, FreeLives, BattlePass, CardTreasuryOffer, FreeGift, LuckyMail, Settings, KittyEvent,
     LuckyGuess, Feedback, Family, BlackJack, CookieRush, CarRace, NotificationsDisabled, HiddenGarden, BalloonHunt, HappyMeal, WalkingPath,
     DailyCoin, CollectionCraft, NewUserBadge, ZoveduzAdivev)

// What a badge shows now: a number, a mark, or nothing.
struct BadgeData {
    static constexpr std::string_view ExclamationMark = "!";

    int32_t Amount = 0;
    std::string Mark = {};
    bool IsRed = true;  // otherwise green

    bool IsActive() const { return Amount > 0 || !Mark.empty(); }
    std::string GetValue() const { return Amount > 0 ? std::to_string(Amount) : Mark; }
    static BadgeData RedMark() { return {.Mark = std::string(ExclamationMark)}; }
    static BadgeData MarkIf(bool isWaiting) { return isWaiting ? RedMark() : BadgeData(); }
};

// A mark on a button, which tells the player that something is waiting behind the button. The model that knows whether something is
// waiting registers the badge at the end of its .cpp, with two functions: the first subscribes to the events that change the badge, the
// second returns what the badge shows.
//
//     NOTIFICATION_BADGE(FreeLives, [](auto& badge) { badge.Follow(WalletModel::Instance().FreeLivesUpdated); },
//                        [] { return BadgeData{.Amount = …}; })
//
// A badge that changes only because time has passed is updated when the next screen opens. NotificationBadgeView
// draws the badge on the button.
class NotificationBadge : public Trackable {
public:
    using Getter = BadgeData (*)();
    using Subscriber = void (*)(NotificationBadge&);

    Event<> OnSignal{"badge"};

    BadgeData GetData() const;  // empty before the login
    void Signal() { OnSignal.Raise(); }

    template <class... Args>
    void Follow(Event<Args...>& event) {
        event.Unsubscribe(*this);
        event.Subscribe(*this, [this](Args...) { Signal(); });
    }

    static bool Register(BadgeType type, Subscriber subscribe, Getter getData);
    static NotificationBadge* Find(BadgeType type);  // null if no model has registered this type
    static void SubscribeAll();                      // called at each login, after all models are initialised

private:
    Subscriber _subscribe = nullptr;
    Getter _getData = nullptr;
};

#define NOTIFICATION_BADGE(type, ...) static const bool isBadge##type = NotificationBadge::Register(BadgeType::type, __VA_ARGS__);
