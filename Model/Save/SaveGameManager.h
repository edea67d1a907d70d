#pragma once

#include "Engine/Singletons/ActorSingletonPersistent.h"
#include "Utility/Files/DiskTrouble.h"
#include "Utility/Record.h"

#include <memory>
#include <optional>

struct ServerExchange;
struct UserData;

// Where the player's document may be saved.
enum class SaveTarget : uint8_t {
    Memory,  // not saved at all: the server may still have the real document
    Device,
    Server
};

// Saves the player's document: to `Preferences` at the end of each frame in which something has called `Save`, to a file at most every
// two minutes, and to the server at most every three minutes. Saves are numbered. The number shows which copy is the newest, even if a
// clock is wrong, and whether the server has the last one.
class SaveGameManager : public ActorSingletonPersistent<SaveGameManager> {
public:
    static constexpr std::string_view SaveGameKey = "SaveGameKey";
    static constexpr std::string_view NumberAtServerKey = "SaveAtServerKey";
    static constexpr JsonWriting JsonSerializerSettings = {.omitZeros = true};  // for the document, on the device and on the server

    void Save(bool saveToServer);
    void ForceSaveState();  // saves now, not only at the end of the frame
    void SaveNow();         // writes to the disk now, and uploads changes that the server doesn't have
    void SetSaveTarget(SaveTarget target);
    // Compares this device's game with the server's copy, and allows uploads if this device's game continues. Called when an upload is
    // due but not allowed yet.
    static inline RunningRoutine (*CompareWithServer)() = nullptr;
    bool SaveToDisk();  // saves and waits; returns whether the save is on the disk
    // Treats the document as saved: only later changes give it a new number.
    void MarkAsSaved(const UserData& document);
    // Uploads the document now. Returns whether the server has stored all changes.
    Answer<bool> SaveToServer();
    // Saves to the disk, or to the server if the disk can't be written. Returns whether that has succeeded. Call this before telling
    // the server about something that the server then deletes, such as a collected prize.
    Answer<bool> SaveDurably();

    // Why the newest save couldn't be written to this device; None if it was written.
    DiskTrouble Trouble() const { return _trouble; }

    // Loads the newest document on this device, and numbers new saves from there on. Returns null if there is none. Throws if there
    // may be a document that can't be read.
    std::unique_ptr<UserData> Open();
    static std::unique_ptr<UserData> LoadData(int64_t* newestNumber = nullptr);  // only loads the newest document
    // Returns null if the save contains no document. Throws if it is damaged.
    static std::unique_ptr<UserData> ReadDocument(std::string_view text);
    static std::unique_ptr<UserData> ReadUserData(const Json& data);
    static std::string MakeSaveText(std::string_view data, int64_t number);
    // Deletes the document from this device, and cancels writes and uploads of it. Throws if that isn't possible.
    void DeleteSaveGame();

private:
    void OnCreated() override;
    void OnLateUpdate() override;
    void SaveInternal(bool saveToServer);
    std::string UpdateHistoryAndSerialize(UserData& document);
    void UpdateUserDataOnServer(const UserData& document, std::string data);
    Routine Upload(std::string data, std::optional<std::string> username, int64_t number);
    bool HasUnsentChanges() const { return _numberToUpload > _numberOnServer; }
    void HandleWriteResult();
    void OnQuit();

    SaveTarget _target = SaveTarget::Memory;
    bool _save = false, _saveToServer = false;
    int32_t _session = 0;           // a random id for this run of the game, new whenever the document is opened
    uint64_t _contentChecksum = 0;  // checksum of the document when it last got a number
    int64_t _newestNumber = 0;      // number of the newest save
    int64_t _numberInFile = 0;      // newest save that the file contains or will contain soon
    int64_t _numberToUpload = 0;    // newest save that the server should have
    int64_t _numberOnServer = 0;    // newest save that the server has confirmed
    RunningRoutine _newestUpload;
    int64_t _newestUploadNumber = 0;                // number of the save in _newestUpload, which may wait for the previous upload
    std::shared_ptr<ServerExchange> _upload;  // the last upload that was sent
    int64_t _uploadedNumber = 0;              // number of the save in _upload
    DiskTrouble _trouble = DiskTrouble::None;
    double _nextServerUpdate = 0, _nextDiskWrite = 0;  // in DeviceClock::SecondsSinceStart
};
