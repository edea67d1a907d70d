#pragma once

#include "RestlessHomePlayer.h"
#include "SyncResponses.h"
#include "Features/Shop/SpecialOffersModel.h"
#include "Model/LiveEvents/LiveEvent.h"
#include "Model/Payments/PaymentModel.h"
#include "Services/Store/TestStore.h"
#include "Utility/ClassName.h"
#include "Utility/Time/Millis.h"
#include "View/Collection/CollectionPuzzlePieceRewardsPopup.h"

// A player who can buy all offers, and comes home from a level while these events run.
class Customer : public RestlessHomePlayer {
public:
    explicit Customer(const std::vector<std::string>& events, int64_t minutes = 60) {
        ProgressionModel::Instance().ReachLevel(95);
        ProgressionModel::Instance().NumberOfLevelsThisSession = 0;  // forget those of earlier tests: some offers wait for several levels
        PaymentModel::Instance().OnLogin();
        if (!PaymentModel::Instance().InitializedStore)
            PaymentModel::Instance().Initialize();
        WaitFor([] { return PaymentModel::Instance().InitializedStore; });
        Receive(events, minutes);
        SpecialOffersModel::Instance().OnShown();  // otherwise the special offer might open before the others
        ComeHome(Played(/*isWon=*/true));
    }
    static void Receive(const std::vector<std::string>& events, int64_t minutes) {
        auto response = MakeSyncResponse(events, GameTime::UtcNowTimestamp() + minutes * Millis::Minute);
        for (auto& event : ILiveEvent::All().Values())
            event.instance().OnSyncResponse(response);
        PaymentModel::Instance().OnSynced();
    }

    template <class T>
    Ref<T> WaitForPopup() {
        WaitFor([] { return !!PopupManager::Instance().GetPopup<T>(); });
        Wait(4);  // until everything has appeared
        return PopupManager::Instance().GetPopup<T>();
    }
    // Closes the popups that open by themselves, and returns their names. Checks that each of them opens alone, and not while something
    // still flies into the header.
    std::vector<std::string> SeeWhatOpens() {
        constexpr int SecondsUntilCalm = 10;
        std::vector<std::string> names;
        struct : Trackable {
        } owner;
        PopupManager::Instance().OnPopupShown.Subscribe(owner, [this](Ref<Popup> popup) {
            bool isPartOfGift = !!popup->Object().Find<CollectionPuzzlePieceRewardsPopup>();  // opened with a tap on "Collect"
            if (PopupManager::Instance().NumOfPopups() == 1 && !isPartOfGift)
                EXPECT_FALSE(Header().IsReceiving()) << ClassNameOf(*popup);
        });

        for (int calmSeconds = 0; calmSeconds < SecondsUntilCalm; ++calmSeconds) {
            Wait(1);
            auto popup = PopupManager::Instance().TopPopup();
            if (!popup)
                continue;

            names.emplace_back(ClassNameOf(*popup));
            WaitFor([&] {
                ClosePopup();
                return !popup;
            });
            if (popup)
                break;  // this popup can't be closed
            calmSeconds = 0;
        }
        return names;
    }
    void Buy(std::string_view button, StoreAnswer answer) { Buy(*FindShown(button), answer); }
    void Buy(SceneObject& button, StoreAnswer answer) {
        TestStore::Instance().AddAnswer({.answer = answer});
        Tap(button);
        Wait(1);
    }
    void ClaimRewards() {
        auto rewards = WaitForPopup<RewardsPopup>();
        ASSERT_TRUE(rewards);
        Tap(*rewards->claimButton);
        Wait(2);
    }
};
