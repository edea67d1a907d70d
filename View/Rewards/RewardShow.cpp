#include "View/Rewards/RewardShow.h"

#include "Engine/Templates/ComponentTable.h"
#include "GameMechanics/Data/RewardType.h"
#include "Records/Rewards/RewardKind.h"
#include "View/Rewards/OpenRewardBoxPopup.h"
#include "View/Rewards/RewardsPopup.h"

COMPONENT(RewardShow, Component, header, cells, ShowOne, ShowThree, ShowTwelve, ShowSixteen, ShowCoins, Spend, OpenBox)

// Developers use this screen to look at all rewards. Fills the holders with a cell for each kind, with invented amounts.
void RewardShow::OnStarted() {
    for (auto& holder : cells)
        for (auto& [number, name] : GetEnumNames(RewardType())) {
            auto type = static_cast<RewardType>(number);
            auto cell = RewardKind::Of(type).cell;
            bool isOtherChest = cell == RewardCell::Chest && type != RewardType::SmallChest;  // one chest is enough
            if (cell == RewardCell::None || isOtherChest)
                continue;

            bool isCoins = type == RewardType::Coins || type == RewardType::CoinsPack;
            RewardRenderer::Make({.RewardType = type, .Amount = isCoins ? 2500 : 2, .Duration = 90}, holder);
        }
    UpdateHeader();
}

// Shows the popup for new gifts with the first `count` of these rewards. Developers can check its layout this way.
void RewardShow::GiveRewards(size_t count) {
    // Kind, amount, and minutes for rewards that last for some time. The last value is only used for album packs.
    Rewards all{{RewardType::Coins, 2500, 0, {}},
                {RewardType::LivesUnlimited, 0, 30, {}},
                {RewardType::Broom, 3, 0, {}},
                {RewardType::Wildcard, 2, 0, {}},
                {RewardType::Undo, 5, 0, {}},
                {RewardType::TrashCan, 1, 0, {}},
                {RewardType::MagnetPowerUpUnlimited, 0, 720, {}},
                {RewardType::ExtraCard, 10, 0, {}},
                {RewardType::SkipIt, 2, 0, {}},
                {RewardType::SmallChest, 1, 0, {}},
                {RewardType::UserBadge, 3, 0, {}},
                {RewardType::RewardsMultiplier, 2, 60, {}},
                {RewardType::HappyJoker, 1, 0, {}},
                {RewardType::PowerUpPack, 2, 0, {}}};
    all.resize(std::min(count, all.size()));
    Credit(all);
    RewardsPopup::Show(all, header);
}

void RewardShow::ShowCoins() {
    Rewards rewards{{RewardType::Coins, 50, 0, {}}, {RewardType::CoinsPack, 100, 0, {}}};
    Credit(rewards);
    RewardsPopup::Show(rewards, header);
}

void RewardShow::OpenBox() {
    Rewards rewards{{RewardType::Coins, 300, 0, {}}, {RewardType::SmallChest, 1, 0, {}}, {RewardType::Broom, 1, 0, {}}};
    Credit(rewards);
    OpenRewardBoxPopup::Show("gift_box_1", header, rewards);
}

void RewardShow::Spend() {
    _coins -= 10;
    UpdateHeader();
}

// Adds coins and skip-its to the numbers that the header shows. On this screen, developers only look at rewards, so it has its own numbers
// and doesn't change the player's wallet.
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
