#pragma once

#include "Utility/Event.h"
#include "Utility/Record.h"

#include <cstdint>
#include <string>

// What a dot on a button can be about.
ENUM(BadgeType, int32_t, None, GuildMenu, AreaTask, FreeLives, BattlePass, CardTreasuryOffer, FreeGift, LuckyMail, Settings, KittyEvent,
     LuckyGuess, Feedback, Family, BlackJack, CookieRush, CarRace, NotificationsDisabled, HiddenGarden, BalloonHunt, HappyMeal, WalkingPath,
     DailyCoin, CollectionCraft, NewUserBadge, ZoveduzAdivev)

// What a dot shows now: how many things wait, or a mark.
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

// Tells where something waits for the player. Each comes with the model that knows, at the end of its .cpp: which events
// change it, and what it shows.
//
//     NOTIFICATION_BADGE(FreeLives, [](auto& badge) { badge.Follow(WalletModel::Instance().FreeLivesUpdated); },
//                        [] { return BadgeData{.Amount = …}; })
//
// What changes by the passing of time alone is seen the next time a screen begins. On a button, a NotificationBadgeView
// shows it.
class NotificationBadge : public Living {
public:
    using Getter = BadgeData (*)();
    using Subscriber = void (*)(NotificationBadge&);

    Event<> OnSignal{"badge"};

    BadgeData GetData() const;  // nothing before the login
    void Signal() { OnSignal.Raise(); }

    template <class... Args>
    void Follow(Event<Args...>& event) {
        event.Unsubscribe(*this);
        event.Subscribe(*this, [this](Args...) { Signal(); });
    }

    static bool Enter(BadgeType type, Subscriber subscribe, Getter getData);
    static NotificationBadge* Find(BadgeType type);  // none: nobody has entered one
    static void SubscribeAll();                      // at each login, once the models are ready

private:
    Subscriber _subscribe = nullptr;
    Getter _getData = nullptr;
};

#define NOTIFICATION_BADGE(type, ...) static const bool isBadge##type = NotificationBadge::Enter(BadgeType::type, __VA_ARGS__);
