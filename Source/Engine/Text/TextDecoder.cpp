#include "Engine/Text/TextDecoder.h"

#include <charconv>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"
#include "Engine/Text/CodedWriter.h"

static uint32_t s_stretchPercent = 0;

void TextSetStretch(uint32_t percent) { s_stretchPercent = percent; }

static void Stretch(std::u16string& text) {
    constexpr std::u16string_view filling = u"enso weiter ";
    const size_t count = text.size() * s_stretchPercent / 100;
    for (size_t i = 0; i < count; ++i) text += filling[i % filling.size()];
}

namespace {

// A text may show a parameter twice, and so may that parameter's text: a few words from outside could ask for
// billions. No honest text comes near this many characters.
constexpr size_t WORK_MAX = 1 << 16;

}  // namespace

// What a text's placeholders show. Of two parameters for the same place the first one counts.
struct CTextDecoder::Places {
    std::array<CodedParam, CODED_NUMBERS> numbers;
    std::array<CodedParam, CODED_TEXTS> texts;

    void Add(const CodedParam& param) {
        if (param.kind >= CODED_KIND_RESOLVED) return;
        CodedParam& place = param.kind < CODED_KIND_LITERAL ? numbers[param.kind - CODED_KIND_NUMBER]
                            : param.kind < CODED_KIND_CODED ? texts[param.kind - CODED_KIND_LITERAL]
                                                            : texts[param.kind - CODED_KIND_CODED];
        if (!place.kind) place = param;
    }
    // Finds a parameter by its placeholder's name, "num1" or "str1"; null when nothing fills it.
    const CodedParam* Find(std::u16string_view name) const {
        if (name.size() != 4 || name[3] < u'1') return nullptr;
        const size_t index = name[3] - u'1';
        const CodedParam* place = nullptr;
        if (!StrCmpI(name.substr(0, 3), u"num") && index < numbers.size()) place = &numbers[index];
        if (!StrCmpI(name.substr(0, 3), u"str") && index < texts.size()) place = &texts[index];
        return place && place->kind ? place : nullptr;
    }
};

CTextDecoder::~CTextDecoder() { ASSERT(m_active.IsEmpty()); }

TextDecode& CTextDecoder::Take(const TextCallback& callback) {
    if (m_free.IsEmpty()) return *new TextDecode(callback);
    TextDecode& decode = *m_free.Pop().release();
    decode.callback = callback;
    return decode;
}

void CTextDecoder::Start(CodedView coded, const TextCallback& callback, ETextLanguage language,
                         ETextGender gender, ETextForm form) {
    TextDecode& decode = Take(callback);
    decode.coded.assign(coded.GetWords());
    decode.language = language;
    decode.gender = gender;
    decode.form = form;
    m_active.Add(decode, callback.GetHash());
    if (m_isHolding) return m_held.LinkTail(decode);
    Continue(decode);
}

void CTextDecoder::Hold(bool hold) {
    m_isHolding = hold;
    while (TextDecode* decode = m_isHolding ? nullptr : m_held.Head()) {
        decode->waitLink.Unlink();
        Continue(*decode);
    }
}

void CTextDecoder::Cancel(const TextCallback& callback) {
    const auto matches = [&](const TextDecode& decode) { return decode.callback == callback; };
    while (TextDecode* decode = m_active.Find(callback.GetHash(), matches)) {
        decode->activeLink.Unlink();
        decode->waitLink.Unlink();
        m_free.Emplace(decode);
    }
}

void CTextDecoder::Advance(uint32_t elapsedMs) {
    m_cache.Advance(elapsedMs);
    const bool wasServing = std::exchange(m_isServing, true);
    // A result function may cancel and start others, so the next one is always looked up anew.
    while (TextDecode* decode = m_cache.TakeServed()) Continue(*decode);
    m_isServing = wasServing;
}

void CTextDecoder::Continue(TextDecode& decode) {
    if (TextString* missing = FindMissing(decode.language, decode.coded)) {
        missing->waiters.LinkTail(decode);
        // Starts to load the file. Whoever is served meanwhile may start another decode, which comes here
        // again: were the next ones served from inside, a crowd of them would exhaust the stack.
        if (m_isServing)
            m_cache.Advance(0);
        else
            Advance(0);
        return;
    }
    m_assembled.clear();
    m_workLeft = WORK_MAX;
    Assemble(decode.language, decode.coded, 0);
    if (!m_workLeft) LogPrintfThrottled(LOG_ERROR, "Text: Coded string asks for too much text");
    m_fixup.Run(m_assembled, decode.language, decode.gender, decode.text, decode.form);
    if (!TextCheckPrintable(decode.text)) decode.text.clear();
    if (s_stretchPercent) Stretch(decode.text);

    // The function may start other decodes and cancel this one: it must not be found, nor used again yet.
    decode.activeLink.Unlink();
    decode.callback(decode.text);
    m_free.Emplace(&decode);
}

