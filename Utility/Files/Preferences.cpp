#include "Utility/Files/Preferences.h"

#include "Utility/Contains.h"
#include "Utility/Files/CachedFiles.h"
#include "Utility/Log.h"

#include <charconv>

namespace {
constexpr std::string_view Folder = "preferences";

// Returns the path of the file that stores a key. Letters, digits, _ and - stay as they are, so that developers can find a key's file; all
// else is written as %XX.
std::string FilePathForKey(std::string_view key) {
    constexpr const char* HexDigits = "0123456789ABCDEF";
    std::string path = Compose(Folder, "/");
    for (unsigned char character : key) {
        bool isLetter = (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z');
        bool isDigit = character >= '0' && character <= '9';
        if (isLetter || isDigit || character == '_' || character == '-')
            path += static_cast<char>(character);
        else
            path += {'%', HexDigits[character >> 4], HexDigits[character & 15]};
    }
    return path;
}

// Returns the key that a file stores: the reverse of FilePathForKey().
std::string KeyFromFilePath(std::string_view path) {
    std::string key;
    auto fileName = path.substr(Folder.size() + 1);
    for (size_t i = 0; i < fileName.size(); ++i) {
        bool isEscaped = fileName[i] == '%' && i + 2 < fileName.size();
        if (!isEscaped) {
            key += fileName[i];
            continue;
        }

        unsigned character = '%';  // stays if no hexadecimal digits follow
        const char* digits = fileName.data() + i + 1;
        std::from_chars(digits, digits + 2, character, 16);
        key += static_cast<char>(character);
        i += 2;
    }
    return key;
}

template <class T>
T NumberOf(std::string_view key) {
    T number = 0;
    auto text = Preferences::GetString(key);
    std::from_chars(text.data(), text.data() + text.size(), number);
    return number;
}
}  // namespace

bool Preferences::HasKey(std::string_view key) { return CachedFiles::Has(FilePathForKey(key)); }
int64_t Preferences::GetInt(std::string_view key) { return NumberOf<int64_t>(key); }
double Preferences::GetFloat(std::string_view key) { return NumberOf<double>(key); }
std::string Preferences::GetString(std::string_view key) { return CachedFiles::Read(FilePathForKey(key)).value_or(""); }

void Preferences::SetInt(std::string_view key, int64_t value) { SetString(key, Compose(value)); }
void Preferences::SetFloat(std::string_view key, double value) { SetString(key, Compose(value)); }
void Preferences::SetString(std::string_view key, std::string value) { CachedFiles::Write(FilePathForKey(key), std::move(value)); }
void Preferences::DeleteKey(std::string_view key) { CachedFiles::Write(FilePathForKey(key), {}); }

void Preferences::DeleteAll(std::initializer_list<std::string_view> except) {
    for (auto& name : CachedFiles::Names(Folder))
        if (!Contains(except, KeyFromFilePath(name)))
            CachedFiles::Write(name, {});
}

bool Preferences::Flush() { return CachedFiles::Flush(); }
void Preferences::Reload() { CachedFiles::Reload(); }
void Preferences::SimulateKill(size_t written) { CachedFiles::SimulateKill(written); }
std::optional<DiskTrouble> Preferences::FindTrouble(std::string_view key) { return CachedFiles::FindTrouble(FilePathForKey(key)); }
