#include "Utility/Json.h"
#include "Utility/RecordTypes.h"

#include <gtest/gtest.h>

namespace {
ENUM(Suit, int, Hearts = 1, Spades = 4)

struct Item {
    std::string name = "thread";
    int8_t amount = 1;
    int32_t rest = 0;
    RECORD(Item, name, amount, rest)
};

struct Shape {
    int kind = 0;
    virtual ~Shape() = default;
    static const RecordKinds& Kinds();
    RECORD(Shape, kind)
};
struct Circle : Shape {
    Circle() { kind = 2; }
    float radius = 0;
    RECORD_OF_BASE(Circle, Shape, radius)
};
const RecordKinds& Shape::Kinds() {
    static const RecordKinds kinds{"kind", {RecordKind::Of<Circle>(2)}};
    return kinds;
}

struct Document {
    int64_t id = -1;
    uint64_t seed = 0;
    bool open = true;
    float speed = 0.1f;
    Suit suit = Suit::Hearts;
    std::vector<Item> items;
    std::map<int, std::string> names;
    std::optional<Item> gift;
    std::vector<std::shared_ptr<Shape>> shapes;
    RECORD(Document, id, seed, open, speed, suit, items, names, gift, shapes)
};

std::string ErrorOf(std::string_view text, JsonReading how = {}) {
    try {
        FromJson<Document>(text, how);
    } catch (const JsonError& error) {
        return error.what();
    }
    return "none";
}
}  // namespace

TEST(Record, KeepsAllValuesInJson) {
    Document written;
    written.id = INT64_MIN;
    written.seed = UINT64_MAX;
    written.open = false;
    written.speed = 4.99f;
    written.suit = Suit::Spades;
    written.items = {{"a \"b\"\n\x01 ü", -5, -700}, {}};
    written.names[-3] = "minus";
    written.gift = Item{"box", 0, 0};
    written.shapes.push_back(std::make_shared<Circle>());
    static_cast<Circle&>(*written.shapes[0]).radius = 2.5f;
    for (JsonWriting how :
         {JsonWriting{}, {.omitDefaults = true}, {.omitZeros = true}, {.omitNull = true, .enumNames = true, .indented = true}}) {
        auto text = ToJson(written, how);
        auto read = FromJson<Document>(text);
        EXPECT_TRUE(SameRecords(read, written)) << text;
        EXPECT_EQ(static_cast<Circle&>(*read.shapes.at(0)).radius, 2.5f);
    }
}

TEST(Record, OmitDefaultsSkipsOnlyDefaultValues) {
    Document document;
    EXPECT_EQ(ToJson(document, {.omitDefaults = true}), "{}");
    document.open = false;  // false and 0 differ from these defaults and must be written
    document.id = 0;
    EXPECT_EQ(ToJson(document, {.omitDefaults = true}), R"({"id":0,"open":false})");

    // A value is left out if it equals the default that the record gives to its member, not the default of the member's own type.
    struct Basket {
        Item item{"wool", 7};
        std::optional<Item> gift = Item();
        RECORD(Basket, item, gift)
    };
    Basket basket;
    basket.item = Item();
    basket.gift.reset();
    auto text = ToJson(basket, {.omitDefaults = true, .omitNull = true});
    EXPECT_TRUE(SameRecords(FromJson<Basket>(text), basket)) << text;
}

// A stored value must keep its meaning when a default changes later.
TEST(Record, OmitZerosKeepsZerosThatAreNotDefault) {
    Document document;
    EXPECT_EQ(ToJson(document, {.omitZeros = true}), R"({"id":-1,"open":true,"speed":0.1,"suit":1})");
    document.id = 0;
    document.items.push_back({"", 0, 0});
    EXPECT_EQ(ToJson(document, {.omitZeros = true}), R"({"id":0,"open":true,"speed":0.1,"suit":1,"items":[{"name":"","amount":0}]})");
}

TEST(Record, ErrorNamesMemberWithInvalidValue) {
    struct Case {
        const char* text;
        const char* error;
    };
    for (auto [text, error] : {
             Case{R"({"items":[{},{"amount":128}]})", "items: 1: amount: 128 does not fit"},
             {R"({"speed":-1e300})", "speed: -1e+300 does not fit"},
             {R"({"seed":-1})", "seed: -1 is below 0"},
             {R"({"id":9223372036854775808})", "id: 9223372036854775808 is no whole number that fits"},
             {R"({"suit":"Stars"})", "suit: there is no \"Stars\" among Hearts, Spades"},
             {R"({"names":{"x":"y"}})", "names: x: not a number that fits"},
             {R"({"shapes":[{"kind":9}]})", "shapes: 0: no record has kind 9"},
             {R"({"shapes":[{"kind":2,"kind":9}]})", "shapes: 0: this Shape is of no kind that has a record"},
             {"{\"id\":1,\n \"id\" 2}", "line 2, column 7: expected a colon"},
         })
        EXPECT_EQ(ErrorOf(text), error);
    EXPECT_EQ(ErrorOf(R"({"colour":1})"), "none");
    EXPECT_EQ(ErrorOf(R"({"colour":1})", {.refuseUnknown = true}), "Document has no member \"colour\"");
    EXPECT_EQ(FromJson<Document>(R"({"ID":7,"Open":null})", {.anyCase = true}).id, 7);
    EXPECT_EQ(FromJson<Item>(R"(["pin", 3])").amount, 3);
}

TEST(Json, RefusesInvalidAndTooDeeplyNestedText) {
    for (auto text : {"", "{", "[1,]", "[1 2]", "\"a", "\"\\u12\"", "{\"a\":}", "tru", "1e999", "--1", "1.2.3", "[]]", "\"\\"})
        EXPECT_THROW(Json::Parse(text), JsonError) << text;
    EXPECT_THROW(Json::Parse(std::string(100000, '[')), JsonError);
    EXPECT_EQ(Json::Parse("[1, -0.5, \"\\ud83d\\ude00\", 1e-999] // end").ToText(), "[1,-0.5,\"😀\",0]");
}

TEST(Json, TextStaysTheSameWhenReadAgain) {
    constexpr std::string_view Text = "[0,0,-1,9223372036854775807,18446744073709551615,18446744073709551616,0.1,1e+30]";
    EXPECT_EQ(Json::Parse("[-0.0,-0,-1,9223372036854775807,18446744073709551615,18446744073709551616,0.1,1e30]").ToText(), Text);
    EXPECT_EQ(Json::Parse(Text).ToText(), Text);
}

// Two developers may have added a value at the same time.
TEST(Record, RefusesTwoEnumValuesWithTheSameNumber) {
    EXPECT_THROW(detail::ReadEnumNames("Hearts = 1, Spades = 4, Clubs = 4"), std::logic_error);
}
