#pragma once

#include "Engine/Effects/Screenshot.h"
#include "Engine/Images/RawImage.h"
#include "Engine/Scene/CanvasGroup.h"
#include "View/Areas/AreaPrepareRevealAnimation.h"

// A small, blurred picture of the player's room, taken when a level is started from home. The levels that follow use the same picture, so
// they don't have to load the room.
class RoomPicture : public Component {
public:
    static inline Ref<RoomPicture> Instance;  // empty until the player has started a level from home

    static void Take();
    TextureId Texture() const { return _picture.Texture(); }

private:
    Screenshot _picture;
};

// Opens the level screen. First shows the player's room, then fades in the table over it while the bars slide in. The level doesn't wait
// for this.
class LevelRoomController : public Component {
public:
    Ref<RawImage> areaBlur;
    Ref<CanvasGroup> areaOverlay;  // the background with the table, lit like the player's room
    std::vector<Ref<AreaPrepareRevealAnimation>> uiPrepareAnimations;

private:
    void OnCreated() override;
    void OnStarted() override { StartRoutine(Open()); }
    Routine Open();
};
