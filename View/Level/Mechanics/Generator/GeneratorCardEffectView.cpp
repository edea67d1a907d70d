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

// Shows the generator, for example a pail, with the objects that it will throw, for example lumps of ice, and with the number of moves
// until then. Also restores what was already thrown, because an undo may have brought the generator back.
void GeneratorCardEffectView::Fill() {
    int remainingMoves = Generator().Amount;
    counterLabel->SetText(std::to_string(remainingMoves));
    counterLabel->Object().Parent()->SetActive(remainingMoves > 0);
    for (auto& image : {backImage, frameImage}) {
        Tween::KillAll(*image);
        image->SetAlpha(1);
    }

    auto& holder = targetHolder->Object();
    while (holder.ChildCount() < Generator().SettingsInfo().MaxTargets) {
        auto thrownObject = SceneObject::FromTemplate(targetRenderer, holder);
        SetThrownSprite(*thrownObject->Get<AtlasImage>());
    }
    for (auto& thrownObject : holder.Children()) {
        Tween::KillAll(*thrownObject);
        thrownObject->SetLocalScale(1);
    }
    targetHolder->ArrangeNow();
}

void GeneratorCardEffectView::Fade(float duration) {
    for (auto& image : {backImage, frameImage})
        TweenExtensions::DOSafeFade(image, 0, duration);
}

// Takes the objects out of the generator, so that they can fly to other cards. If there are fewer cards than objects, the other objects
// shrink away.
std::vector<Ref<SceneObject>> GeneratorCardEffectView::Throw(size_t count, Ref<SceneObject> holder) {
    counterLabel->Object().Parent()->SetActive(false);
    Fade(/*duration=*/0.6f);  // the generator itself

    auto objects = targetHolder->Object().Children();
    for (size_t i = 0; i < objects.size(); ++i) {
        bool isThrown = i < count;
        if (isThrown)
            objects[i]->SetParent(holder);
        else
            Tween::Scale(objects[i], 0, 0.25f);
    }
    objects.resize(std::min(count, objects.size()));
    return objects;
}

// The generator should throw now, but no card can get what it throws. It only shakes and fades out.
void GeneratorCardEffectView::ShowNothingThrown() {
    Fade(/*duration=*/0.3f);
    if (!Tween::ExistsFor(*CardViewRenderer->SquashTarget()))
        Tween::ShakeScale(CardViewRenderer->SquashTarget(), {0, 0.1f, 0}, 0.3f, {.swings = 10, .randomness = 0});
}
