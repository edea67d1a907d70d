#include "View/Common/Widgets.h"

#include "Engine/Templates/ComponentTable.h"
#include "Model/Wallet/WalletModel.h"
#include "Utility/Log.h"

COMPONENT(SimplePageController, Component, selected, deselected)
COMPONENT(VideoAdImageController, Component, myImage)
COMPONENT(ProgressBarWithPeriods, Component, slider, separators)

void SimplePageController::Show(bool isSelected) {
    selected->SetEnabled(isSelected);
    deselected->SetEnabled(!isSelected);
}

void VideoAdImageController::UpdateImage() {
    auto& wallet = WalletModel::Instance();
    myImage->SetSprite(wallet.HasWallet() && wallet.SkipItAmount() > 0 ? "skip_it" : "play_ad");
}

void ProgressBarWithPeriods::SetValue(float value) {
    slider->SetValue(value);
    UpdateSeparators();
}

Tween ProgressBarWithPeriods::DoValue(float value, float duration) {
    return Tween::Value(
        Ref<ProgressBarWithPeriods>(*this), [](ProgressBarWithPeriods& bar) { return bar.slider->Value(); },
        [](ProgressBarWithPeriods& bar, float now) { bar.SetValue(now); }, value, duration);
}

void ProgressBarWithPeriods::UpdateSeparators() {
    auto periods = static_cast<float>(separators.size() + 1);
    for (size_t i = 0; i < separators.size(); ++i)
        separators[i]->Object().SetActive(static_cast<float>(i + 1) / periods < slider->Value());
}

std::string LabelUtil::ToPercentage(float progress) { return Compose(static_cast<int>(progress * 100), "%"); }
