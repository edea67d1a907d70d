#pragma once

#include "Engine/Clips/Clip.h"
#include "Engine/Scene/Component.h"
#include "Utility/Event.h"
#include "Utility/Vector.h"

class ClipPlayer : public Component {
public:
    std::string folder;       // the folder with the clips, such as "Clips/Cat"
    std::string playOnStart;  // the clip that starts by itself; empty: none
    float speed = 1;
    Event<> finished{"clip finished"};

    void Play(const std::string& clip);
    void Stop();    // leaves the objects as they are
    void Finish();  // jumps to the end of the clip, without raising `finished`
    bool IsPlaying() const { return _clip; }
    float Length(const std::string& clip) const;

private:
    struct Target {
        Ref<SceneObject> object;
        Vector2 startPosition;
        bool isMoved;  // the clip changes the position
        std::string sprite;
    };

    void OnStarted() override;
    void OnUpdate() override;
    void ApplyClip(float time);

    const Clip* _clip = nullptr;
    float _time = 0;
    std::vector<Target> _targets;
};
