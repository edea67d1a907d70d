#pragma once

#include "Engine/Templates/Template.h"
#include "Settings/Areas/AreaSettings.h"
#include "Utility/Event.h"
#include "View/Areas/AreaPropAnimationBase.h"

struct CurrentAreaData;

// A room: its template below "Areas/" has the pieces right below it, from back to front. As the template stands it shows the
// finished room. It always covers all of its holder: what a large screen shows around it is its background once more, mirrored.
class AreaView : public Component {
public:
    float intervalDuration = 0.3f, wholeSequenceSpeed = 2;  // when it is built once more before the player's eyes
    TemplateRef chalkTag;
    Event<> tagTapped{"price of a piece"};

    // None, and reported, when it can't be shown. Takes the place of what the holder had.
    static Ref<AreaView> Place(const OneAreaSettings* area, Ref<SceneObject> holder);

    void InitializeProgress(const std::vector<OneAreaCompletedTask>& completedTasks);
    void InitializeProgress(const CurrentAreaData& current);  // with what can be built now in chalk
    void DrawNewChalk(const CurrentAreaData& current);        // before the player's eyes
    void ShowTags(const std::vector<const OneAreaTaskSettings*>& tasks);  // what they cost
    void HideTags();

    Ref<AreaPropAnimationBase> Get(int taskId) const;  // may be none
    Routine AnimateCompleteSequence(std::vector<int32_t> tasksOrder);
    void StopAnimations();

private:
    void OnCreated() override;
    void RunOn();
    bool GoOn(const std::string& room, bool isAbove);

    std::vector<Ref<AreaPropAnimationBase>> _items;
    std::vector<Ref<SceneObject>> _tags;
    Tween _currentSequence;
};
