#include "Engine/Controls/Markup/MarkupTag.h"

#include "Base/Rtl/Str.h"

namespace {

constexpr size_t TEXT_PARAM_MAX = 128;
constexpr size_t CONTEXT_MAX = 256;

template <class Value>
using Name = std::pair<std::u16string_view, Value>;

// The first that a tag begins with is taken, so longer names stand before their beginnings.
constexpr Name<EMarkupTag> TAGS[] = {
    {u"brx", MARKUP_TAG_WIDE_BREAK}, {u"br", MARKUP_TAG_BREAK},     {u"img", MARKUP_TAG_IMAGE},
    {u"p", MARKUP_TAG_PARAGRAPH},    {u"quote", MARKUP_TAG_QUOTE},  {u"a", MARKUP_TAG_LINK},
    {u"b", MARKUP_TAG_BOLD},         {u"c", MARKUP_TAG_COLOR},      {u"font", MARKUP_TAG_FONT},
    {u"indent", MARKUP_TAG_INDENT},  {u"li", MARKUP_TAG_LIST_ITEM}, {u"u", MARKUP_TAG_UNDERLINE},
    {u"s", MARKUP_TAG_STRIKE},
};

constexpr Name<std::optional<uint32_t> MarkupTag::*> NUMBER_PARAMS[] = {
    {u"=", &MarkupTag::value},
    {u"consumeV=", &MarkupTag::consumeV},
    {u"fileId=", &MarkupTag::fileId},
    {u"textFlow=", &MarkupTag::textFlow},
};
constexpr Name<std::optional<uint32_t> MarkupTag::*> COLOR_PARAMS[] = {
    {u"color=", &MarkupTag::color},
    {u"hoverColor=", &MarkupTag::hoverColor},
};
constexpr Name<std::optional<Coord2f> MarkupTag::*> COORD_PARAMS[] = {
    {u"size=", &MarkupTag::size},
    {u"artSize=", &MarkupTag::artSize},
    {u"viewPos=", &MarkupTag::viewPos},
    {u"viewSize=", &MarkupTag::viewSize},
};
constexpr Name<EMarkupAlign> ALIGNMENTS[] = {
    {u"center", MARKUP_ALIGN_CENTER},
    {u"left", MARKUP_ALIGN_LEFT},
    {u"right", MARKUP_ALIGN_RIGHT},
};

constexpr Name<uint32_t> COLORS[] = {
    {u"CinName", 0xFFFFD373},       {u"ItemCommon", 0xFFFFFFFF}, {u"ItemEnhance", 0xFFA0F5F8},
    {u"ItemUncommon", 0xFFB38AEC},  {u"ItemRare", 0xFFFFD24F},   {u"ItemUnique", 0xFF00FF00},
    {u"ItemUniquePvp", 0xFFED1C24}, {u"ItemDull", 0xFFA0A0A0},   {u"ItemBasic", 0xFFFFFFFF},
    {u"ItemBonus", 0xFFA0F5F8},     {u"ItemAssign", 0xFF6CC16D}, {u"ItemCustom", 0xFFA0A0A0},
    {u"ItemRestrict", 0xFFF67D4D},  {u"ItemSell", 0xFFFFFF00},   {u"Label", 0xFFFFEAB8},
    {u"Quest", 0xFF00FF00},         {u"SkillDull", 0xFFA0A0A0},  {u"Warning", 0xFFED0002},
};

// Reads what stands between a tag's brackets.
class CTagReader {
public:
    // The text ends with the tag's '>', so there is always a character to look at.
    CTagReader(std::u16string_view text, CMarkupLog& log) : m_rest(text), m_log(log) {}

    std::optional<MarkupTag> Read() {
        const size_t faults = m_log.GetCount();
        Take(u"<");
        m_tag.closes = Take(u"/");
        const std::optional<EMarkupTag> kind =
            TakeName<EMarkupTag>(std::span(TAGS).subspan(m_tag.closes ? MARKUP_TAG_LINK : 0));
        if (!kind) return {};
        m_tag.kind = *kind;
        for (SkipBlanks(); m_rest[0] != u'>'; SkipBlanks())
            if (!ReadParam()) TakeWord();
        m_tag.hasFaults = m_log.GetCount() != faults;
        return m_tag;
    }

private:
    bool Take(std::u16string_view word) {
        if (StrCharToUpper(m_rest[0]) != StrCharToUpper(word[0]) ||
            StrCmpI(m_rest.substr(0, word.size()), word))
            return false;
        m_rest.remove_prefix(word.size());
        return true;
    }
    template <class Value>
    std::optional<Value> TakeName(std::span<const Name<Value>> names) {
        for (const auto& [name, value] : names)
            if (Take(name)) return value;
        return {};
    }
    template <class Value, size_t COUNT>
    std::optional<Value> TakeName(const Name<Value> (&names)[COUNT]) {
        return TakeName(std::span<const Name<Value>>(names));
    }
    std::u16string_view TakeWord() {
        const std::u16string_view word = m_rest.substr(0, m_rest.find_first_of(u" >"));
        m_rest.remove_prefix(word.size());
        return word;
    }
    void SkipBlanks() { m_rest.remove_prefix(m_rest.find_first_not_of(u' ')); }

