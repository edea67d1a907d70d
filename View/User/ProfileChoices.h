#pragma once

#include "Engine/Effects/ColourEffect.h"
#include "Engine/Scene/SceneObject.h"
#include "Utility/Event.h"
#include "View/User/UserProfileComponent.h"

// A choice in EditProfilePopup: a picture, a frame or a badge, each with an id.
class ChoseProfileImageBaseRenderer : public Component {
public:
    Ref<SceneObject> imgSelected;
    Event<int64_t> OnClickEvent{"profile image chosen"};

    int64_t ImageId() const { return _id; }
    virtual void UpdateSelected(int64_t id) { imgSelected->SetActive(_id == id); }

protected:
    virtual void OnClick() { OnClickEvent.Raise(_id); }

    int64_t _id = -1;
};

class ChoseProfilePicRenderer : public ChoseProfileImageBaseRenderer {
public:
    Ref<AtlasImage> imgProfile, imgOver;

    void Set(int32_t imageId);
};

// The photo of the player's Facebook account, or a button that links one.
class ChoseFacebookProfileRenderer : public ChoseProfileImageBaseRenderer {
public:
    Ref<SceneObject> signInHolder;
    Ref<UserProfileComponent> photo;

private:
    void OnCreated() override { ShowPhoto(); }
    void ShowPhoto();
    void OnClick() override;
};

class ChoseProfileFrameRenderer : public ChoseProfileImageBaseRenderer {
public:
    Ref<AtlasImage> imgFrame;
    Ref<SceneObject> imgLock;
    Ref<ShineEffect> vipShiny;

    void Set(int32_t frameId);

private:
    void OnClick() override;
};

// A badge. A tap opens EquipUserBadgePopup, in which the player puts it on or takes it off.
class ChoseProfileBadgeRenderer : public ChoseProfileImageBaseRenderer {
public:
    Ref<AtlasImage> imgBadge;
    Ref<ColourEffect> badgeEffect;
    Ref<SceneObject> imgLock, imgCheck;

    void Set(int32_t badgeId);
    void UpdateSelected(int64_t id) override;

private:
    void OnClick() override;
};
