#include "Utility/Log.h"
#include "Utility/Text/Sheet.h"

#include <gtest/gtest.h>

#include <cmath>

TEST(Sheet, ReadsCommonNumberFormats) {
    struct Case {
        const char* cell;
        double number;
    };
    constexpr double None = NAN;
    for (auto [cell, number] : {Case{" 12 ", 12},
                                {"-3.5", -3.5},
                                {"3.5-", -3.5},
                                {"(7)", -7},
                                {"1,234.5", 1234.5},
                                {"1e3", 1000},
                                {"$ 5", 5},
                                {"-$5", -5},
                                {".5", 0.5},
                                {"12abc", None},
                                {"", None},
                                {"--5", None},
                                {"inf", None},
                                {"5 5", None},
                                {"$", None}}) {
        std::vector<std::string> cells{cell};
        double read = None;
        try {
            read = Row(cells).GetDouble(0);
        } catch (const CellFormatException& error) {
            EXPECT_EQ(error.Column, "A");
        }
        EXPECT_TRUE(read == number || (std::isnan(read) && std::isnan(number))) << cell << " is " << read;
    }
    for (auto [number, name] : {std::pair{1, "A"}, {26, "Z"}, {27, "AA"}, {53, "BA"}, {702, "ZZ"}, {703, "AAA"}, {0, ""}})
        EXPECT_EQ(Sheet::ColumnName(number), name);
}

TEST(Sheet, SkipsABadRowAndNamesItsCell) {
    static std::string warning;
    SetLogListener([](LogLevel, std::string_view text) { warning = text; });
    Sheet sheet("Levels", 1,
                {{"name", "coins", "isHard"}, {"one", "5", "TRUE"}, {}, {"two", "12abc", "no"}, {"three", "+7", "yes"}, {"-"}});
    auto read = [](const Row& row) -> std::optional<std::string> {
        if (row.GetString(0) == "-")
            return {};
        return Compose(row.GetString(0), row.GetInt(1), row.GetBool(2));
    };
    EXPECT_EQ(sheet.MapRows<std::string>(read), (std::vector<std::string>{"one5true", "three7false"}));
    SetLogListener(nullptr);
    EXPECT_EQ(warning, "Levels!B4: Bad format. SKIPPING ENTIRE ROW (two,12abc,no)");
    EXPECT_THROW(Sheet("x", 0, {{"99999999999"}}).MapRows<int>([](const Row& row) { return std::optional(row.GetInt(0)); }),
                 std::out_of_range);
}
