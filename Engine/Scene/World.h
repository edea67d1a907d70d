#pragma once

#include "Engine/Scene/Component.h"
#include "Engine/Scene/SceneObject.h"
#include "Utility/Event.h"

#include <vector>

// All scene objects, and the order in which a frame is processed:
//
//     input · fixed steps · OnStarted and OnUpdate · posted calls · routines · tweens · routines again · OnStarted of new components ·
//     OnLateUpdate · layout · drawing · routines that wait for the end of the frame · freeing memory
//
// There is one world at a time. Each test creates its own.
class World {
public:
    World();
    ~World();
    static World& Get();

    // The two parts of a frame. The caller draws in between.
    void BeginFrame(float seconds);
    void EndFrame();
    void Step(float seconds) {  // a frame that isn't drawn
        BeginFrame(seconds);
        EndFrame();
    }

    Vector2 ScreenSize() const { return _screenSize; }  // in world units; always 1080 wide
    void SetScreenSize(Vector2 size);  // size of the window in any unit; resets the safe area to the whole screen
    Rect SafeArea() const { return _safeArea; }
    void SetSafeArea(Rect area) { _safeArea = area; }

    // Objects below SceneRoot() are destroyed when another scene is loaded. Objects below PersistentRoot() stay.
    SceneObject& SceneRoot();
    SceneObject& PersistentRoot() { return *_persistent; }
    const std::vector<SceneObject*>& Roots() const { return _root->_children; }

    // Loads the template "Scenes/NAME" when the next frame begins. Destroys the
    // old scene before it creates the objects of the new one.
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

    void EnableNewComponents();  // calls OnEnabled and OnStarted of new components
    void Update(int kind, void (Component::*call)());
    void LayOut(SceneObject& object);
    void DeleteDestroyed();
    void ChangeScene();

    SceneObject* _root;
    SceneObject* _persistent = nullptr;
    SceneObject* _scene = nullptr;
    std::string _sceneName, _nextScene;
    Vector2 _screenSize{1080, 1920};
    Rect _safeArea{{0, 0}, {1080, 1920}};
    float _fixedTime = 0;

    std::vector<Component*> _newComponents;
    std::vector<Component*> _unstarted;
    std::vector<Component*> _updated[3];
    std::vector<SceneObject*> _deadObjects;
    std::vector<Component*> _deadComponents;
};

// Runs a callback on the main thread, when the current or next frame reaches the posted calls (see World). Can be called from any thread.
// Callbacks run in the order in which they were posted. A callback is skipped if its owner has been destroyed by then.
void PostToMainThread(Callback<> call);
void RunPostedCalls();
