#include "JourneyDevice.h"

#include "Communication/RestService.h"
#include "Engine/Graphics/SpriteAtlas.h"
#include "Engine/Singletons/MainThreadUtil.h"
#include "Model/Save/SaveGameFile.h"
#include "Model/Save/SaveGameManager.h"
#include "Model/UserData.h"
#include "Model/UserStateModel.h"
#include "Utility/Files/FileUtils.h"
#include "Utility/Files/Preferences.h"
#include "Utility/Resources.h"
#include "Utility/Time/DeviceClock.h"

#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <thread>

static std::string FolderOf(uint64_t number) {
    return std::filesystem::temp_directory_path().string() + "/journey-" + std::to_string(getpid()) + "-" + std::to_string(number);
}

JourneyDevice::JourneyDevice(uint64_t number) : _folder(FolderOf(number)), _server({.folder = _folder + "/server"}) {
    FileUtils::SetDataFolder(_folder + "/device");
    Preferences::Reload();
    DnsResolver::MainServerAddress = _server.Address();
    SpriteAtlas::Open(Resources::Folder() + "/../build/Atlas");  // there is no album without its pictures
}

JourneyDevice::~JourneyDevice() {
    SwitchOff();
    std::filesystem::remove_all(_folder);
}

void JourneyDevice::LogIn() {
    auto login = MainThreadUtil::Run(UserStateModel::Instance().TryLogin());
    while (login.IsRunning())
        Frame();
    for (int i = 0; i < 20; ++i)  // gifts from the server
        Frame();
}

void JourneyDevice::SwitchOff() {
    SaveGameFile::Flush();
    Preferences::Reload();
    UserStateModel::Instance().Unload();
    RestService::Instance().ForgetAccount();
    SaveGameManager::Instance().Object().Destroy();
}

void JourneyDevice::Frame() {
    _world.Step(0.1f);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
}

void JourneyDevice::Wait(int64_t milliseconds) {
    _ahead += milliseconds;
    DeviceClock::SetAhead(_ahead);
    _world.Step(1);
}
