#include "View/Level/Mechanics/Generator/GeneratorCardEffectView.h"

#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "GameMechanics/Data/CardEffectType.h"
#include "GameMechanics/Mechanics/Generator/GeneratorCardEffect.h"
#include "View/Level/Effects/EffectViewFactory.h"

COMPONENT(GeneratorCardEffectView, BaseCardEffectView, backImage, frameImage, targetHolder, targetRenderer, landingVfx, counterLabel)

static std::string ChooseTemplate(const BaseCardEffect& effect) {
    bool throwsJelly = static_cast<const GeneratorCardEffect&>(effect).SettingsInfo().EffectType == CardEffectType::Jelly;
    return throwsJelly ? "TableObjects/JellyGeneratorViewRenderer" : "TableObjects/IceGeneratorViewRenderer";
}
static const bool isChosen = EffectViewFactory::Choose(CardEffectType::Generator, &ChooseTemplate);

GeneratorCardEffect& GeneratorCardEffectView::Generator() const { return static_cast<GeneratorCardEffect&>(*CardEffect); }

// Hides the generator while its card is a surprise (RandomCardEffect).
void GeneratorCardEffectView::UpdateView() {
    auto& card = *CardEffect->MyCard;
    bool isVisible = CardEffect->IsActive() && card.InTable() && card.IsOpen() && !card.HasActiveEffect(CardEffectType::RandomEffect);
    Object().SetActive(isVisible);
    if (isVisible)
        Fill();
}

// Also restores the objects that were thrown, because an undo may have brought the generator back.
void GeneratorCardEffectView::Fill() {
    int amount = Generator().Amount;
    counterLabel->SetText(std::to_string(amount));
    counterLabel->Object().Parent()->SetActive(amount > 0);
    for (auto& image : {backImage, frameImage}) {
        Tween::KillAll(*image);
        image->SetAlpha(1);
    }

    auto& holder = targetHolder->Object();
    while (holder.ChildCount() < Generator().SettingsInfo().MaxTargets) {
        auto target = SceneObject::FromTemplate(targetRenderer, holder);
        SetThrownSprite(*target->Get<AtlasImage>());
    }
    for (auto& target : holder.Children()) {
        Tween::KillAll(*target);
        target->SetLocalScale(1);
    }
    targetHolder->ArrangeNow();
}

void GeneratorCardEffectView::Fade(float duration) {
    for (auto& image : {backImage, frameImage})
        TweenExtensions::DOSafeFade(image, 0, duration);
}

std::vector<Ref<SceneObject>> GeneratorCardEffectView::Throw(size_t count, Ref<SceneObject> holder) {
    counterLabel->Object().Parent()->SetActive(false);
    Fade(0.6f);

    auto targets = targetHolder->Object().Children();
    for (size_t i = 0; i < targets.size(); ++i) {
        bool isThrown = i < count;
        if (isThrown)
            targets[i]->SetParent(holder);
        else
            Tween::Scale(targets[i], 0, 0.25f);
    }
    targets.resize(std::min(count, targets.size()));
    return targets;
}

void GeneratorCardEffectView::ShowNothingThrown() {
    Fade(0.3f);
    if (!Tween::ExistsFor(*CardViewRenderer->SquashTarget()))
        Tween::ShakeScale(CardViewRenderer->SquashTarget(), {0, 0.1f, 0}, 0.3f, {.swings = 10, .randomness = 0});
}