    bool ReadParam() {
        m_param = m_rest;
        if (const auto member = TakeName(NUMBER_PARAMS))
            return Store(m_tag.**member, ReadUnsigned(), "Invalid unsigned integer detected.");
        if (const auto member = TakeName(COLOR_PARAMS))
            return Store(m_tag.**member, ReadUnsigned(), "Invalid color detected.");
        if (const auto member = TakeName(COORD_PARAMS))
            return Store(m_tag.**member, ReadCoord(), "Invalid coordinate format detected.");
        if (Take(u"halign="))
            return Store(m_tag.align, TakeName(ALIGNMENTS), "Unknown alignment name detected.");
        if (Take(u"text=")) return Store(m_tag.text, ReadText(), "Invalid text param.");
        m_log.Report(m_param, "ConvertParamSeries() ERROR: Invalid parameter name detected.");
        return false;
    }

    template <class Value>
    bool Store(std::optional<Value>& member, const std::optional<Value>& value, const char* fault) {
        if (member)
            m_log.Report(m_param,
                         "ConvertParamSeries() WARNING: Redundant tag parameter found and ignored. Full");
        else if (!(member = value))
            m_log.Report(m_param, "ConvertParamSeries() ERROR: %s", fault);
        return value.has_value();
    }

    std::optional<std::u16string_view> ReadText() {
        if (m_rest[0] == u' ') return {};
        return TakeWord().substr(0, TEXT_PARAM_MAX);
    }

    std::optional<uint32_t> ReadUnsigned(bool isInList = false) {
        if (Take(u"#")) return ReadRgb();
        if (Take(u"@")) return FindColor(TakeWord());
        if (Take(u"$")) return static_cast<uint32_t>(FrameFindTextStyle(TakeWord()));
        if (Take(u"0x")) return ReadHex(1, 8);
        const std::optional<uint32_t> number = StrToUnsigned(m_rest);
        if (number && !isInList && (m_rest[0] == u',' || m_rest[0] == u'.'))
            m_log.Report(
                m_param,
                "ConvertParamUnsigned() WARNING: An unexpected digit separator was found inside of text for "
                "an unsigned integer. If this is because of a numerical substitution being made during text "
                "decoding, please use \"[nosep]\" to remove these digit serperators.");
        return number;
    }

    std::optional<uint32_t> ReadHex(size_t least, size_t most) {
        const std::u16string_view front = m_rest.substr(0, most);
        std::u16string_view digits = front.substr(0, front.find_first_not_of(u"0123456789abcdefABCDEF"));
        if (digits.size() < least) return {};
        m_rest.remove_prefix(digits.size());
        return StrToUnsigned(digits, 16);
    }

    std::optional<uint32_t> ReadRgb() {
        if (const std::optional<uint32_t> rgb = ReadHex(6, 6)) return 0xFF000000 | *rgb;
        m_log.Report(m_param,
                     "ConvertParamUnsigned() ERROR: A non-hex character was found in some text that should "
                     "be a set of six hex digits. Both upper and lower case letters are accepted. Example of "
                     "a correct number: \"#32F00d\".");
        return {};
    }

    static std::optional<uint32_t> FindColor(std::u16string_view wanted) {
        for (const auto& [name, color] : COLORS)
            if (name.size() == wanted.size() && !StrCmpI(name, wanted)) return color;
        return {};
    }

    std::optional<Coord2f> ReadCoord() {
        const auto fail = [&](const char* fault) {
            m_log.Report(m_param, "ConvertParamCoordinateFloat() ERROR: %s", fault);
            return std::nullopt;
        };
        const auto readNumber = [&] {
            SkipBlanks();
            const std::optional<uint32_t> number = ReadUnsigned(true);
            if (number) SkipBlanks();
            return number;
        };
        if (!Take(u"("))
            return fail("Coordinates must begin with a left parenthesis. Example: \"(200, 100)\"");
        const std::optional<uint32_t> x = readNumber();
        if (!x) return fail("2 dimensions were expected, but only 0 dimension(s) could be parsed out.");
        if (!Take(u",")) return fail("A dimension delimeter was expected, but could not be found.");
        const std::optional<uint32_t> y = readNumber();
        if (!y) return fail("2 dimensions were expected, but only 1 dimension(s) could be parsed out.");
        if (!Take(u")"))
            return fail(
                "2 dimensions were expected, but the coordinate's end was not found after 2 dimensions were "
                "parsed out.");
        return Coord2f{static_cast<float>(*x), static_cast<float>(*y)};
    }

    std::u16string_view m_rest;
    std::u16string_view m_param;  // from the one that is being read
    CMarkupLog& m_log;
    MarkupTag m_tag;
};

}  // namespace

void CMarkupLog::Write(std::string_view message, std::u16string_view context) {
    context = context.substr(0, CONTEXT_MAX);
    std::string quoted = StrToUtf8(context.substr(0, std::min(context.find(u'>'), CONTEXT_MAX) + 1));
    // Another player's text must not add lines to the log.
    std::ranges::replace_if(
        quoted, [](char c) { return static_cast<uint8_t>(c) < ' '; }, ' ');
    LogPrintf(LOG_ERROR, "CtlTextMl::%s Context: \"%s\".", message, quoted);
}

std::optional<MarkupTag> MarkupReadTag(std::u16string_view& text, CMarkupLog& log) {
    const std::u16string_view whole = text.substr(0, std::min(text.find(u'>'), text.size()) + 1);
    text.remove_prefix(whole.size());
    std::optional<MarkupTag> tag = whole.ends_with(u'>') ? CTagReader(whole, log).Read() : std::nullopt;
    if (!tag) log.Report(whole, "Markup() ERROR: Invalid tag name detected.");
    return tag;
}
