#include "Engine/Text/Text.h"

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Prop.h"
#include "Base/Rtl/Str.h"
#include "Engine/Text/CodedWriter.h"
#include "Engine/Text/TextContext.h"

namespace {

CTextContext& Context() { return PropContextGet()->Get<CTextContext>(PROP_SLOT_TEXT); }

}  // namespace

void TextContextRegister() { PropRegister<CTextContext>(PROP_SLOT_TEXT); }

CodedView TextEncodeList(CodedView before, TextId textId, std::initializer_list<TextParam> params) {
    CTextContext& context = Context();
    if (context.IsProtected(textId)) {
        LogPrintf(LOG_ERROR, "Text: Encoding encrypted string (%u). Check this string's security field.",
                  textId);
        textId = 0;
    }
    std::u16string& words = context.scratch;
    words = before.GetWords();
    if (!words.empty()) words += CODED_SEGMENT;
    CodedWriteNumber(words, textId);
    CodedWriteParams(words, {params.begin(), params.size()});
    return CodedTrust(context.buffers.Keep(words));
}

CodedView TextEncodeListFromCoded(CodedView source, std::initializer_list<TextParam> params) {
    CTextContext& context = Context();
    CodedSegment segment;
    CodedReader(source.GetWords()).NextSegment(segment);
    if (segment.words.empty()) return {};
    context.scratch = segment.words;
    CodedWriteParams(context.scratch, {params.begin(), params.size()});
    return CodedTrust(context.buffers.Keep(context.scratch));
}

CodedView TextConcatCoded(CodedView before, CodedView after) {
    CTextContext& context = Context();
    context.scratch = before.GetWords();
    if (!before.IsEmpty() && !after.IsEmpty()) context.scratch += CODED_SEGMENT;
    context.scratch += after.GetWords();
    return CodedTrust(context.buffers.Keep(context.scratch));
}

void TextAppendCoded(CodedString& to, CodedView coded) {
    if (coded.IsEmpty()) return;
    const size_t joint = to.m_words.size();
    to.m_words += coded.GetWords();  // before anything moves them: they may be the string's own
    if (joint) to.m_words.insert(joint, 1, CODED_SEGMENT);
}

Result<CodedView> TextValidateCoded(std::u16string_view words) {
    if (const char* error = CodedFindError(words, CODED_DEPTH_OUTSIDE))
        return Fail("coded string: %s", error);
    return CodedTrust(words);
}

// Copies the string, with what `rewrite` appends in place of each parameter that isn't nested.
static void Rewrite(std::u16string_view coded, std::u16string& out, const auto& rewrite) {
    CodedReader reader(coded);
    CodedSegment segment;
    CodedParam param;
    while (reader.NextSegment(segment)) {
        out += segment.words;
        while (reader.NextParam(param)) {
            if (param.kind < CODED_KIND_CODED || param.kind >= CODED_KIND_RESOLVED) {
                rewrite(param);
                continue;
            }
            out += param.words[0];
            Rewrite(param.text, out, rewrite);
            out += CODED_END;
        }
    }
}

CodedView TextFlatten(CodedView coded) {
    std::u16string words;
    Rewrite(coded.GetWords(), words, [&](const CodedParam& param) {
        words += param.words;
        if (param.kind < CODED_KIND_LITERAL || param.kind >= CODED_KIND_RESOLVED) return;
        words.pop_back();
        const size_t start = words.size() - param.text.size();
        words.resize(start + StrFlatten(std::span(words).subspan(start)));
        words += CODED_END;
    });
    return words == coded.GetWords() ? coded : CodedTrust(Context().buffers.Keep(words));
}

CodedView TextSubstitute(CodedView coded, const TextResolver& resolve) {
    std::u16string words;  // not the scratch string, which the resolver needs
    Rewrite(coded.GetWords(), words, [&](const CodedParam& param) {
        if (param.kind < CODED_KIND_RESOLVED) {
            words += param.words;
            return;
        }
        const CodedView name = resolve(param.number);
        const uint32_t kind = name.IsEmpty() ? CODED_KIND_LITERAL : CODED_KIND_CODED;
        words += static_cast<char16_t>(CODED_PARAM + kind + param.kind - CODED_KIND_RESOLVED);
        words += name.GetWords();
        words += CODED_END;
    });
    // Names can bring the string to a depth that nobody would read.
    if (CodedFindError(words, CODED_DEPTH_OUTSIDE)) return TextEncodeId(0);
    return CodedTrust(Context().buffers.Keep(words));
}

void TextDecodeStart(CodedView coded, const TextCallback& callback, ETextForm form) {
    CTextContext& context = Context();
    context.decoder.Start(coded, callback, context.language, context.gender, form);
}
void TextDecodeStop(const TextCallback& callback) { Context().decoder.Cancel(callback); }

void TextSetLanguage(ETextLanguage language) {
    ASSERT(language < TEXT_LANGUAGES);
    Context().language = language;
}
ETextLanguage TextGetLanguage() { return Context().language; }
void TextSetGender(ETextGender gender) { Context().gender = gender; }

void TextSetSecurity(uint32_t count, std::span<const uint32_t> protectedIds) {
    CTextContext& context = Context();
    ASSERT(!context.textCount || context.textCount == count);
    context.textCount = count;
    context.cache.SetTextCount(count);
    context.protectedIds = protectedIds;
}

void TextSetDownloadFunc(TextDownloadFunc download, uint32_t stringsPerFile) {
    Context().cache.SetDownloadFunc(download, stringsPerFile);
}
void TextSetLanguageFiles(ETextLanguage language, std::span<const FilePath> files) {
    Context().cache.SetLanguageFiles(language, files);
}

void TextCacheAdvance(uint32_t elapsedMs) { Context().decoder.Advance(elapsedMs); }
bool TextCacheIsLoading() { return Context().cache.IsLoading(); }
void TextHoldDecodes(bool hold) { Context().decoder.Hold(hold); }
void TextBuffersTrim() { Context().buffers.Trim(); }
