#pragma once

#include "Engine/Scene/SceneObject.h"
#include "Engine/Tweens/Tween.h"
#include "Utility/Log.h"

// A piece of a room. It is missing, drawn in chalk because the player can build it now, or built in one of its variants. An ordinary piece
// is a single picture such as "sofa", which needs the sprites "sofa_2", "sofa_3" and "sofa_chalk", too. Other pieces have a child for each
// variant, see `choices`.
//
// The animations are tweens and not coroutines: while the piece is missing, its object is inactive, which would stop a coroutine.
class AreaPropAnimationBase : public Component {
public:
    int id = 0;  // id of the piece's task; for the members of `choices`, id of the variant
    std::string picture;
    std::vector<Ref<AreaPropAnimationBase>> choices, extras, shadows;  // extras and shadows appear and disappear with this piece
    bool showPreview = true;  // for extras and shadows: stay visible while the player tries on a variant
    Vector3 startPreviewScale{1.05f, 1.05f, 1};
    std::string popTaskSound = "Area/area_task_pop";
    std::string particlesPath = "Vfx/FlyingParticle";
    // If bntPosition is empty, the price is at this object. If btnEditPosition is empty, the edit button is at the place of the price.
    Ref<SceneObject> bntPosition, btnEditPosition;

    bool IsBuilt() const { return _isBuilt; }
    void CompleteFullGraphNoAnimation(int choiceId);
    void UnCompleteFullGraphNoAnimation();
    void ShowChalk();
    void DrawChalk();  // animated from left to right
    void ShowPreview(int choiceId);

    // Returns the animation of the piece being built. The piece looks unchanged until this tween starts, so a longer sequence can contain
    // the animations of many pieces.
    Tween AnimationSequence(int choiceId, bool showParticle, float speed);
    void PlayPopSoundIfDefined();

    Vector3 GetMyTaskButtonPosition() const;
    Vector3 GetMyEditButtonPosition() const;

protected:
    void OnCreated() override;
    virtual Tween Animate(float speed) = 0;  // animates from ShowStart() to ShowEnd()
    virtual void ShowStart() {}
    virtual void ShowEnd() {}
    virtual void SetPicture(const std::string& ending);

    virtual void Stop();
    void ShowFinished();  // shows the piece as it is after its animation
    Tween CreateBuildTween(bool showParticle, float speed);

    Vector3 _scale{1, 1, 1};  // scale in the template

private:
    friend class AreaPropAnimationGroup;

    Ref<AreaPropAnimationBase> FindChoice(int choiceId) const;
    void Show(int choiceId);
    void Hide();
    void ShowStartOfBuilding(bool showParticle);

    bool _isBuilt = true;  // true because the template shows the finished room
};
