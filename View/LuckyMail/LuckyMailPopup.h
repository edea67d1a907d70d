#pragma once

#include "Engine/Lists/ScrollRect.h"
#include "Engine/Templates/Template.h"
#include "View/Common/ButtonAl.h"
#include "View/LuckyMail/LuckyMailRenderer.h"
#include "View/Popup/Popup.h"
#include "View/Rewards/IHandleCollectionRewards.h"

#include <map>

// A run of the Lucky Mail. Letters fly out of the box, the player opens one of them, and its gift goes to the rack. A
// letter with a sock ends the run, unless the player pays to go on.
class LuckyMailPopup : public Popup, public IHandleCollectionRewards {
public:
    Ref<SceneObject> levelHolder, rewardsHeader, cellsHolder, mailHolder, nextLevelHolder, priceHolder, lblFree, failHolder, giveUpText,
        walletHeader, rewardHolder;
    TemplateRef mailTemplate, nextLevelRenderer, emptyRewardHolder;
    Ref<LuckyMailBoxView> mailBoxView;
    Ref<LuckyMailNextLevelRenderer> currentLevel;
    Ref<ButtonAl> btnClaimRewards;
    std::vector<Ref<SceneObject>> cells;
    Ref<ScrollRect> rewardsScrollRect;
    Ref<Label> chooseMail, priceLabel, walletLabel;
    bool OpeningAnimationDone = false;

    // Begins a run. Returns an empty Ref if the player can't begin one now.
    static Ref<LuckyMailPopup> Show();
    bool CanChoose() const { return _canChoose; }  // four letters wait for a tap
    Routine ShowExample();                         // replaces the letters by four that contain nothing bad
    Routine ShowOwnMails();                        // brings the letters of this run back

private:
    void OnStart() override;
    void OnClose() override;
    Routine Open();
    void PopulateLevel();
    void AddNextLevels();

    Routine ShowMails(bool isBonus);
    Routine RemoveAllMails();
    void OnMailClicked(Ref<LuckyMailRenderer> mail);
    Routine ShowReward(Ref<LuckyMailRenderer> mail);
    Routine FlyToRack(Ref<RewardRenderer> reward);
    Routine ShowOthers();
    Routine Reveal(Ref<LuckyMailRenderer> mail, Reward reward);
    Routine NextLevel();
    void Leave(Ref<LuckyMailRenderer> mail);

    void ShowFailPrompt();
    void OnContinuePlayingClicked();
    void OnGiveUpClicked();
    void OnClaimedRewardsClicked();
    void Claim();

    std::vector<Ref<LuckyMailRenderer>> _mails;
    std::vector<Ref<LuckyMailNextLevelRenderer>> _nextLevels;
    std::map<RewardType, Ref<RewardRenderer>> _rack;  // a cell for each kind
    Ref<LuckyMailRenderer> _currentMail;              // the letter with the sock
    bool _canChoose = false;
};
