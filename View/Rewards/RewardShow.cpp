#include "View/Rewards/RewardShow.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Data/RewardType.h"
#include "Records/Rewards/RewardKind.h"
#include "View/Rewards/OpenRewardBoxPopup.h"
#include "View/Rewards/RewardsPopup.h"

COMPONENT(RewardShow, Component, header, cells, ShowOne, ShowThree, ShowTwelve, ShowSixteen, ShowCoins, Spend, OpenBox)

using T = RewardType;

void RewardShow::OnStarted() {
    for (auto& holder : cells)
        for (auto& [number, name] : GetEnumNames(T())) {
            auto type = static_cast<T>(number);
            auto cell = RewardKind::Of(type).cell;
            bool isOtherChest = cell == RewardCell::Chest && type != T::SmallChest;  // one chest is enough
            if (cell == RewardCell::None || isOtherChest)
                continue;

            bool isCoins = type == T::Coins || type == T::CoinsPack;
            RewardRenderer::Make({type, isCoins ? 2500 : 2, 90, {}}, holder);
        }
    UpdateHeader();
}

void RewardShow::GiveRewards(size_t count) {
    Rewards all{{T::Coins, 2500, 0, {}},
                {T::LivesUnlimited, 0, 30, {}},
                {T::Broom, 3, 0, {}},
                {T::Wildcard, 2, 0, {}},
                {T::Undo, 5, 0, {}},
                {T::TrashCan, 1, 0, {}},
                {T::MagnetPowerUpUnlimited, 0, 720, {}},
                {T::ExtraCard, 10, 0, {}},
                {T::SkipIt, 2, 0, {}},
                {T::SmallChest, 1, 0, {}},
                {T::UserBadge, 3, 0, {}},
                {T::RewardsMultiplier, 2, 60, {}},
                {T::HappyJoker, 1, 0, {}},
                {T::PowerUpPack, 2, 0, {}}};
    all.resize(std::min(count, all.size()));
    Credit(all);
    RewardsPopup::Show(all, header);
}

void RewardShow::ShowCoins() {
    Rewards rewards{{T::Coins, 50, 0, {}}, {T::CoinsPack, 100, 0, {}}};
    Credit(rewards);
    RewardsPopup::Show(rewards, header);
}

void RewardShow::OpenBox() {
    Rewards rewards{{T::Coins, 300, 0, {}}, {T::SmallChest, 1, 0, {}}, {T::Broom, 1, 0, {}}};
    Credit(rewards);
    OpenRewardBoxPopup::Show("gift_box_1", header, rewards);
}

void RewardShow::Spend() {
    _coins -= 10;
    UpdateHeader();
}

void RewardShow::Credit(const Rewards& rewards) {
    for (auto& reward : rewards) {
        auto flight = RewardKind::Of(reward.RewardType).flight;
        if (flight == RewardFlight::Coins)
            _coins += reward.Amount;
        else if (flight == RewardFlight::SkipIts)
            _skipIts += reward.Amount;
    }
    UpdateHeader();
}

void RewardShow::UpdateHeader() {
    if (!header)
        return;
    header->coinEffectController->itemDisplayer->SetCount(_coins);
    header->skipItEffectController->itemDisplayer->SetCount(_skipIts);
}
