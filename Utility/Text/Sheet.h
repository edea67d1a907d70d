#pragma once

#include "Utility/FunctionRef.h"

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// A cell that doesn't hold what was asked of it.
class CellFormatException : public std::runtime_error {
public:
    CellFormatException(std::string column, const std::string& reason) : std::runtime_error(reason), Column(std::move(column)) {}
    std::string Column;  // "A", "BC"
};

// One row of a sheet. Cells are counted from 0; behind the last one all are empty. Numbers are read as the people write
// them where the program runs.
class Row {
public:
    explicit Row(const std::vector<std::string>& cells) : _cells(cells) {}

    std::string GetString(int index) const;  // without the spaces around it
    int32_t GetInt(int index) const;
    float GetFloat(int index) const { return static_cast<float>(GetDouble(index)); }
    double GetDouble(int index) const;  // also "1,200.50", "(3)" and "7-"
    bool GetBool(int index) const;

private:
    const std::vector<std::string>& _cells;
};

// Turns the rows of a spreadsheet into records, for the game's makers. A row with a cell that can't be read is skipped
// with a warning that names the cell.
class Sheet {
public:
    Sheet(std::string name, int offset, std::vector<std::vector<std::string>> rows)
        : _name(std::move(name)),
          _offset(offset),
          _rows(std::move(rows)) {}

    // `read` makes a record of a row, or nothing.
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
