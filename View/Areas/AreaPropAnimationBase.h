#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Engine/Tweens/Tween.h"
#include "Utility/Log.h"

// A piece of a room. It is missing, drawn in chalk, or stands there in one of its variants, and it can be built before the
// player's eyes. An ordinary one is a single picture, "sofa", that brings "sofa_2", "sofa_3" and "sofa_chalk"; others have a
// part of their own for each variant.
//
// It hands out tweens and waits for nothing: it is switched off while it is missing, and routines would end with that.
class AreaPropAnimationBase : public Component {
public:
    int id = 0;  // of its task; below `choices` of the variant
    std::string picture;
    std::vector<Ref<AreaPropAnimationBase>> choices, extras, shadows;  // extras and shadows come and go with it
    bool showPreview = true;  // as an extra or shadow, also while a variant is tried on
    Vector3 startPreviewScale{1.05f, 1.05f, 1};
    std::string popTaskSound = "Area/area_task_pop";
    std::string particlesPath = "Vfx/FlyingParticle";
    Ref<SceneObject> bntPosition, btnEditPosition;  // of the price and of the brush

    bool IsStanding() const { return _isStanding; }
    void CompleteFullGraphNoAnimation(int choiceId);
    void UnCompleteFullGraphNoAnimation();
    void ShowChalk();
    void DrawChalk();  // from the left to the right
    void ShowPreview(int choiceId);

    // Nothing changes before its turn comes, so that many of them can wait in one sequence.
    Tween AnimationSequence(int choiceId, bool showParticle, float speed);
    void PlayPopSoundIfDefined();

    Vector3 GetMyTaskButtonPosition() const;
    Vector3 GetMyEditButtonPosition() const;

protected:
    void OnCreated() override;
    virtual Tween Animate(float speed) = 0;  // from the first look to the last
    virtual void ShowStart() {}
    virtual void ShowEnd() {}
    virtual void SetPicture(const std::string& ending);

    virtual void Stop();
    void Rest();  // as it is when nothing moves it
    Tween OwnSequence(bool showParticle, float speed);

    Vector3 _scale{1, 1, 1};  // of the template

private:
    friend class AreaPropAnimationGroup;

    Ref<AreaPropAnimationBase> FindChoice(int choiceId) const;
    void Show(int choiceId);
    void Hide();
    void Begin(bool showParticle);

    bool _isStanding = true;  // as in the template
};
