#include "Engine/Scene/World.h"

#include "Engine/Frame/Time.h"
#include "Engine/Graphics/Renderer.h"
#include "Engine/Input/Input.h"
#include "Engine/Templates/Template.h"
#include "Engine/Tweens/Tween.h"
#include "Utility/Guard.h"
#include "Utility/Log.h"

#include <algorithm>
#include <mutex>

namespace {
World* current = nullptr;

// The indices of a component's update functions in _overridesUpdate, as Component.h uses them.
constexpr int FixedUpdate = 0, NormalUpdate = 1, LateUpdate = 2, Layout = 3;
}  // namespace

World::World() {
    if (current)
        throw std::logic_error("there is a world already");
    current = this;

    _root = new SceneObject;
    _root->_name = "World";
    _root->_isRootOfWorld = true;
    _root->_isActive = true;
    _root->_pivot = {0, 0};
    _root->_sizeDelta = _screenSize;

    _scene = SceneObject::Create("Scene", *_root).Find();
    _scene->SetAnchors({0, 0}, {1, 1});
    _scene->SetSizeDelta({});
    _persistent = SceneObject::Create("Persistent", *_root).Find();
    _persistent->SetAnchors({0, 0}, {1, 1});
    _persistent->SetSizeDelta({});
}

World::~World() {
    Input::Reset();
    Routines::StopAll();
    _root->Destroy();
    Tween::KillAll();
    DeleteDestroyed();
    current = nullptr;
}

World& World::Get() {
    if (!current)
        throw std::logic_error("there is no world yet");
    return *current;
}

SceneObject& World::SceneRoot() { return *_scene; }

void World::SetScreenSize(Vector2 size) {
    _screenSize = {1080, size.y * 1080 / std::max(1.0f, size.x)};
    _root->SetSizeDelta(_screenSize);
    _safeArea = {{0, 0}, _screenSize};
}

// Moves the game on by this time, up to the layout. After that, the frame is drawn. Fixed steps are always equally long, so there may be
// none or several in a frame.
void World::BeginFrame(float seconds) {
    ++Time::_frame;
    Time::_realNow += seconds;
    float gameSeconds = seconds * Time::_scale;
    ChangeScene();

    _fixedTime = std::min(_fixedTime + gameSeconds, 10 * Time::FixedStep);  // after a long pause, skip most of the missed steps
    Time::_delta = Time::FixedStep;
    for (; _fixedTime >= Time::FixedStep; _fixedTime -= Time::FixedStep) {
        Update(FixedUpdate, &Component::OnFixedUpdate);
        Routines::Resume(Wait::Moment::FixedStep);
    }

    Time::_now += gameSeconds;
    Time::_delta = gameSeconds;
    EnableNewComponents();
    Update(NormalUpdate, &Component::OnUpdate);
    RunPostedCalls();
    Routines::Resume(Wait::Moment::Routines);  // before the tweens, so that new tweens already move in this frame
    StepTweens(gameSeconds);
    Routines::Resume(Wait::Moment::Routines);  // again, so that routines that wait for a tween continue in the frame in which it ends
    EnableNewComponents();
    Update(LateUpdate, &Component::OnLateUpdate);
    LayOut(*_root);
}

void World::EndFrame() {
    Routines::Resume(Wait::Moment::FrameEnd);
    DeleteDestroyed();
}

// Calls OnEnabled() and OnStarted() of the components that were created or enabled since the last call. These may create further
// components.
void World::EnableNewComponents() {
    constexpr int MaxRounds = 100;  // in case each new component creates another one
    for (int round = 0; round < MaxRounds; ++round) {
        if (_newComponents.empty() && _unstarted.empty())
            return;

        auto newcomers = std::exchange(_newComponents, {});
        for (auto* component : newcomers) {
            if (component->_isBeingDestroyed)
                continue;
            component->_isSetUp = true;
            component->UpdateState();
        }

        auto unstarted = std::exchange(_unstarted, {});
        for (auto* component : unstarted) {
            if (!component->_isEnabled || component->_hasStarted)  // a disabled one is added to _unstarted again when it is enabled
                continue;
            component->_hasStarted = true;
            Guard("start of a component", [&] { component->OnStarted(); });
        }
    }
}

