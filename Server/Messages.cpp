#include "Server/Messages.h"

namespace {
std::vector<const MessageFamily*>& Families() {
    static std::vector<const MessageFamily*> families;
    return families;
}
}  // namespace

MessageFamily::MessageFamily(const char* tables, std::vector<MessageKind> kinds) : _tables(tables), _kinds(std::move(kinds)) {
    Families().push_back(this);
}

const MessageKind* MessageFamily::Find(std::string_view path) {
    for (auto* family : Families())
        for (auto& kind : family->_kinds)
            if (kind.path == path)
                return &kind;
    return nullptr;
}

void MessageFamily::MakeTables(Database& database) {
    for (auto* family : Families())
        database.Run(family->_tables);
}
