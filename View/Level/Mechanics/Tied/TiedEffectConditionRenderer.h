#pragma once

#include "Engine/Images/AtlasImage.h"

struct CardFilter;
struct TiedCondition;

// A seal on a tied card. Its sign shows which cards break it.
class TiedEffectConditionRenderer final : public Component {
public:
    Ref<AtlasImage> conditionImage;

    void InitializeView(const TiedCondition* condition);  // null: there is no seal here
    void UpdateView();

private:
    void SetImage(const CardFilter& filter);
    void Hide();

    const TiedCondition* _tiedCondition = nullptr;
    bool _isHidden = false;
};
