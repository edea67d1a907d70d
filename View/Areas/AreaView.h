#pragma once

#include "Engine/Templates/Template.h"
#include "Settings/Areas/AreaSettings.h"
#include "Utility/Event.h"
#include "View/Areas/AreaPropAnimationBase.h"

struct CurrentAreaData;

// A room. The direct children of its template in "Areas/" are its pieces, from back to front. The template itself shows the finished room.
// A room always fills its holder: on a large screen, mirrored copies of its background surround it.
class AreaView : public Component {
public:
    float intervalDuration = 0.3f, wholeSequenceSpeed = 2;  // for AnimateCompleteSequence()
    TemplateRef chalkTag;
    Event<> priceTagTapped{"price of a piece"};

    // Replaces everything in the holder with this room. Reports an error and returns an empty Ref if the room can't be shown.
    static Ref<AreaView> Place(const OneAreaSettings* area, Ref<SceneObject> holder);

    void InitializeProgress(const std::vector<OneAreaCompletedTask>& completedTasks);
    void InitializeProgress(const CurrentAreaData& current);  // also shows the pieces that can be built now, drawn in chalk
    void DrawNewChalk(const CurrentAreaData& current);        // animated; leaves out pieces that are already visible
    void ShowPriceTags(const std::vector<const OneAreaTaskSettings*>& tasks);  // shows the prices of these pieces
    void HidePriceTags();

    Ref<AreaPropAnimationBase> FindPiece(int taskId) const;  // empty if the room has no such piece
    Routine AnimateCompleteSequence(std::vector<int32_t> tasksOrder);
    void StopAnimations();

private:
    void OnCreated() override;
    void ExtendBackground();
    bool ExtendVertically(const std::string& backgroundName, bool isAbove);

    std::vector<Ref<AreaPropAnimationBase>> _pieces;
    std::vector<Ref<SceneObject>> _priceTags;
    Tween _currentSequence;
};
