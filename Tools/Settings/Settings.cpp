#include "Services/Bundles/SettingsRecord.h"
#include "Utility/Files/FileUtils.h"
#include "Utility/Json.h"
#include "Utility/Log.h"
#include "Utility/Resources.h"

#include <algorithm>
#include <cstdio>

namespace {
constexpr const char* Help =
    "Keeps the files in assets/Resources/Settings complete, so that designers find every value there.\n"
    "\n"
    "  Settings            add the values that a file lacks, in the order of its record\n"
    "  Settings --check    only print what is missing or wrong; this is one of the tests\n";

using Shape = ValueType::Shape;

Json ToJsonValue(const void* value, const ValueType& type) {
    std::string text;
    WriteValue(text, value, type, {.enumNames = true});
    return Json::Parse(text);
}

// Returns whether a missing member is added to a record inside the settings, such as a list entry. To keep these short, only numbers other
// than 0 and `true` are added.
bool SaysSomething(const void* value, const ValueType& type) {
    auto json = ToJsonValue(value, type);
    return !type.names && ((json.IsNumber() && json.AsNumber() != 0) || (type.shape == Shape::Bool && json.AsBool()));
}

class Completion {
public:
    // Returns the file's JSON, and adds the members of the record that the file doesn't have yet.
    Json Complete(const Json& file, const void* value, const ValueType& type, const std::string& path = {}) {
        if (type.shape == Shape::Record && file.IsObject()) {
            auto all = Json::Object();
            for (auto& member : type.record().members) {
                auto* held = static_cast<const char*>(value) + member.offset;
                auto* written = file.Find(member.name);
                if (written) {
                    all.Set(member.name, Complete(*written, held, *member.type, Compose(path, member.name, '.')));
                } else if (path.empty() || SaysSomething(held, *member.type)) {
                    all.Set(member.name, ToJsonValue(held, *member.type));
                    missing.push_back(Compose(path, member.name));
                }
            }
            return all;
        }
        if (type.shape == Shape::List) {
            auto all = Json::Array();
            for (size_t i = 0; i < file.Items().size(); ++i)
                all.Add(Complete(file.Items()[i], type.list->at(const_cast<void*>(value), i), *type.list->item(), path));
            return all;
        }
        return file;
    }

    std::vector<std::string> missing;
};

// Prints JSON as a person would write it: everything that fits into a line is in one line.
void Print(std::string& out, const Json& json, size_t indent = 0, size_t taken = 0) {
    constexpr size_t Width = 140;
    if (!json.IsArray() && !json.IsObject()) {
        out += json.ToText();
        return;
    }
    char open = json.IsArray() ? '[' : '{', close = json.IsArray() ? ']' : '}';
    auto print = [&](bool inOneLine) {
        std::string text(1, open);
        std::string_view edge = json.IsObject() && !json.Items().empty() ? " " : "";
        for (auto& item : json.Items()) {
            if (&item != &json.Items().front())
                text += inOneLine ? ", " : ",";
            else if (inOneLine)
                text += edge;
            if (!inOneLine)
                text.append(1, '\n').append(indent + 2, ' ');
            size_t start = text.size();
            if (json.IsObject()) {
                AppendJsonText(text, item.Name());
                text += ": ";
            }
            Print(text, item, indent + 2, inOneLine ? 0 : text.size() - start + indent + 2);
        }
        if (inOneLine)
            text += edge;
        else
            text.append(1, '\n').append(indent, ' ');
        return text + close;
    };
    auto line = print(true);
    bool fits = taken + line.size() < Width && line.find('\n') == std::string::npos && indent > 0;
    out += fits || json.Items().empty() ? line : print(false);
}
}  // namespace

int main(int count, char** arguments) {
    bool isCheck = count > 1 && std::string_view(arguments[1]) == "--check";
    if (count > 1 && !isCheck) {
        std::fputs(Help, stderr);
        return 2;
    }
    SetPrintedLogLevel(LogLevel::Error);
    int faults = 0;
    bool isIncomplete = false;
    for (auto& record : SettingsRecord::All()) {
        auto resource = Compose("Settings/", record.name);
        record.withNew([&](void* settings) {
            try {
                auto file = Resources::Exists(resource) ? Json::Parse(Resources::Read(resource)) : Json::Object();
                ReadValue(file, settings, *record.type, {.refuseUnknown = true});
                if (auto fault = record.findFault ? record.findFault(settings) : std::string(); !fault.empty())
                    throw std::runtime_error(fault);
                Completion completion;
                auto complete = completion.Complete(file, settings, *record.type);
                for (auto& name : completion.missing)
                    std::printf("%s%s: %s\n", resource.c_str(), isCheck ? " lacks" : "", name.c_str());
                if (completion.missing.empty())
                    return;
                if (isCheck) {
                    isIncomplete = true;
                    return;
                }
                std::string text;
                Print(text, complete);
                FileUtils::WriteToFile(Resources::Folder(), Compose("Resources/", resource, ".json"), text + "\n");
            } catch (const std::exception& failure) {
                std::printf("%s: %s\n", resource.c_str(), failure.what());
                ++faults;
            }
        });
    }
    if (isIncomplete)
        std::puts("build/check/Settings adds what is missing.");
    return faults > 0 || isIncomplete;
}
