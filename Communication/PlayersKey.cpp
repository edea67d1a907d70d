#include "Communication/PlayersKey.h"

#include "Services/Secrets/SecretStore.h"
#include "Utility/Log.h"
#include "Utility/Record.h"
#include "Utility/SigningKey.h"

namespace {
struct StoredKey {
    std::string privateKey;
    bool isGameOlder = false;
    RECORD(StoredKey, privateKey, isGameOlder)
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
        stored = {SigningKey::MakePrivateKey(), hasPlayed};
        SecretStore::Set(SecretName, ToJson(stored));
    }
    if (!SecretStore::IsWritten(SecretName))
        stored = {};  // don't use a key that may be lost: the server would refuse this device after a restart
    _key = stored.privateKey;
    _isGameOlder = stored.isGameOlder;
}

std::string PlayersKey::PublicKey() { return SigningKey::PublicKeyOf(_key); }
std::string PlayersKey::Sign(std::string_view text) { return SigningKey::Sign(text, _key); }
