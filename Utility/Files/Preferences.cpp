#include "Utility/Files/Preferences.h"

#include "Utility/Files/CachedFiles.h"
#include "Utility/Log.h"

#include <algorithm>
#include <charconv>

namespace {
constexpr std::string_view Folder = "preferences";

// Returns the file of a key. Letters, digits, _ and - stay as they are, so
// that developers can find a key's file; all else is written as %XX.
std::string FileOf(std::string_view key) {
    std::string name = Compose(Folder, "/");
    for (unsigned char letter : key) {
        bool isPlain = (letter >= '0' && letter <= '9') || (letter >= 'a' && letter <= 'z') || (letter >= 'A' && letter <= 'Z') ||
                       letter == '_' || letter == '-';
        if (isPlain)
            name += static_cast<char>(letter);
        else
            name += {'%', "0123456789ABCDEF"[letter >> 4], "0123456789ABCDEF"[letter & 15]};
    }
    return name;
}

// Returns the key that belongs to a file: the reverse of FileOf().
std::string KeyOf(std::string_view file) {
    std::string key;
    for (size_t i = Folder.size() + 1; i < file.size(); ++i) {
        unsigned letter = static_cast<unsigned char>(file[i]);
        if (letter == '%' && i + 2 < file.size()) {
            std::from_chars(file.data() + i + 1, file.data() + i + 3, letter, 16);
            i += 2;
        }
        key += static_cast<char>(letter);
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

bool Preferences::HasKey(std::string_view key) { return CachedFiles::Has(FileOf(key)); }
int64_t Preferences::GetInt(std::string_view key) { return NumberOf<int64_t>(key); }
double Preferences::GetFloat(std::string_view key) { return NumberOf<double>(key); }
std::string Preferences::GetString(std::string_view key) { return CachedFiles::Read(FileOf(key)).value_or(""); }

void Preferences::SetInt(std::string_view key, int64_t value) { SetString(key, Compose(value)); }
void Preferences::SetFloat(std::string_view key, double value) { SetString(key, Compose(value)); }
void Preferences::SetString(std::string_view key, std::string value) { CachedFiles::Write(FileOf(key), std::move(value)); }
void Preferences::DeleteKey(std::string_view key) { CachedFiles::Write(FileOf(key), {}); }

void Preferences::DeleteAll(std::initializer_list<std::string_view> except) {
    for (auto& name : CachedFiles::Names(Folder))
        if (std::find(except.begin(), except.end(), KeyOf(name)) == except.end())
            CachedFiles::Write(name, {});
}

bool Preferences::Flush() { return CachedFiles::Flush(); }
void Preferences::Reload() { CachedFiles::Reload(); }
void Preferences::Lose(size_t written) { CachedFiles::Lose(written); }
std::optional<DiskTrouble> Preferences::FindTrouble(std::string_view key) { return CachedFiles::FindTrouble(FileOf(key)); }
