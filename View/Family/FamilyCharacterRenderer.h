#pragma once

#include "Engine/Lists/Slider.h"
#include "Engine/Text/Label.h"
#include "Utility/Event.h"
#include "View/Common/ButtonAl.h"
#include "View/Rewards/RewardRenderer.h"

enum class FamilyCharacterId : int32_t;

// A member of the family. The card shows whether the member is locked, can be unlocked, has a wish, has a
// treat for the player, or rests until the next wish.
class FamilyCharacterRenderer : public Component {
public:
    Ref<Label> characterName, lockDescription, questTitle, stateLabel, timerLabel, btnBuyPriceLabel;
    Ref<AtlasImage> characterImage, progressFill;
    Ref<SceneObject> lockedHolder, mainLock, unlockHolder, rewardHolder, speedUpHolder, timerHolder, lockReroll;
    Ref<ButtonAl> btnUnlock, btnClaim, btnBuy;
    Ref<Slider> timerProgressBar;
    bool hasButtons = true;  // false: only shows the state

    Event<FamilyCharacterRenderer&> OnStartClaim{"treat tapped"};

    FamilyCharacterId CharacterId() const { return _characterId; }
    void SetData(FamilyCharacterId characterId);

    // The card doesn't change between these two calls.
    void StartAnimating() { _isAnimating = true; }
    void StopAnimating();
    Ref<RewardRenderer> TakeTreat() { return std::exchange(_treat, {}); }  // takes the treat out of the card, so that it can fly away

private:
    void OnCreated() override;
    void UpdateStateLabel();
    void ShowLocked();
    void ShowTreat();
    void ShowWish();
    void ShowRest();
    Routine SayHello();
    Routine SpeedUp(int64_t restEnd);

    void OnBtnUnlockClicked();
    void OnBtnClaimClicked();
    void OnBtnBuyClicked();
    void OnAvatarClicked();

    FamilyCharacterId _characterId{};
    Ref<RewardRenderer> _treat;
    int64_t _wishEnd = 0;  // end of the wish that is shown, which identifies it
    bool _isAnimating = false;
};
