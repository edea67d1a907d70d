#pragma once

#include "Engine/Images/AtlasImage.h"
#include "Model/Competitions/Competition.h"
#include "View/Home/HomeStep.h"
#include "View/Offers/TimedOfferButton.h"

// A competition beside the room: in chalk while it is only announced, then with the time that is left, and once the player
// takes part with the own place. What a won level brought flies to it.
class CompetitionIcon : public TimedOfferButton {
public:
    Ref<AtlasImage> plate;
    Ref<SceneObject> icon, chalk;  // one of them
    Ref<SceneObject> positionHolder;
    Ref<Label> positionLabel;
    Ref<SceneObject> trophyHolder;  // above the column, which would cut off what flies there
    std::string trophyFlying;       // its sprite

    void Initialize();  // also shows it if its competition has come only now

    // What home does by itself: at the end it opens the result, after a won level the points fly, and whoever doesn't know the
    // competition yet is invited, then asked for a name.
    static Routine HomeScreenFlow(Ref<HomeScreenController> home, HomeNews news, Ref<CompetitionIcon> icon);

protected:
    void OnCreated() override;
    void Refresh() override;
    std::optional<std::string> FindTimeLabel() const override;

    virtual Competition& Event() const = 0;
    virtual bool IsItsTurn() const { return true; }  // two icons may share an event of two kinds
    virtual void OpenLeaderboard() = 0;
    virtual void OpenInvitation() = 0;
    virtual Routine ShowPoints(HomeNews news) = 0;  // that the level brought

    virtual Routine Invite();
    // From the right, one after the other. The words rise beside them.
    void FlyPoints(int count, std::string_view words);

private:
    Routine FlyPoint(int index);
    void OnClick();
};
