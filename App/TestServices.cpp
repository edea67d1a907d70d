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

// Sets how the test store and the test video ads answer next. They belong to the main thread, but the command may arrive on another one.
void TestServices::HandleCommand(const Json& command) {
    Command orders;
    FromJson(command, orders, {.refuseUnknown = true});
    if (orders.store)
        MainThreadUtil::Invoke({PermanentOwner(), [order = *orders.store] { TestStore::Instance().AddAnswer(order); }});
    if (orders.video)
        MainThreadUtil::Invoke({PermanentOwner(), [order = *orders.video] { TestVideoAds::Instance().AddAnswer(order); }});
}
