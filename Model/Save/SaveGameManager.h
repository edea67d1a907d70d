#pragma once

#include "Engine/Singletons/Singletons.h"
#include "Utility/Record.h"

#include <memory>

struct ServerExchange;
struct UserData;

// How far the player's document may go.
enum class SaveReach : uint8_t {
    Memory,  // it is only a guess: the real one may be at the server
    Device,
    Server
};

// Keeps the player's document: at once in the device's store of values, every two minutes in a file, every three at the
// server. Any number of requests in a frame make one save, at its end.
class SaveGameManager : public ActorSingletonPersistent<SaveGameManager> {
public:
    static constexpr std::string_view SaveGameKey = "SaveGameKey";
    static constexpr JsonWriting JsonSerializerSettings = {.omitDefaults = true};  // of the document, wherever it goes

    void Save(bool saveToServer);
    void ForceSaveState();  // without waiting for the end of the frame
    void SaveNow();         // to the disk, and to the server what was held back
    void SetReach(SaveReach reach);

    static std::unique_ptr<UserData> LoadData();  // null when there is none that can be read
    static std::unique_ptr<UserData> ReadDocument(std::string_view text);  // null when the save holds none; throws when it is broken
    // The document and every trace of it on the way to a disk or to the server.
    void DeleteSaveGame();

private:
    void OnCreated() override;
    void OnLateUpdate() override;
    void SaveInternal(bool saveToServer);
    void UpdateUserDataOnServer(const UserData& document, std::string data);
    void OnQuit();

    SaveReach _reach = SaveReach::Memory;
    bool _save = false, _saveToServer = false;
    bool _hasUpdates = false;  // an upload was held back
    std::shared_ptr<ServerExchange> _upload;  // the last one
    double _nextServerUpdate = 0, _nextDiskWrite = 0;  // on the clock that never jumps
};
