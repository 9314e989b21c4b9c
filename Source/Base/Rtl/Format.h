// The one printf-style formatter. Formats are checked against their arguments when compiling, so a wrong
// type or count is a compile error; the result is a string that is as long as it needs to be.
//
//     StrPrintf("%u of %u", done, total)            std::string, UTF-8
//     StrPrintf(u"%s%%", name)                      std::u16string
//     StrAppendf(text, ",%d", code)                 appends
//
// %s and %S take text of either width. Length modifiers (l, ll, z …) are accepted and ignored, since an
// argument brings its own size. Numbers don't obey the locale.
#pragma once

#include <concepts>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

struct FormatArg {
    enum EKind : uint8_t { SIGNED, UNSIGNED, FLOAT, TEXT, WIDE_TEXT, POINTER };

    EKind kind;
    uint8_t bytes = 8;  // of the integer as the caller had it: negative numbers in %x and %u keep their width
    union {
        int64_t signedValue;
        uint64_t unsignedValue;
        double floatValue;
        const void* pointer;
    };
    size_t length = 0;  // of a text, in its units

    template <class T>
    FormatArg(const T& value) {
        using D = std::decay_t<T>;
        if constexpr (std::is_enum_v<D>) {
            *this = FormatArg(static_cast<std::underlying_type_t<D>>(value));
        } else if constexpr (std::is_integral_v<D>) {
            bytes = sizeof(D);
            if constexpr (std::is_signed_v<D>)
                kind = SIGNED, signedValue = value;
            else
                kind = UNSIGNED, unsignedValue = value;
        } else if constexpr (std::is_floating_point_v<D>) {
            kind = FLOAT, floatValue = static_cast<double>(value);
        } else if constexpr (std::is_convertible_v<const T&, std::string_view>) {
            SetText(TEXT, ViewOf<std::string_view>(value));
        } else if constexpr (std::is_convertible_v<const T&, std::u16string_view>) {
            SetText(WIDE_TEXT, ViewOf<std::u16string_view>(value));
        } else {
            static_assert(std::is_pointer_v<D>, "this type can't be formatted");
            kind = POINTER, pointer = value;
        }
    }

private:
    // A null pointer counts as an empty text, since logs often print what the system answers.
    template <class View, class T>
    static View ViewOf(const T& text) {
        if constexpr (std::is_pointer_v<T>)
            if (!text) return {};
        return text;
    }
    template <class View>
    void SetText(EKind textKind, View text) {
        kind = textKind, pointer = text.data(), length = text.size();
    }
};

namespace FormatCheck {

enum EClass { INTEGER, FLOATING, STRING, ADDRESS };

template <class T>
constexpr EClass Classify() {
    using D = std::decay_t<T>;
    if constexpr (std::is_integral_v<D> || std::is_enum_v<D>)
        return INTEGER;
    else if constexpr (std::is_floating_point_v<D>)
        return FLOATING;
    else if constexpr (std::is_convertible_v<D, std::string_view> ||
                       std::is_convertible_v<D, std::u16string_view>)
        return STRING;
    else
        return ADDRESS;
}

// Never defined: reaching one of these while compiling is the error message.
void TheFormatTakesMoreArguments();
void TheFormatTakesFewerArguments();
void AnArgumentDoesNotFitItsPlace();
void TheFormatHasAnUnknownConversion();

template <class Char>
constexpr bool IsOneOf(Char c, const char* set) {
    for (; *set; ++set)
        if (c == static_cast<Char>(*set)) return true;
    return false;
}

template <class Char, class... Args>
constexpr void Check(const Char* format) {
    constexpr size_t count = sizeof...(Args);
    const EClass classes[count + 1] = {Classify<Args>()..., INTEGER};
    size_t index = 0;
    for (; *format; ++format) {
        if (*format != '%') continue;
        ++format;
        if (*format == '%') continue;
        while (IsOneOf(*format, "-+ #0123456789.")) ++format;
        while (IsOneOf(*format, "hlzjt")) ++format;
        if (index == count) TheFormatTakesMoreArguments();
        const EClass given = classes[index++];
        if (IsOneOf(*format, "diuxXoc")) {
            if (given != INTEGER) AnArgumentDoesNotFitItsPlace();
        } else if (IsOneOf(*format, "fFeEgG")) {
            if (given != FLOATING) AnArgumentDoesNotFitItsPlace();
        } else if (IsOneOf(*format, "sS")) {
            if (given != STRING) AnArgumentDoesNotFitItsPlace();
        } else if (*format == 'p') {
            if (given != ADDRESS) AnArgumentDoesNotFitItsPlace();
        } else {
            TheFormatHasAnUnknownConversion();
        }
    }
    if (index != count) TheFormatTakesFewerArguments();
}

}  // namespace FormatCheck

// A format that fits its arguments, and where it was written.
template <class Char, class... Args>
struct TFormat {
    const Char* text;
    const char* file;
    int line;

    // std::source_location would say the same, but some editors' compilers don't know it yet.
    consteval TFormat(const Char* format, const char* inFile = __builtin_FILE(),
                      int atLine = __builtin_LINE())
        : text(format), file(inFile), line(atLine) {
        FormatCheck::Check<Char, Args...>(format);
    }
};
template <class... Args>
using FormatText = TFormat<char, std::type_identity_t<Args>...>;
template <class... Args>
using FormatWide = TFormat<char16_t, std::type_identity_t<Args>...>;

// Appends the formatted text. For formats whose arguments are only known at run time, and for the
// functions below: a conversion without a fitting argument prints as it stands in the format.
void FormatAppend(std::string& out, std::string_view format, std::span<const FormatArg> args);
void FormatAppend(std::u16string& out, std::u16string_view format, std::span<const FormatArg> args);

template <class Char>
std::basic_string<Char> FormatMake(const Char* format, std::initializer_list<FormatArg> args) {
    std::basic_string<Char> out;
    FormatAppend(out, format, std::span(args.begin(), args.size()));
    return out;
}

template <class... Args>
std::string StrPrintf(FormatText<Args...> format, const Args&... args) {
    return FormatMake(format.text, {FormatArg(args)...});
}
template <class... Args>
std::u16string StrPrintf(FormatWide<Args...> format, const Args&... args) {
    return FormatMake(format.text, {FormatArg(args)...});
}
template <class... Args>
void StrAppendf(std::string& out, FormatText<Args...> format, const Args&... args) {
    const std::initializer_list<FormatArg> list = {FormatArg(args)...};
    FormatAppend(out, format.text, std::span(list.begin(), list.size()));
}
template <class... Args>
void StrAppendf(std::u16string& out, FormatWide<Args...> format, const Args&... args) {
    const std::initializer_list<FormatArg> list = {FormatArg(args)...};
    FormatAppend(out, format.text, std::span(list.begin(), list.size()));
}
