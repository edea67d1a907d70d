#include "View/LuckyMail/LuckyMailRenderer.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/Tween.h"
#include "Services/Audio/AudioManager.h"
#include "Settings/LuckyMailSettings.h"
#include "Utility/Log.h"

COMPONENT(LuckyMailRenderer, Component, mailBack, mailFront, flap, openPartMail, seal, ticket, rewardHolder, shinyEffects, mailAnimator,
          OnClick)
COMPONENT(LuckyMailBoxView, Component, myAnimator, opensByItself)
COMPONENT(LuckyMailNextLevelRenderer, Component, backgroundImage, levelLabel)

// Letters are white, and red in a bonus round.
void LuckyMailRenderer::Initialize(bool isBonus) {
    std::string colour = isBonus ? "" : "white_";
    mailBack->SetSprite(colour + "mail_back");
    mailFront->SetSprite(colour + "mail_front");
    flap->SetSprite(colour + "mail_front_0");
    openPartMail->SetSprite(colour + "mail_front_0");
    seal->SetSprite(colour + "mail_seal");
}

void LuckyMailRenderer::PlayShinyEffects() {
    for (auto& shiny : shinyEffects)
        shiny->Play();
}

Routine LuckyMailRenderer::Play(std::string clip) {
    mailAnimator->Play(clip);
    co_await Seconds(mailAnimator->Length(clip));
}

// Opens the letter and shows its gift on a ticket that comes out of it.
Routine LuckyMailRenderer::OpenMail(Reward reward) {
    AudioManager::Instance().PlaySfx("mail_open");
    co_await Play("Open");

    rewardHolder->DestroyChildren();
    _reward = RewardRenderer::Make(reward, rewardHolder);
    if (_reward)
        _reward->Object().SetSize(rewardHolder->Size());
    ticket->SetActive(true);
    co_await Play("ShowLetter");
}

Routine LuckyMailRenderer::CloseMail() {
    co_await Play("HideLetter");
    ticket->SetActive(false);
    co_await Play("Close");
}

// ---- The letter box

Routine LuckyMailBoxView::Open(bool playAudio) {
    if (playAudio)
        AudioManager::Instance().PlaySfx("mail_box_open");
    myAnimator->Play("OpenBox");
    co_await Seconds(myAnimator->Length("OpenBox"));
}

Routine LuckyMailBoxView::Close(bool playAudio) {
    if (playAudio)
        AudioManager::Instance().PlaySfx("mail_box_close");
    myAnimator->Play("CloseBox");
    co_await Seconds(myAnimator->Length("CloseBox"));
}

// On its icon, the letter box opens and closes again and again.
void LuckyMailBoxView::OnEnabled() {
    if (!opensByItself)
        return;

    StartRoutine([this]() -> Routine {
        while (true) {
            co_await Seconds(2);
            co_await Open(/*playAudio=*/false);
            co_await Seconds(2);
            co_await Close(/*playAudio=*/false);
            co_await Seconds(5);
        }
    });
}

// ---- Stamps

void LuckyMailNextLevelRenderer::UpdateView(int level, bool isBonus) {
    auto& settings = LuckyMailSettings::Instance();
    levelLabel->SetText(Compose(level));
    backgroundImage->colour = isBonus ? settings.BonusLevelColor : settings.DefaultLevelColor;
}
