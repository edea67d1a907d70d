#include "Utility/Text/Sheet.h"

#include "Utility/Log.h"
#include "Utility/Text/StringExtensions.h"

#include <algorithm>
#include <charconv>
#include <clocale>

namespace {
// RemovePrefix() and RemoveSuffix() remove a part from the text, together with the spaces beside it. They return false if it isn't there.
bool RemovePrefix(std::string_view& text, std::string_view part) {
    if (part.empty() || !text.starts_with(part))
        return false;
    text = StringUtil::Trim(text.substr(part.size()));
    return true;
}

bool RemoveSuffix(std::string_view& text, std::string_view part) {
    if (part.empty() || !text.ends_with(part))
        return false;
    text = StringUtil::Trim(text.substr(0, text.size() - part.size()));
    return true;
}

// Removes the separators of thousands, and replaces the decimal point of the locale by a dot. Neither of the two may be empty.
std::string ToPlainNumber(std::string_view text, std::string_view decimalPoint, std::string_view separator) {
    std::string plain;
    while (!text.empty()) {
        // A number can't begin with a separator. Keep it there, so that Parse() fails.
        bool isSeparator = !plain.empty() && text.starts_with(separator);
        if (text.starts_with(decimalPoint)) {
            plain += '.';
            text.remove_prefix(decimalPoint.size());
        } else if (isSeparator) {
            text.remove_prefix(separator.size());
        } else {
            plain += text.front();
            text.remove_prefix(1);
        }
    }
    return plain;
}

// Reads the number in a cell. Throws std::out_of_range if it is too large, and a CellFormatException with the name of the column, such as
// "C", if it is no number.
template <class T>
T Parse(int columnIndex, std::string_view text) {
    T number = 0;
    auto result = std::from_chars(text.data(), text.data() + text.size(), number);
    if (result.ec == std::errc::result_out_of_range)
        throw std::out_of_range(Compose(text, " is too large"));
    if (text.empty() || result.ec != std::errc() || result.ptr != text.data() + text.size())
        throw CellFormatException(Sheet::ColumnName(columnIndex + 1), Compose("\"", text, "\" is no number"));
    return number;
}
}  // namespace

std::string Row::GetString(int index) const {
    bool exists = index >= 0 && static_cast<size_t>(index) < _cells.size();
    if (!exists)
        return {};
    return std::string(StringUtil::Trim(_cells[static_cast<size_t>(index)]));
}

int32_t Row::GetInt(int index) const {
    auto cell = GetString(index);
    std::string_view text = cell;
    if (text.starts_with("+") && !text.starts_with("+-"))
        text.remove_prefix(1);
    return Parse<int32_t>(index, text);
}

// Reads a number as people write it in a spreadsheet, for example "$1,200.50", "7-", or "(3)" for -3.
double Row::GetDouble(int index) const {
    auto cell = GetString(index);
    std::string_view text = cell;
    auto& locale = *std::localeconv();
    std::string_view currency = *locale.currency_symbol ? locale.currency_symbol : "$";
    std::string_view separator = *locale.thousands_sep ? locale.thousands_sep : ",";

    bool isNegative = text.starts_with("(") && text.ends_with(")");
    if (isNegative)
        text = StringUtil::Trim(text.substr(1, text.size() - 2));
    bool hasCurrency = RemovePrefix(text, currency) || RemoveSuffix(text, currency);
    if (!isNegative) {
        bool hasPlus = RemovePrefix(text, "+") || RemoveSuffix(text, "+");
        if (!hasPlus)
            isNegative = RemovePrefix(text, "-") || RemoveSuffix(text, "-");
    }
    if (!hasCurrency) {  // it may also be between the sign and the number
        bool wasInFront = RemovePrefix(text, currency);
        if (!wasInFront)
            RemoveSuffix(text, currency);
    }

    auto plain = ToPlainNumber(text, locale.decimal_point, separator);
    bool isNumber = !plain.empty() && (plain[0] == '.' || (plain[0] >= '0' && plain[0] <= '9'));
    // Parse() would also accept "inf" or a second minus. Pass an empty text instead, so that it throws.
    double number = Parse<double>(index, isNumber ? std::string_view(plain) : std::string_view());
    return isNegative ? -number : number;
}

bool Row::GetBool(int index) const {
    auto text = GetString(index);
    if (text.empty())
        throw CellFormatException(Sheet::ColumnName(index + 1), "Invalid value for bool");
    return EqualsAnyCase(text, "true");
}

std::string Sheet::ColumnName(int number) {
    std::string name;
    while (number > 0) {
        int letter = (number - 1) % 26;
        name.insert(name.begin(), static_cast<char>('A' + letter));
        number = (number - 1) / 26;
    }
    return name;
}

// Calls `visit` with each row that isn't empty, after skipping the first _offset rows, such as a heading. If a cell can't be read, logs
// which one, and continues with the next row.
void Sheet::ForEachRow(FunctionRef<void(const Row&)> visit) const {
    for (size_t i = static_cast<size_t>(std::max(0, _offset)); i < _rows.size(); ++i) {
        auto& cells = _rows[i];
        if (cells.empty())
            continue;

        try {
            visit(Row(cells));
        } catch (const CellFormatException& error) {
            std::string rowText;
            for (auto& cell : cells) {
                bool isFirst = &cell == &cells.front();
                rowText += (isFirst ? "" : ",") + cell;
            }
            LogWarning(Compose(_name, '!', error.Column, i + 1, ": Bad format. SKIPPING ENTIRE ROW (", rowText, ')'));
        }
    }
}
