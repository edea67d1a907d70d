#include "Model/UserData.h"

#include "Model/Progression/ProgressionData.h"
#include "Model/UserDataOrder.h"
#include "Utility/Log.h"
#include "Utility/Registrations.h"

#include <stdexcept>

namespace {
auto& RegisteredParts() {
    static auto& parts = *new Registrations<UserDataPart>(EnumeratorNames<UserDataOrder>());
    return parts;
}

// Called once, for the first document. Gives each part its offset. Returns the parts in the order in which they are saved.
const std::vector<UserDataPart>& ArrangeParts(size_t availableBytes) {
    // Never deleted: documents may exist until the program ends.
    static auto& parts = *new std::vector<UserDataPart>(RegisteredParts().Values());

    constexpr size_t Alignment = alignof(std::max_align_t);
    size_t neededBytes = 0;
    for (auto& part : parts) {
        // The offset belongs to the type of the part. If it is already set, an earlier part has the same type.
        bool isTypeUsed = *part.offset != UserDataPart::Nowhere;
        if (isTypeUsed)
            throw std::logic_error(Compose("another part of the player's document has the type of ", part.name));
        *part.offset = neededBytes;
        neededBytes += (part.size + Alignment - 1) / Alignment * Alignment;  // rounded up, so that the next part is aligned
    }
    if (neededBytes > availableBytes)
        throw std::logic_error(Compose("the player's document needs room for ", neededBytes, " bytes"));
    return parts;
}
}  // namespace

bool UserDataPart::Register(UserDataOrder place, const UserDataPart& part) { return RegisteredParts().Add(place, part); }

static const std::vector<UserDataPart>& Parts() {
    static auto& parts = ArrangeParts(UserData::Capacity);
    return parts;
}

UserData::UserData() {
    for (auto& part : Parts())
        part.make(_parts + *part.offset);
}

UserData::UserData(const UserData& other) : UserData() { *this = other; }

UserData& UserData::operator=(const UserData& other) {
    for (auto& part : Parts())
        part.copy(_parts + *part.offset, other._parts + *part.offset);
    newerParts = other.newerParts;
    return *this;
}

UserData::~UserData() {
    for (auto& part : Parts())
        part.destroy(_parts + *part.offset);
}

void* UserData::At(size_t offset) {
    if (offset == UserDataPart::Nowhere)
        throw std::logic_error("this is no part of the player's document: its model lacks a line PART_OF_USER_DATA");
    return _parts + offset;
}

// Lists the members of the document as RECORD does for other records: one for each part. The document is written and read with this list.
const RecordTable& UserData::Record() {
    static const UserData defaults;
    static const RecordTable table = [] {
        RecordTable table{"UserData", &defaults, {}};
        for (auto& part : Parts()) {
            // All parts lie one after the other in the array `_parts`. `offset` points to the part's position there. The first call of
            // Parts(), for `defaults` above, has set it.
            size_t position = offsetof(UserData, _parts) + *part.offset;
            table.members.push_back({part.name, static_cast<uint32_t>(position), part.type});
        }
        // "*" stands for all other names in a saved document: a newer version of the game has added them.
        table.members.push_back({"*", offsetof(UserData, newerParts), TypeOf<Json>()});
        return table;
    }();
    return table;
}

int32_t UserData::UserJourneyLevel() const { return Get<ProgressionData>().wonLevel; }
