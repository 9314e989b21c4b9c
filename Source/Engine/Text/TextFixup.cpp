#include "Engine/Text/TextFixup.h"

#include <algorithm>
#include <optional>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Str.h"
#include "Engine/Text/TextFixupRules.h"

namespace {

bool IsDigit(char16_t c) { return c >= u'0' && c <= u'9'; }

bool IsWordChar(char16_t c) {
    return IsDigit(c) || (c >= u'A' && c <= u'Z') || (c >= u'a' && c <= u'z') || c >= 0xC0;
}

struct Tag {
    std::u16string_view name;
    std::u16string_view argument;
};

// [name] or [name"argument"], where the quote belongs to the name.
Tag ReadTag(std::u16string_view text) {
    if (text.size() < 3 || text.front() != u'[' || text.back() != u']') return {};
    text = text.substr(1, text.size() - 2);
    if (text.size() < 2 || text.back() != u'"') return {text, {}};
    const size_t quote = text.find(u'"');
    const Tag tag = {text.substr(0, quote + 1), text.substr(quote + 1)};
    return {tag.name, tag.argument.substr(0, tag.argument.empty() ? 0 : tag.argument.size() - 1)};
}

// Whether something else begins here, as seen from a tag that looks for its noun or number.
bool IsBorder(EFixup fixup) { return fixup == EFixup::BREAK || fixup == EFixup::ARTICLE; }

bool IsNounPlural(EFixup fixup) {
    return fixup >= EFixup::MASCULINE_PLURAL && fixup <= EFixup::NEUTER_PLURAL;
}

}  // namespace

// What the tags behind an article tell about its noun.
struct CTextFixup::Ahead {
    size_t gender = 2;  // neuter
    bool isPlural = false;
    bool isProper = false;
    bool hasNoArticle = false;
};

void CTextFixup::Run(std::u16string_view source, ETextLanguage language, ETextGender gender,
                     std::u16string& out, ETextForm form) {
    m_language = language;
    m_gender = gender;
    m_form = form;
    m_out = &out;
    out.clear();
    m_spans.Clear();
    Split(source);
    FindRules(source);
    for (size_t i = 0; i < m_spans.Count(); ++i) {
        if (m_spans[i].rule)
            Apply(i);
        else
            Copy(m_spans[i].text);
    }
}

void CTextFixup::Split(std::u16string_view source) {
    bool isInTag = false, isInMarkup = false;
    for (size_t at = 0; at < source.size(); ++at) {
        const char16_t c = source[at];
        const size_t start = at;
        Span::EType type = Span::TEXT;
        if (c == SEGMENT_BORDER) {
            // Whatever stands open goes on behind it.
        } else if (c == u'\\') {
            if (at + 1 < source.size() && source[at + 1] != SEGMENT_BORDER) ++at;
        } else if (c == u'[' || isInTag) {
            type = Span::TAG;
            isInTag = c != u']';
        } else if (c == u'<' || isInMarkup) {
            type = Span::MARKUP;
            isInMarkup = c != u'>';
        } else if (IsWordChar(c)) {
            type = Span::WORD;
        }
        const bool isNew =
            m_spans.IsEmpty() || m_spans.Top().type != type || (type == Span::TAG && c == u'[');
        if (isNew) m_spans.Add({.type = type, .text = source.substr(start, 0)});
        std::u16string_view& text = m_spans.Top().text;
        text = {text.data(), text.size() + at + 1 - start};
    }
}

void CTextFixup::FindRules(std::u16string_view source) {
    EFixupPlace place = EFixupPlace::WORD_START;
    bool isLogged = false;
    for (Span& span : m_spans) {
        if (span.type != Span::TAG) {
            place = span.type == Span::WORD ? EFixupPlace::AFTER_WORD : EFixupPlace::WORD_START;
            continue;
        }
        const std::u16string_view name = ReadTag(span.text).name;
        span.rule = FixupFindRule(name, m_language, place);
        if (span.rule) continue;
        span.type = Span::TEXT;
        if (std::exchange(isLogged, true)) continue;  // one tag tells enough about a text
        if (!LogThrottle(__FILE__, __LINE__, StrToUtf8(source.substr(0, LOG_LINE_MAX)))) continue;
        LogPrintf(LOG_ERROR, "Invalid text fixup %S hash %u language %u position %u", span.text.substr(0, 15),
                  StrHashI(name), m_language, place);
        LogPrintf(LOG_ERROR, "in text string \"%S\"", source.substr(0, LOG_LINE_MAX));
    }
}

void CTextFixup::Copy(std::u16string_view text) {
    for (size_t at = 0; at < text.size(); ++at) {
        const bool isEscaped = text[at] == u'\\';
        if (isEscaped && ++at == text.size()) return;
        if (isEscaped && text[at] == u'<' && m_form == TEXT_FORM_MARKUP)
            *m_out += TEXT_LESS_THAN;
        else if (text[at] != SEGMENT_BORDER)
            *m_out += text[at];
    }
}

