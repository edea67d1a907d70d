#include "View/Common/VideoAdImageController.h"

#include "Engine/Templates/ComponentTable.h"
#include "Model/Wallet/WalletModel.h"

COMPONENT(VideoAdImageController, Component, myImage)

void VideoAdImageController::UpdateImage() {
    auto& wallet = WalletModel::Instance();
    bool hasSkipIt = wallet.HasWallet() && wallet.SkipItAmount() > 0;
    myImage->SetSprite(hasSkipIt ? "skip_it" : "play_ad");
}
