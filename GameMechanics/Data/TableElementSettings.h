#pragma once

#include "GameMechanics/TableElements/RotatedRect.h"
#include "Utility/FunctionRef.h"
#include "Utility/ClonePtr.h"
#include "Utility/Vector.h"

struct CardSettingsInfo;
struct LevelSettingsInput;

// Level files contain the numbers: never change one.
ENUM(TableElementType, int32_t, Card = 1, RedCarpet = 2, Semaphore = 3, SemaphoreCloud = 4, Rope = 5, Juicer = 6, WindowBlinds = 7,
     Generator = 8, DirectionalScroll = 9, LuggageTrack = 10, CuttingBoard = 11, Bush = 12, Factory = 13, Slider = 14, IceArea = 15,
     Dough = 16, MegaDealer = 17, MagicArea = 18, Mailbox = 19)

// The settings of a table element, as they stand in a level file: where it lies, and what covers it. A run
// works on its own copy and changes it.
//
// Positions and sizes are in table units: x from -540 to 540 to the right, y upwards. The visible part is 1330 high.
struct TableElementSettings {
    TableElementType ElementType = TableElementType::Card;
    int32_t Id = 0;  // unique within the level, and not 0
    Vector3 position, rotation;
    List<int32_t> BlockedBy;  // ids of the elements that cover this one; if there are none, it is open
    Vector2 Size;
    RECORD(TableElementSettings, ElementType, Id, position, rotation, BlockedBy, Size)

    virtual ~TableElementSettings() = default;
    TableElementSettings() = default;
    TableElementSettings(const TableElementSettings&) = default;
    TableElementSettings& operator=(const TableElementSettings&) = default;

    virtual std::unique_ptr<TableElementSettings> Clone() const { return std::make_unique<TableElementSettings>(*this); }
    // Returns a fault as a text for the designer of the level; empty if there is none.
    virtual std::string Validate(const LevelSettingsInput& level) const;

    static float InRadians(const Vector3& degrees) { return degrees.z * 0.017453292f; }
    float RotationInRadians() const { return InRadians(rotation); }
    virtual Vector2 GetSize() const { return Size; }
    RotatedRect GetRect(float margin = 0) const;  // the element's area, smaller by margin on each side

    // True for an element that leaves the table only after its cards. It must not cover other elements, because these
    // would be locked forever.
    virtual bool StaysForItsCards() const { return false; }
    // True if BlockedBy of a card can contain this element several times, once for each of its conditions.
    virtual bool BlocksSeveralTimes() const { return false; }
    // True for a juicer or a mailbox, which leaves the table when it has all its items, even while other elements cover it. So the
    // elements below it must list the covering elements in their own BlockedBy, too.
    virtual bool CollectsItems() const { return false; }
    // True if the element restacks the cards on it, so that a card on top may lie at the bottom later.
    virtual bool RestacksCards() const { return false; }

    // ---- Editing a level (see TableLayout)
    struct Place {
        Vector3 position, rotation;
        Vector2 size;
    };
    // Moves the element, and with it all other positions in its settings.
    virtual void MoveTo(const Place& place);
    // Adds this element to the BlockedBy lists of the cards that it covers, and the cards that cover this element to its own list.
    // cards contains all cards in drawing order. The first cardsBelow of them lie below this element.
    virtual void AddCovers(const std::vector<CardSettingsInfo*>& cards, size_t cardsBelow) {}
    // Calls visit for each id of another element in these settings, so that the caller can change the id.
    virtual void ForEachReferencedId(FunctionRef<void(int32_t& id)> visit) {}
    // Elements that overlap by less don't cover each other, because the player couldn't see the overlap.
    static constexpr float OverlapTolerance = 2;

    // True for a belt, which moves the elements on it. These may also lie outside the table. Carries() returns whether a
    // place is on the belt.
    virtual bool IsCarrier() const { return false; }
    virtual bool Carries(Vector2 place) const { return false; }

    // Returns the types of settings in a level file, by their ElementType.
    static const RecordKinds& Kinds();

protected:
    // Return the new position of a point and the new size of a part that belong to this element, for when the
    // element is moved to place.
    Vector3 Follow(Vector3 point, const Place& place) const;
    Vector2 Follow(Vector2 size, const Place& place) const;
    void CoverWhatItOverlaps(const std::vector<CardSettingsInfo*>& cards, size_t cardsBelow) const;
};
