#include "Engine/Singletons/MainThreadUtil.h"

#include "Engine/Graphics/Texture.h"
#include "Engine/Network/Http.h"
#include "Engine/Singletons/ActorSingletonPersistent.h"
#include "Utility/Guard.h"

#include <memory>

namespace {
class Dispatcher : public ActorSingletonPersistent<Dispatcher> {
public:
    Routine RunAfterDelay(std::shared_ptr<Callback<>> action, float delay) {
        co_await Seconds(delay);
        Guard("delayed call", [&] { (*action)(); });
    }

    Routine RunAfterFrames(std::shared_ptr<Callback<>> action, int frames) {
        for (int i = 0; i < frames; ++i)
            co_await FrameDrawn();
        Guard("delayed call", [&] { (*action)(); });
    }
};

// Stores the callback on the heap, because a callback can't be copied and is too large to be captured by another one.
template <class Start>
void StartOnMainThread(Callback<> action, Start start) {
    auto sharedAction = std::make_shared<Callback<>>(std::move(action));
    PostToMainThread({PermanentOwner(), [sharedAction = std::move(sharedAction), start] { start(sharedAction); }});
}

// Returns None if the download has failed or isn't a picture.
TextureId AddDownloadedPicture(const HttpAnswer& answer) {
    auto texture = TextureId::None;
    if (answer.Succeeded())
        Guard("downloaded picture", [&] { texture = Textures::AddPicture(Picture::Decode(answer.body)); });
    return texture;
}
}  // namespace

void MainThreadUtil::Invoke(Callback<> action) { PostToMainThread(std::move(action)); }

void MainThreadUtil::Invoke(Callback<> action, float delay) {
    if (delay <= 0) {
        Invoke(std::move(action));
        return;
    }
    StartOnMainThread(std::move(action), [delay](auto& sharedAction) { Run(Dispatcher::Instance().RunAfterDelay(sharedAction, delay)); });
}

void MainThreadUtil::InvokeInFrames(Callback<> action, int numberOfFrames) {
    if (numberOfFrames <= 0) {
        Invoke(std::move(action));
        return;
    }
    StartOnMainThread(std::move(action),
                      [numberOfFrames](auto& sharedAction) { Run(Dispatcher::Instance().RunAfterFrames(sharedAction, numberOfFrames)); });
}

// Downloads a picture and passes it to the callback as a texture, or TextureId::None if that fails.
void MainThreadUtil::DownloadImage(std::string url, Callback<TextureId> callback) {
    auto sharedCallback = std::make_shared<Callback<TextureId>>(std::move(callback));
    auto onAnswer = [sharedCallback = std::move(sharedCallback)](HttpAnswer& answer) {
        if (*sharedCallback)  // if its owner has been destroyed, nothing would ever remove the texture
            (*sharedCallback)(AddDownloadedPicture(answer));
    };
    Http::Send({.url = std::move(url), .maxBytes = 8u << 20, .followRedirects = true}, {PermanentOwner(), std::move(onAnswer)});
}

RunningRoutine MainThreadUtil::Run(Routine routine) { return Dispatcher::Instance().StartRoutine(std::move(routine)); }
