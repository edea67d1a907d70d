#pragma once

#include "Engine/Lists/Slider.h"
#include "Engine/Text/Label.h"
#include "Utility/Event.h"
#include "View/Common/ButtonAl.h"
#include "View/Rewards/RewardRenderer.h"

enum class FamilyCharacterId : int32_t;

// A card for a member of the family. Shows whether the member is locked, can be unlocked, has a quest (a wish) for the player, has a reward
// (a treat) for a completed quest, or rests until the next quest.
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

    // The card doesn't change between StartAnimating() and StopAnimating().
    void StartAnimating() { _isAnimating = true; }
    void StopAnimating();
    Ref<RewardRenderer> DetachTreat() { return std::exchange(_treat, {}); }  // takes the treat out of the card, so that it can fly away

private:
    void OnCreated() override;
    void UpdateStateLabel();
    void ShowLocked();
    void ShowTreat();
    void ShowQuest();
    void ShowTimeToNextQuest();
    Routine AnimateUnlocking();
    Routine SpeedUp(int64_t restEnd);

    void OnBtnUnlockClicked();
    void OnBtnClaimClicked();
    void OnBtnBuyClicked();
    void OnAvatarClicked();

    FamilyCharacterId _characterId{};
    Ref<RewardRenderer> _treat;
    int64_t _questEnd = 0;  // time at which the shown quest ends; identifies the quest
    bool _isAnimating = false;
};
