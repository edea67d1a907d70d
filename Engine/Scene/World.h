#pragma once

#include "Engine/Scene/Component.h"
#include "Engine/Scene/SceneObject.h"
#include "Utility/Event.h"

#include <vector>

// Everything that lives on the screen, and the order of a frame:
//
//     input · fixed steps · starts and updates · posted calls · routines · tweens · routines that a tween woke · starts ·
//     late updates · layout · drawing · end-of-frame waits · freeing
//
// There is one world at a time; tests make one each.
class World {
public:
    World();
    ~World();
    static World& Get();

    // The whole frame except drawing, which the caller does between the two.
    void BeginFrame(float seconds);
    void EndFrame();
    void Step(float seconds) {  // a frame that nobody sees
        BeginFrame(seconds);
        EndFrame();
    }

    Vector2 ScreenSize() const { return _screenSize; }  // always 1080 wide
    void SetScreenSize(Vector2 size);  // of the window, in any unit; the safe area is all of it again
    Rect SafeArea() const { return _safeArea; }
    void SetSafeArea(Rect area) { _safeArea = area; }

    // Roots: what belongs to the running scene goes with it, what is persistent stays.
    SceneObject& SceneRoot();
    SceneObject& PersistentRoot() { return *_persistent; }
    const std::vector<SceneObject*>& Roots() const { return _root->_children; }

    // Loads "Scenes/NAME" in the next frame: the old scene is destroyed before the new one's objects are made.
    void LoadScene(std::string_view name);
    bool IsLoadingScene() const { return !_nextScene.empty(); }
    const std::string& SceneName() const { return _sceneName; }
    Event<> onSceneLoaded{"scene loaded"};

    Event<> onToBackground{"app to background"};
    Event<> onFromBackground{"app from background"};
    Event<> onQuit{"app quits"};

private:
    friend class SceneObject;
    friend class Component;
    friend class TemplateBuilder;

    void Introduce();  // enables and starts what has been made since
    void Update(int kind, void (Component::*call)());
    void LayOut(SceneObject& object);
    void Free();
    void ChangeScene();

    SceneObject* _root;
    SceneObject* _persistent = nullptr;
    SceneObject* _scene = nullptr;
    std::string _sceneName, _nextScene;
    Vector2 _screenSize{1080, 1920};
    Rect _safeArea{{0, 0}, {1080, 1920}};
    float _fixedTime = 0;

    std::vector<Component*> _newcomers;
    std::vector<Component*> _unstarted;
    std::vector<Component*> _updated[3];
    std::vector<SceneObject*> _deadObjects;
    std::vector<Component*> _deadComponents;
};

// Hands a call to the main thread, from any thread: it runs in the coming frame, in the order of posting, unless its
// owner has gone by then.
void PostToMainThread(Callback<> call);
void RunPostedCalls();
