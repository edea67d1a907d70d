#include "Services/Secrets/SecretStore.h"

#include "Utility/Files/KeptFiles.h"
#include "Utility/Log.h"

#include <stdexcept>

namespace {
std::string FileOf(std::string_view key) { return Compose("secrets/", key); }
}  // namespace

std::optional<std::string> SecretStore::Find(std::string_view key) { return KeptFiles::Read(FileOf(key)); }

void SecretStore::Set(std::string_view key, std::string secret) { KeptFiles::Write(FileOf(key), std::move(secret), FileAccess::OwnerOnly); }

void SecretStore::Delete(std::string_view key) {
    auto file = FileOf(key);
    KeptFiles::Write(file, {});
    KeptFiles::Flush();
    if (KeptFiles::FindTrouble(file) != DiskTrouble::None)
        throw std::runtime_error(Compose("the secret \"", key, "\" is still on the disk"));
}