// Calls one update function of all components that override it. The function of the base class sets _overridesUpdate to false, so the other
// components are removed from the list after their first call.
void World::Update(int kind, void (Component::*call)()) {
    auto& list = _updated[kind];
    size_t count = list.size();  // leave out components that are added meanwhile
    for (size_t i = 0; i < count; ++i) {
        auto* component = list[i];
        if (component->_isEnabled && component->_overridesUpdate[kind])
            Guard("update of a component", [&] { (component->*call)(); });
    }

    std::erase_if(list, [&](Component* component) {
        bool stays = component->_isEnabled && component->_overridesUpdate[kind];
        component->_isInUpdateList[kind] = stays;
        return !stays;
    });
}

// Calls OnLayout and OnRectChanged, parents first, because the size of a parent can change the sizes below it.
void World::LayOut(SceneObject& object) {
    if (!object._isActive)
        return;

    for (size_t i = 0; i < object._components.size(); ++i) {
        auto* component = object._components[i];
        if (component->_isEnabled && component->_overridesUpdate[Layout])
            Guard("layout", [&] { component->OnLayout(); });
    }

    Vector2 size = object.Size();
    if (size != object._laidOutSize) {
        object._laidOutSize = size;
        for (size_t i = 0; i < object._components.size(); ++i)
            Guard("change of size", [&] { object._components[i]->OnRectChanged(); });
    }

    for (size_t i = 0; i < object._children.size(); ++i)
        LayOut(*object._children[i]);
}

// Frees the memory of everything that was destroyed in this frame.
void World::DeleteDestroyed() {
    if (_deadObjects.empty() && _deadComponents.empty())
        return;

    auto isDestroyed = [](Component* component) { return component->_isBeingDestroyed; };
    for (auto& list : _updated)
        std::erase_if(list, isDestroyed);
    std::erase_if(_newComponents, isDestroyed);
    std::erase_if(_unstarted, isDestroyed);

    auto components = std::exchange(_deadComponents, {});
    auto objects = std::exchange(_deadObjects, {});
    for (auto* component : components)
        delete component;
    for (auto* object : objects)
        delete object;
}

void World::LoadScene(std::string_view name) { _nextScene = name; }

// Replaces the scene if LoadScene() was called since the last frame.
void World::ChangeScene() {
    if (_nextScene.empty())
        return;

    auto name = std::exchange(_nextScene, {});
    auto path = Compose("Scenes/", name);
    bool isLoaded = Guard(Compose("scene ", name), [&] { Template::Load(path); });
    if (!isLoaded)
        return;  // keep the current scene instead of showing an empty screen

    auto* oldScene = _scene;
    _scene = &*SceneObject::Create(name, *_root);
    _scene->SetSiblingIndex(0);
    _scene->SetAnchors({0, 0}, {1, 1});
    _scene->SetSizeDelta({});
    oldScene->Destroy();
    if (auto* renderer = Renderer::Current())
        renderer->StartScreen();  // may remove textures of the old scene, to make room for the new one

    _sceneName = name;
    Guard(Compose("scene ", name), [&] { Template::Load(path).Build(*_scene); });
    onSceneLoaded.Raise();
}

// ---- Posted calls

namespace {
std::mutex postLock;
std::vector<Callback<>> posted;
}  // namespace

void PostToMainThread(Callback<> call) {
    std::lock_guard lock(postLock);
    posted.push_back(std::move(call));
}

void RunPostedCalls() {
    std::vector<Callback<>> calls;
    {
        std::lock_guard lock(postLock);
        calls.swap(posted);
    }
    for (auto& call : calls)
        Guard("posted call", [&] { call(); });
}
