#include "Model/Badges/NotificationBadge.h"

#include "Model/UserData.h"
#include "Utility/Log.h"

#include <map>

static std::map<BadgeType, NotificationBadge>& Badges() {
    static auto& badges = *new std::map<BadgeType, NotificationBadge>;
    return badges;
}

bool NotificationBadge::Register(BadgeType type, Subscriber subscribe, Getter getData) {
    auto& badge = Badges()[type];
    if (badge._getData)
        throw std::logic_error(Compose("there are two badges ", NameOf(type)));
    badge._subscribe = subscribe;
    badge._getData = getData;
    return true;
}

NotificationBadge* NotificationBadge::Find(BadgeType type) {
    auto found = Badges().find(type);
    return found == Badges().end() ? nullptr : &found->second;
}

BadgeData NotificationBadge::GetData() const { return UserData::Current ? _getData() : BadgeData(); }

// Lets each badge, a mark on a button, follow the events after which it has to be drawn again.
void NotificationBadge::SubscribeAll() {
    for (auto& [type, badge] : Badges())
        Guard(NameOf(type), [&, badge = &badge] { badge->_subscribe(*badge); });
}