void CTextFixup::Apply(size_t index) {
    const Span& span = m_spans[index];
    std::u16string& out = *m_out;
    const std::u16string_view name = span.rule->name;
    switch (span.rule->fixup) {
        case EFixup::LEFT_BRACKET: out += u'['; break;
        case EFixup::RIGHT_BRACKET: out += u']'; break;
        case EFixup::SEPARATOR: ApplySeparator(index); break;
        case EFixup::FEMININE_FORM:
            if (IsTopicFeminine()) ReplaceWord(span.text);
            break;
        case EFixup::PLURAL_FORM:
            if (IsPluralBefore(index)) ReplaceWord(span.text);
            break;
        case EFixup::PLURAL_ENDING:
            if (IsPluralBefore(index)) out += name;
            break;
        case EFixup::PLURAL_AUX:
            if (IsPluralBefore(index) && out.ends_with(u'l')) out.replace(out.size() - 1, 1, u"ux");
            break;
        case EFixup::PLURAL_VOWEL:
            if (IsPluralBefore(index) && !out.empty() && FixupIsVowel(out.back()))
                out.replace(out.size() - 1, 1, name == u"_" ? u"" : name);
            break;
        case EFixup::ARTICLE: ApplyArticle(index); break;
        case EFixup::PARTICLE:
            out += FixupChooseParticle(*span.rule->particle, GetLastCharBefore(index));
            break;
        default: break;  // markers speak to the others
    }
}

void CTextFixup::ApplySeparator(size_t index) {
    for (size_t i = index; i-- > 0 && m_spans[i].type != Span::TEXT;) {
        const FixupRule* rule = m_spans[i].rule;
        if (rule && rule->fixup == EFixup::NO_SEPARATOR) return;
        if (rule && rule->fixup == EFixup::BREAK) break;
    }
    const bool hasPoint = m_language >= TEXT_LANGUAGE_FRENCH && m_language <= TEXT_LANGUAGE_SPANISH;
    *m_out += hasPoint ? u'.' : u',';
}

void CTextFixup::ApplyArticle(size_t index) {
    const FixupRule& rule = *m_spans[index].rule;
    const Ahead ahead = LookAhead(index, rule.language);
    const FixupArticle* article = rule.article;
    if (ahead.hasNoArticle)
        article = &FIXUP_NO_ARTICLE;
    else if (ahead.isProper && article->proper)
        article = article->proper;

    const auto isWord = [](const Span& span) { return span.type == Span::WORD; };
    const auto word = std::find_if(m_spans.begin() + static_cast<ptrdiff_t>(index), m_spans.end(), isWord);
    const EFixupSound sound =
        FixupGetSound(rule.language, word == m_spans.end() ? std::u16string_view() : word->text);
    if (sound == EFixupSound::NONE) return;

    const FixupForms& forms = article->forms[static_cast<size_t>(sound)];
    const std::u16string_view form = forms[ahead.gender + (ahead.isPlural ? 3 : 0)];
    *m_out += form;
    if (!form.empty() && form.back() != u'\'') return;
    if (index + 1 == m_spans.Count()) return;
    Span& next = m_spans[index + 1];
    if (next.type == Span::TEXT && next.text.starts_with(u' ')) next.text.remove_prefix(1);
}

void CTextFixup::ReplaceWord(std::u16string_view tag) {
    while (!m_out->empty() && IsWordChar(m_out->back())) m_out->pop_back();
    Copy(ReadTag(tag).argument);
}

bool CTextFixup::IsPluralBefore(size_t index) const {
    while (index-- > 0) {
        if (!m_spans[index].rule) continue;
        const EFixup fixup = m_spans[index].rule->fixup;
        if (IsBorder(fixup) || fixup == EFixup::NUMBER_SINGULAR) return false;
        if (IsNounPlural(fixup) || fixup == EFixup::PLURAL || fixup == EFixup::NUMBER_PLURAL) return true;
    }
    return false;
}

bool CTextFixup::IsTopicFeminine() const {
    for (const Span& span : m_spans) {
        if (span.rule && span.rule->fixup == EFixup::TOPIC_FEMININE) return true;
        if (span.rule && span.rule->fixup == EFixup::TOPIC_MASCULINE) return false;
    }
    return m_gender == TEXT_GENDER_FEMININE;
}

char16_t CTextFixup::GetLastCharBefore(size_t index) const {
    while (index-- > 0)
        if (m_spans[index].type == Span::WORD) return m_spans[index].text.back();
    return u'\0';
}

CTextFixup::Ahead CTextFixup::LookAhead(size_t index, ETextLanguage language) const {
    Ahead ahead;
    std::optional<EFixup> noun;
    std::optional<bool> firstNumber;
    bool isCounted = false, hasPassedWord = false;
    for (++index; index < m_spans.Count(); ++index) {
        const Span& span = m_spans[index];
        hasPassedWord |= span.type == Span::WORD && !IsDigit(span.text[0]);
        if (!span.rule) continue;
        const EFixup fixup = span.rule->fixup;
        if (IsBorder(fixup)) break;
        ahead.isProper |= fixup == EFixup::PROPER_NAME;
        ahead.hasNoArticle |= fixup == EFixup::NO_ARTICLE;
        if (!noun && fixup >= EFixup::MASCULINE && fixup <= EFixup::NEUTER_PLURAL) noun = fixup;

        // "3 arrows": a number counts the noun behind it, but not the one before it.
        const bool isPlural = fixup == EFixup::PLURAL || (fixup == EFixup::NUMBER_PLURAL && !hasPassedWord);
        if (isPlural || fixup == EFixup::NUMBER_SINGULAR) isCounted = isPlural;
        if (isPlural || fixup == EFixup::NUMBER_SINGULAR || IsNounPlural(fixup))
            firstNumber = firstNumber.value_or(fixup != EFixup::NUMBER_SINGULAR);
    }
    if (noun) ahead.gender = (static_cast<size_t>(*noun) - static_cast<size_t>(EFixup::MASCULINE)) % 3;
    // Italian and Spanish go by the first noun alone, the others by whatever tells a number first.
    const bool isByNoun = language == TEXT_LANGUAGE_ITALIAN || language == TEXT_LANGUAGE_SPANISH;
    ahead.isPlural = isByNoun ? isCounted || (noun && IsNounPlural(*noun)) : firstNumber.value_or(false);
    return ahead;
}
