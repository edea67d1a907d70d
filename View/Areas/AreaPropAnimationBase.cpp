#include "View/Areas/AreaPropAnimationBase.h"

#include "Engine/Images/AtlasImage.h"
#include "Engine/Templates/ComponentTable.h"
#include "Engine/Tweens/TweenExtensions.h"
#include "Services/Audio/AudioManager.h"
#include "Services/Haptics/VibrationManager.h"
#include "Settings/Areas/AreaSettings.h"

#include <algorithm>

COMPONENT(AreaPropAnimationBase, Component, id, picture, choices, extras, shadows, showPreview, startPreviewScale, popTaskSound,
          particlesPath, bntPosition, btnEditPosition)

// Shows the first variant, so that a room's template without further changes shows the finished room.
void AreaPropAnimationBase::OnCreated() {
    _scale = Object().LocalScale();
    SetPicture({});
}

void AreaPropAnimationBase::SetPicture(const std::string& ending) {
    if (picture.empty())
        return;
    auto image = Object().Get<AtlasImage>();
    image->SetSprite(picture + ending);
    image->fillAmount = 1;
}

Ref<AreaPropAnimationBase> AreaPropAnimationBase::FindChoice(int choiceId) const {
    auto found = std::find_if(choices.begin(), choices.end(), [=](auto& choice) { return choice->id == choiceId; });
    return found == choices.end() ? Ref<AreaPropAnimationBase>() : *found;
}

// ---- Looks

void AreaPropAnimationBase::Stop() {
    Tween::KillAll(Object());
    for (auto* parts : {&choices, &extras, &shadows})
        for (auto& part : *parts)
            part->Stop();
}

void AreaPropAnimationBase::ShowFinished() {
    Object().SetLocalScale(_scale);
    Object().SetActive(true);
    ShowEnd();
}

// Shows a piece of furniture in one of its variants. Either the piece has a sprite for each variant ("sofa", "sofa_2", "sofa_3"), or
// `choices` has an object for each variant, of which only the chosen one is visible.
void AreaPropAnimationBase::Show(int choiceId) {
    ShowFinished();
    SetPicture(choiceId > 0 ? Compose("_", choiceId + 1) : "");  // variants are counted from 0, their sprites from 1

    auto chosen = FindChoice(choiceId);
    for (auto& choice : choices) {
        if (choice == chosen)
            choice->Show(OneAreaTaskSettings::NoChoice);  // the object of a variant has no variants of its own
        else
            choice->Hide();
    }

    for (auto* parts : {&extras, &shadows})
        for (auto& part : *parts)
            part->Show(choiceId);
}

void AreaPropAnimationBase::Hide() {
    Object().SetActive(false);
    _isBuilt = false;
    for (auto* parts : {&choices, &extras, &shadows})
        for (auto& part : *parts)
            part->Hide();
}

// Shows the piece as built, with everything that belongs to it.
void AreaPropAnimationBase::CompleteFullGraphNoAnimation(int choiceId) {
    Stop();
    Show(choiceId);
    _isBuilt = true;
}

// Removes the piece from the room, with everything that belongs to it.
void AreaPropAnimationBase::UnCompleteFullGraphNoAnimation() {
    Stop();
    Hide();
}

// The player can build this piece now. Until then, a chalk drawing shows its place.
void AreaPropAnimationBase::ShowChalk() {
    UnCompleteFullGraphNoAnimation();
    ShowFinished();
    SetPicture("_chalk");
}

// Shows the chalk drawing as if it were being drawn, from left to right.
void AreaPropAnimationBase::DrawChalk() {
    ShowChalk();
    auto sequence = Tween::Sequence().On(Object());
    for (auto& image : Object().FindAllInSubtree<AtlasImage>()) {
        image->type = ImageType::Filled;
        image->fillAmount = 0;
        sequence.Join(TweenExtensions::DoFill(image, 1, 0.7f));
    }
}

// The player tries on a variant. Shows it a little larger at first, and without the parts that would only distract from it.
void AreaPropAnimationBase::ShowPreview(int choiceId) {
    Stop();
    Show(choiceId);

    auto scaleToNormal = [](AreaPropAnimationBase& piece, Vector3 startScale) {
        piece.Object().SetLocalScale({piece._scale.x * startScale.x, piece._scale.y * startScale.y, piece._scale.z});
        Tween::Scale(piece.Object(), piece._scale, 0.4f);
    };
    scaleToNormal(*this, startPreviewScale);
    for (auto& extra : extras)
        scaleToNormal(*extra, startPreviewScale);

    for (auto* parts : {&extras, &shadows})
        for (auto& part : *parts)
            if (!part->showPreview)
                part->Hide();
}

// ---- Building animation

// Shows the first frame of the animation in which a piece appears. If showParticle is true, particles fly out of the piece.
void AreaPropAnimationBase::ShowStartOfBuilding(bool showParticle) {
    ShowFinished();  // makes the piece visible
    ShowStart();     // then changes what Animate() is going to animate, for example sets the scale to 0
    if (!showParticle || particlesPath.empty())
        return;

    auto particles = SceneObject::FromTemplate(particlesPath, Object().Parent());
    auto middle = Object().WorldRect().Centre();
    particles->SetPosition({middle.x, middle.y, 0});
}

Tween AreaPropAnimationBase::CreateBuildTween(bool showParticle, float speed) {
    auto sequence = Tween::Sequence().On(Object());
    sequence.AppendCallback({*this, [this, showParticle] { ShowStartOfBuilding(showParticle); }});
    sequence.Append(Animate(speed));
    return sequence;
}

// Returns the animation in which the piece appears in the room, in the variant that the player has chosen.
Tween AreaPropAnimationBase::AnimationSequence(int choiceId, bool showParticle, float speed) {
    Stop();
    auto sequence = Tween::Sequence().On(Object());
    sequence.AppendCallback({*this, [this, choiceId] { Show(choiceId); }});
    sequence.Append(CreateBuildTween(showParticle, speed));

    // All parts appear together with the piece, but only the piece itself shows particles.
    if (auto choice = FindChoice(choiceId))
        sequence.Join(choice->AnimationSequence(OneAreaTaskSettings::NoChoice, /*showParticle=*/false, speed));
    for (auto* parts : {&extras, &shadows})
        for (auto& part : *parts)
            sequence.Join(part->AnimationSequence(choiceId, /*showParticle=*/false, speed));

    sequence.AppendCallback({*this, [this] { _isBuilt = true; }});
    return sequence;
}

void AreaPropAnimationBase::PlayPopSoundIfDefined() {
    if (popTaskSound.empty())
        return;
    AudioManager::Instance().PlaySfx(popTaskSound);
    VibrationManager::Vibrate();
}

// ---- Positions of the buttons

Vector3 AreaPropAnimationBase::GetMyTaskButtonPosition() const { return bntPosition ? bntPosition->Position() : Object().Position(); }

Vector3 AreaPropAnimationBase::GetMyEditButtonPosition() const {
    return btnEditPosition ? btnEditPosition->Position() : GetMyTaskButtonPosition();
}
