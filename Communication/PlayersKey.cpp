#include "Communication/PlayersKey.h"

#include "Services/Secrets/SecretStore.h"
#include "Utility/Log.h"
#include "Utility/Record.h"
#include "Utility/SigningKey.h"
#include "Utility/Time/DeviceClock.h"
#include "Utility/Time/Millis.h"

namespace {
constexpr int64_t TimeToUpdate = 180 * Millis::Day;

struct StoredKey {
    std::string privateKey;
    int64_t updateUntil = 0;  // until when the player's other devices may create their keys; 0 if the game isn't older than its key
    RECORD(StoredKey, privateKey, updateUntil)
};

StoredKey Read(const std::string& text) {
    try {
        auto stored = FromJson<StoredKey>(text);
        SigningKey::PublicKeyOf(stored.privateKey);  // throws if the key is damaged
        return stored;
    } catch (const std::exception& error) {
        LogError(Compose("the player's key is damaged: ", error.what()));
        return {};
    }
}
}  // namespace

void PlayersKey::Open(bool hasPlayed) {
    auto text = SecretStore::Find(SecretName);
    auto stored = text ? Read(*text) : StoredKey();
    if (stored.privateKey.empty()) {
        stored = {SigningKey::MakePrivateKey(), hasPlayed ? DeviceClock::UtcNow() + TimeToUpdate : 0};
        SecretStore::Set(SecretName, ToJson(stored));
    }
    if (!SecretStore::IsWritten(SecretName))
        stored = {};  // don't use a key that may be lost: the server would refuse this device after a restart
    _key = stored.privateKey;
    _haveOthersOwnKeys = DeviceClock::UtcNow() < stored.updateUntil;
}

std::string PlayersKey::PublicKey() { return SigningKey::PublicKeyOf(_key); }
std::string PlayersKey::Sign(std::string_view text) { return SigningKey::Sign(text, _key); }
