#pragma once

#include "Utility/FunctionRef.h"

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// Thrown if a cell can't be read as the requested type.
class CellFormatException : public std::runtime_error {
public:
    CellFormatException(std::string column, const std::string& reason) : std::runtime_error(reason), Column(std::move(column)) {}
    std::string Column;  // "A", "BC"
};

// One row of a sheet. Columns are counted from 0, and cells after the last one
// are empty. Numbers are read in the format of the program's locale.
class Row {
public:
    explicit Row(const std::vector<std::string>& cells) : _cells(cells) {}

    std::string GetString(int index) const;  // without spaces at its ends
    int32_t GetInt(int index) const;
    float GetFloat(int index) const { return static_cast<float>(GetDouble(index)); }
    double GetDouble(int index) const;  // also reads "1,200.50", "(3)" and "7-"
    bool GetBool(int index) const;

private:
    const std::vector<std::string>& _cells;
};

// Converts the rows of a spreadsheet into records, for developers. A row with
// an unreadable cell is skipped, and a warning names the cell.
class Sheet {
public:
    // `offset` is the number of rows to skip at the start, such as a heading. A negative one skips none.
    Sheet(std::string name, int offset, std::vector<std::vector<std::string>> rows)
        : _name(std::move(name)),
          _offset(offset),
          _rows(std::move(rows)) {}

    // `read` converts a row into a record, or returns nothing to skip the row.
    template <class T>
    std::vector<T> MapRows(FunctionRef<std::optional<T>(const Row&)> read) const {
        std::vector<T> records;
        ForEachRow([&](const Row& row) {
            if (auto record = read(row))
                records.push_back(std::move(*record));
        });
        return records;
    }

    static std::string ColumnName(int number);  // 1 is "A"

private:
    void ForEachRow(FunctionRef<void(const Row&)> visit) const;

    std::string _name;
    int _offset;
    std::vector<std::vector<std::string>> _rows;
};
