#include "Base/Rtl/Format.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "Base/Rtl/Str.h"

namespace {

struct Conversion {
    bool left = false, plus = false, space = false, alternate = false, zeros = false;
    int width = 0;
    int precision = -1;
    char type = 0;
};

constexpr int WIDTH_MAX = 1024;

// Reads what follows a '%', and moves `at` behind it.
template <class Char>
Conversion ReadConversion(std::basic_string_view<Char> format, size_t& at) {
    Conversion c;
    auto peek = [&] { return at < format.size() && format[at] < 128 ? static_cast<char>(format[at]) : '\0'; };
    auto number = [&] {
        int value = 0;
        for (; peek() >= '0' && peek() <= '9'; ++at) value = std::min(value * 10 + (peek() - '0'), WIDTH_MAX);
        return value;
    };
    for (;; ++at) {
        if (peek() == '-')
            c.left = true;
        else if (peek() == '+')
            c.plus = true;
        else if (peek() == ' ')
            c.space = true;
        else if (peek() == '#')
            c.alternate = true;
        else if (peek() == '0')
            c.zeros = true;
        else
            break;
    }
    c.width = number();
    if (peek() == '.') {
        ++at;
        c.precision = number();
    }
    while (FormatCheck::IsOneOf(peek(), "hlzjt") && peek()) ++at;
    c.type = peek();
    if (at < format.size()) ++at;
    return c;
}

uint64_t CutToWidth(const FormatArg& arg) {
    return arg.bytes == 8 ? arg.unsignedValue : arg.unsignedValue & ((1ull << (arg.bytes * 8)) - 1);
}

// The sign and base prefix go to `prefix`, so that zeros can be put between it and the digits.
std::string IntegerDigits(const Conversion& c, const FormatArg& arg, std::string& prefix) {
    uint64_t value = CutToWidth(arg);
    int base = 10;
    if (c.type == 'x' || c.type == 'X') base = 16;
    if (c.type == 'o') base = 8;
    if ((c.type == 'd' || c.type == 'i') && arg.kind == FormatArg::SIGNED) {
        const bool negative = arg.signedValue < 0;
        value = negative ? 0 - arg.unsignedValue : arg.unsignedValue;
        prefix = negative ? "-" : c.plus ? "+" : c.space ? " " : "";
    }
    char buffer[24];
    std::string digits(buffer, std::to_chars(buffer, buffer + sizeof(buffer), value, base).ptr);
    if (c.precision >= 0 && digits.size() < static_cast<size_t>(c.precision))
        digits.insert(0, static_cast<size_t>(c.precision) - digits.size(), '0');
    if (c.alternate && value && base == 16) prefix = "0x";
    if (c.alternate && base == 8 && digits[0] != '0') digits.insert(0, 1, '0');
    if (c.type == 'X') {
        for (char& d : digits) d = StrCharToUpper(d);
        if (!prefix.empty()) prefix = "0X";
    }
    return digits;
}

std::string FloatDigits(const Conversion& c, double value, std::string& prefix) {
    if (std::signbit(value))
        prefix = "-", value = -value;
    else
        prefix = c.plus ? "+" : c.space ? " " : "";
    const char lower = StrCharToLower(c.type);
    const auto style = lower == 'f'   ? std::chars_format::fixed
                       : lower == 'e' ? std::chars_format::scientific
                                      : std::chars_format::general;
    // The largest double has 309 digits before the point.
    std::string digits(static_cast<size_t>(std::max(c.precision, 6)) + 320, '\0');
    const auto end = std::to_chars(digits.data(), digits.data() + digits.size(), value, style,
                                   c.precision < 0 ? 6 : c.precision);
    digits.resize(static_cast<size_t>(end.ptr - digits.data()));
    if (c.type != lower)
        for (char& d : digits) d = StrCharToUpper(d);
    return digits;
}

template <class Char>
std::basic_string<Char> TextOf(const FormatArg& arg) {
    if (!arg.pointer) return {};
    if (arg.kind == FormatArg::TEXT) {
        const std::string_view text(static_cast<const char*>(arg.pointer), arg.length);
        if constexpr (sizeof(Char) == 1)
            return std::string(text);
        else
            return StrFromUtf8(text);
    }
    const std::u16string_view text(static_cast<const char16_t*>(arg.pointer), arg.length);
    if constexpr (sizeof(Char) == 1)
        return StrToUtf8(text);
    else
        return std::u16string(text);
}

bool Fits(const Conversion& c, const FormatArg& arg) {
    switch (arg.kind) {
        case FormatArg::SIGNED:
        case FormatArg::UNSIGNED: return FormatCheck::IsOneOf(c.type, "diuxXoc");
        case FormatArg::FLOAT: return FormatCheck::IsOneOf(c.type, "fFeEgG");
        case FormatArg::TEXT:
        case FormatArg::WIDE_TEXT: return FormatCheck::IsOneOf(c.type, "sS");
        case FormatArg::POINTER: return c.type == 'p';
    }
    return false;
}

template <class Char>
void AppendConversion(std::basic_string<Char>& out, const Conversion& c, const FormatArg& arg) {
    std::string prefix;
    std::basic_string<Char> body;
    bool zeros = c.zeros && !c.left;
    if (c.type == 's' || c.type == 'S') {
        body = TextOf<Char>(arg);
        if (c.precision >= 0) body.resize(std::min(body.size(), static_cast<size_t>(c.precision)));
        zeros = false;
    } else if (c.type == 'c') {
        const char16_t unit = static_cast<char16_t>(arg.unsignedValue);
        if constexpr (sizeof(Char) == 1)
            body = StrToUtf8({&unit, 1});
        else
            body = unit;
        zeros = false;
    } else {
        std::string digits;
        if (c.type == 'p') {
            prefix = "0x";
            char buffer[24];
            const auto address = reinterpret_cast<uintptr_t>(arg.pointer);
            digits.assign(buffer, std::to_chars(buffer, buffer + sizeof(buffer), address, 16).ptr);
        } else if (arg.kind == FormatArg::FLOAT) {
            digits = FloatDigits(c, arg.floatValue, prefix);
            zeros = zeros && std::isfinite(arg.floatValue);
        } else {
            digits = IntegerDigits(c, arg, prefix);
            zeros = zeros && c.precision < 0;
        }
        body.assign(digits.begin(), digits.end());
    }
    const size_t length = prefix.size() + body.size();
    const size_t padding = static_cast<size_t>(c.width) > length ? static_cast<size_t>(c.width) - length : 0;
    if (!c.left && !zeros) out.append(padding, Char(' '));
    out.append(prefix.begin(), prefix.end());
    if (zeros) out.append(padding, Char('0'));
    out += body;
    if (c.left) out.append(padding, Char(' '));
}

template <class Char>
void Append(std::basic_string<Char>& out, std::basic_string_view<Char> format,
            std::span<const FormatArg> args) {
    size_t index = 0;
    for (size_t at = 0; at < format.size();) {
        const size_t percent = std::min(format.find(Char('%'), at), format.size());
        out.append(format.substr(at, percent - at));
        if (percent == format.size()) return;
        at = percent + 1;
        if (at < format.size() && format[at] == Char('%')) {
            out += Char('%');
            ++at;
            continue;
        }
        const Conversion c = ReadConversion(format, at);
        if (index < args.size() && Fits(c, args[index]))
            AppendConversion(out, c, args[index++]);
        else
            out.append(format.substr(percent, at - percent));
    }
}

}  // namespace

void FormatAppend(std::string& out, std::string_view format, std::span<const FormatArg> args) {
    Append(out, format, args);
}

void FormatAppend(std::u16string& out, std::u16string_view format, std::span<const FormatArg> args) {
    Append(out, format, args);
}
