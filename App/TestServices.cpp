#include "App/TestServices.h"

#include "Engine/Singletons/MainThreadUtil.h"
#include "Services/Ads/TestVideoAds.h"
#include "Services/Store/TestStore.h"
#include "Utility/RecordTypes.h"

namespace {
struct Command {
    std::optional<StoreOrder> store;
    std::optional<VideoOrder> video;
    RECORD(Command, store, video)
};
}  // namespace

void TestServices::HandleCommand(const Json& command) {
    Command orders;
    FromJson(command, orders, {.refuseUnknown = true});
    if (orders.store)
        MainThreadUtil::Invoke({PermanentOwner(), [order = *orders.store] { TestStore::Instance().AddAnswer(order); }});
    if (orders.video)
        MainThreadUtil::Invoke({PermanentOwner(), [order = *orders.video] { TestVideoAds::Instance().AddAnswer(order); }});
}
