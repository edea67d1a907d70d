/*
 * Keeps each secret in a file of its own under "secrets/". Changes go through CachedFiles, so Set
 * returns before the disk is up to date; EnsureWritten forces the write and reports its result.
 */
#include "Services/Secrets/SecretStore.h"

#include "Utility/Files/CachedFiles.h"
#include "Utility/Log.h"

#include <stdexcept>

namespace {
std::string FileOf(std::string_view key) { return Compose("secrets/", key); }
}  // namespace

std::optional<std::string> SecretStore::Find(std::string_view key) { return CachedFiles::Read(FileOf(key)); }

void SecretStore::Set(std::string_view key, std::string secret) {
    CachedFiles::Write(FileOf(key), std::move(secret), FileAccess::OwnerOnly);
}

bool SecretStore::EnsureWritten(std::string_view key) {
    auto file = FileOf(key);
    // Asks again after the flush, because the flush can fail too.
    if (CachedFiles::FindTrouble(file) != DiskTrouble::None)
        CachedFiles::Flush();
    return CachedFiles::FindTrouble(file) == DiskTrouble::None;
}

void SecretStore::Delete(std::string_view key) {
    auto file = FileOf(key);
    CachedFiles::Write(file, {});
    // A deletion that is only known in memory would leave the old secret readable after a crash.
    if (!EnsureWritten(key))
        throw std::runtime_error(Compose("the secret \"", key, "\" is still on the disk"));
}
