#include "Engine/Singletons/MainThreadUtil.h"

#include "Engine/Graphics/Texture.h"
#include "Engine/Network/Http.h"
#include "Engine/Singletons/ActorSingletonPersistent.h"
#include "Utility/Guard.h"

#include <memory>

namespace {
class Dispatcher : public ActorSingletonPersistent<Dispatcher> {
public:
    Routine After(std::shared_ptr<Callback<>> action, float delay) {
        co_await Seconds(delay);
        Guard("delayed call", [&] { (*action)(); });
    }
    Routine AfterFrames(std::shared_ptr<Callback<>> action, int frames) {
        for (int i = 0; i < frames; ++i)
            co_await FrameDrawn();
        Guard("delayed call", [&] { (*action)(); });
    }
};

// Stores the callback on the heap, because a callback can't be copied and is too large to be captured by another one.
template <class Start>
void PostStart(Callback<> action, Start start) {
    auto held = std::make_shared<Callback<>>(std::move(action));
    PostToMainThread({PermanentOwner(), [held = std::move(held), start] { start(held); }});
}
}  // namespace

void MainThreadUtil::Invoke(Callback<> action) { PostToMainThread(std::move(action)); }

void MainThreadUtil::Invoke(Callback<> action, float delay) {
    if (delay <= 0)
        return Invoke(std::move(action));
    PostStart(std::move(action), [delay](auto& held) { Run(Dispatcher::Instance().After(held, delay)); });
}

void MainThreadUtil::InvokeInFrames(Callback<> action, int numberOfFrames) {
    if (numberOfFrames <= 0)
        return Invoke(std::move(action));
    PostStart(std::move(action), [numberOfFrames](auto& held) { Run(Dispatcher::Instance().AfterFrames(held, numberOfFrames)); });
}

void MainThreadUtil::DownloadImage(std::string url, Callback<TextureId> callback) {
    auto held = std::make_shared<Callback<TextureId>>(std::move(callback));
    Http::Send({.url = std::move(url), .mostBytes = 8u << 20, .followRedirects = true},
               {PermanentOwner(), [held = std::move(held)](HttpAnswer& answer) {
                    if (!*held)
                        return;
                    auto texture = TextureId::None;
                    if (answer.Succeeded())
                        Guard("downloaded picture", [&] { texture = Textures::AddPicture(Picture::Decode(answer.body)); });
                    (*held)(texture);
                }});
}

RunningRoutine MainThreadUtil::Run(Routine routine) { return Dispatcher::Instance().StartRoutine(std::move(routine)); }
