#include "Services/Secrets/SecretStore.h"

#include "Utility/Files/FileUtils.h"

namespace {
std::string Folder() { return FileUtils::GetFilePath("secrets"); }
}  // namespace

std::optional<std::string> SecretStore::Find(std::string_view key) { return FileUtils::ReadFromFile(Folder(), key); }
void SecretStore::Set(std::string_view key, std::string_view secret) {
    FileUtils::WriteToFile(Folder(), key, secret, FileAccess::OwnerOnly);
}
void SecretStore::Delete(std::string_view key) { FileUtils::DeleteFile(Folder(), key); }
