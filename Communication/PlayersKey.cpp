#include "Communication/PlayersKey.h"

#include "Services/Secrets/SecretStore.h"
#include "Utility/Guard.h"
#include "Utility/Record.h"
#include "Utility/SigningKey.h"

namespace {
struct StoredKey {
    std::string privateKey;
    RECORD(StoredKey, privateKey)
};

// Returns an empty text if there is no key, or if it is damaged.
std::string ReadKey() {
    StoredKey stored;
    if (auto text = SecretStore::Find(PlayersKey::SecretName))
        Guard("the player's key", [&] { stored = FromJson<StoredKey>(*text); });
    return SigningKey::IsPrivateKey(stored.privateKey) ? stored.privateKey : "";
}
}  // namespace

void PlayersKey::Create() {
    if (ReadKey().empty())
        SecretStore::Set(SecretName, ToJson(StoredKey{SigningKey::MakePrivateKey()}));
}

std::string PlayersKey::Find() {
    auto key = ReadKey();
    return SecretStore::EnsureWritten(SecretName) ? key : "";
}

void PlayersKey::Delete() { SecretStore::Delete(SecretName); }