TextString* CTextDecoder::FindMissing(ETextLanguage language, std::u16string_view coded) {
    TextString* missing = nullptr;
    CodedReader reader(coded);
    CodedSegment segment;
    CodedParam param;
    while (reader.NextSegment(segment)) {
        if (!segment.isLiteral) {
            // All are asked for at once, so that their files load together.
            TextString* string = m_cache.Request(language, segment.textId);
            if (!missing && string && !string->isLoaded) missing = string;
        }
        while (reader.NextParam(param)) {
            if (param.text.empty() || param.kind < CODED_KIND_CODED) continue;
            TextString* inner = FindMissing(language, param.text);
            if (!missing) missing = inner;
        }
    }
    return missing;
}

bool CTextDecoder::Spend(size_t characters) {
    m_workLeft -= std::min(m_workLeft, characters);
    return m_workLeft != 0;
}

void CTextDecoder::AppendWording(std::u16string_view text) {
    if (!Spend(text.size())) return;
    m_assembled += text;
    DropOpenEscape(text.size());
}

// A plain parameter. Whoever sent it has escaped its brackets, but no '<'.
void CTextDecoder::AppendWords(std::u16string_view text) {
    if (!Spend(text.size())) return;
    const size_t start = m_assembled.size();
    for (size_t at = 0; at < text.size(); ++at) {
        if (text[at] == u'<') m_assembled += u'\\';
        if (text[at] == u'\\' && at + 1 < text.size()) m_assembled += text[at++];
        m_assembled += text[at];
    }
    DropOpenEscape(m_assembled.size() - start);
}

// A backslash at the end of a piece must not reach for the piece behind it.
void CTextDecoder::DropOpenEscape(size_t pieceLength) {
    size_t count = 0;
    while (count < pieceLength && m_assembled[m_assembled.size() - 1 - count] == u'\\') ++count;
    if (count % 2) m_assembled.pop_back();
}

void CTextDecoder::Assemble(ETextLanguage language, std::u16string_view coded, uint32_t depth) {
    if (!Spend(coded.size())) return;
    CodedReader reader(coded);
    CodedSegment segment;
    CodedParam param;
    while (reader.NextSegment(segment)) {
        if (segment.isLiteral) {
            AppendWording(segment.literal);
        } else {
            Places places;
            while (reader.NextParam(param)) places.Add(param);
            std::u16string& text = m_stored[depth];
            text.clear();
            const TextString* string = m_cache.Request(language, segment.textId);
            if (!string)
                LogPrintfThrottled(LOG_ERROR, "Text: No text %u in language %u", segment.textId, language);
            if (string && !string->record.empty()) m_records.Read(string->record, segment.security, text);
            const size_t start = m_assembled.size();
            FillPlaces(text, places, language, depth);
            DropOpenEscape(m_assembled.size() - start);
        }
        if (!depth) m_assembled += CTextFixup::SEGMENT_BORDER;
    }
}

void CTextDecoder::FillPlaces(std::u16string_view text, const Places& places, ETextLanguage language,
                              uint32_t depth) {
    if (!Spend(text.size())) return;
    for (;;) {
        const size_t percent = text.find(u'%');
        m_assembled += text.substr(0, percent);
        if (percent == text.npos) return;
        text.remove_prefix(percent + 1);
        const size_t end = text.find(u'%');
        if (end == text.npos) return;
        const std::u16string_view name = text.substr(0, end);
        text.remove_prefix(end + 1);
        if (name.empty()) m_assembled += u'%';
        const CodedParam* param = places.Find(name);
        if (!param) continue;
        if (param->kind < CODED_KIND_LITERAL)
            AppendNumber(param->number);
        else if (param->kind < CODED_KIND_CODED)
            AppendWords(param->text);
        else
            Assemble(language, param->text, depth + 1);
    }
}

void CTextDecoder::AppendNumber(uint32_t number) {
    char digits[10];
    const char* end = std::to_chars(digits, std::end(digits), number).ptr;
    for (const char* digit = digits; digit < end; ++digit) {
        m_assembled += static_cast<char16_t>(*digit);
        const auto following = end - digit - 1;
        if (following && following % 3 == 0) m_assembled += u"[sep]";
    }
    m_assembled += number == 1 ? u"[sing]" : u"[plur]";
}
