// Texts of the game in the player's language. Modules pass coded strings around; what shows one decodes it.
//
//     CtlTextSetCodedText(label, TextEncodeId(TEXT_COSTS, price, item.name));    "%str1% costs %num1% gold."
//     m_title.Decode(coded, [this](std::u16string_view text) { Show(text); });    m_title is a CTextDecoding
//
// The state belongs to the current context, and so to its thread. A CodedView that is returned here lives
// until TextBuffersTrim at the end of the frame: keep it as a CodedString.
#pragma once

#include <functional>
#include <initializer_list>
#include <span>
#include <utility>

#include "Base/File/FilePath.h"
#include "Base/Rtl/Result.h"
#include "Engine/Text/CodedString.h"
#include "Engine/Text/TextCallback.h"

// Gives every context that is made from now on its text state. Once, at start-up.
void TextContextRegister();

// What the functions below come down to.
CodedView TextEncodeList(CodedView before, TextId textId, std::initializer_list<TextParam> params);
CodedView TextEncodeListFromCoded(CodedView source, std::initializer_list<TextParam> params);

template <class... Params>
CodedView TextEncodeId(TextId textId, const Params&... params) {
    return TextEncodeList({}, textId, {TextParam(params)...});
}
// The text that `source` begins with, with other parameters.
template <class... Params>
CodedView TextEncodeFromCoded(CodedView source, const Params&... params) {
    return TextEncodeListFromCoded(source, {TextParam(params)...});
}

// One text behind the other. Either may be empty.
CodedView TextConcatCoded(CodedView before, CodedView after);
template <class... Params>
CodedView TextConcatId(CodedView before, TextId textId, const Params&... params) {
    return TextEncodeList(before, textId, {TextParam(params)...});
}
// Appends to the caller's string.
void TextAppendCoded(CodedString& to, CodedView coded);
template <class... Params>
void TextAppendId(CodedString& to, TextId textId, const Params&... params) {
    TextAppendCoded(to, TextEncodeId(textId, params...));
}

// TextConcatId, TextEncodeId and TextAppendId for the constants of the tables of assets, which take their own
// parameters only.
template <uint32_t NUMBERS, uint32_t TEXTS, class... Params>
CodedView TextConcatId(CodedView before, TTextId<NUMBERS, TEXTS> text, const Params&... params) {
    static_assert(TextParamsFit<NUMBERS, TEXTS, Params...>, "the text's wording shows other parameters");
    return TextConcatId(before, text.id, params...);
}
template <uint32_t NUMBERS, uint32_t TEXTS, class... Params>
CodedView TextEncodeId(TTextId<NUMBERS, TEXTS> text, const Params&... params) {
    return TextConcatId({}, text, params...);
}
template <uint32_t NUMBERS, uint32_t TEXTS, class... Params>
void TextAppendId(CodedString& to, TTextId<NUMBERS, TEXTS> text, const Params&... params) {
    TextAppendCoded(to, TextEncodeId(text, params...));
}

// Everything that comes from outside passes here first. The result borrows the words, which are given without
// their terminating zero.
Result<CodedView> TextValidateCoded(std::u16string_view words);

// Players write the plain parameters of what servers send: this makes a line of each (StrFlatten). What
// stands around them keeps its own.
CodedView TextFlatten(CodedView coded);

// Servers name players and agents by number: this puts their names in. The resolver returns an empty string
// for a number that it doesn't know.
using TextResolver = std::function<CodedView(uint32_t number)>;
CodedView TextSubstitute(CodedView coded, const TextResolver& resolve);

// What a text is decoded for. As markup, a '<' from a plain parameter arrives as TEXT_LESS_THAN, so that it
// can't begin a tag; whoever has read the tags turns it back.
enum ETextForm : uint8_t { TEXT_FORM_PLAIN, TEXT_FORM_MARKUP };
constexpr char16_t TEXT_LESS_THAN = 0xFDD0;  // no character, but free for a program's own use

// What TextDecodeAsync and TextDecodeCancel come down to.
void TextDecodeStart(CodedView coded, const TextCallback& callback, ETextForm form = TEXT_FORM_PLAIN);
void TextDecodeStop(const TextCallback& callback);

// Calls `result` with `param` and the text, which lives as long as the call: at once when all its strings are
// loaded, else from a later TextCacheAdvance. Whoever `param` points to cancels before it goes.
template <class Param>
void TextDecodeAsync(CodedView coded, std::type_identity_t<TextResult<Param>> result, Param param) {
    TextDecodeStart(coded, TextCallback(result, param));
}
// Cancels every decode that was started with both.
template <class Param>
void TextDecodeCancel(std::type_identity_t<TextResult<Param>> result, Param param) {
    TextDecodeStop(TextCallback(result, param));
}

// A text that its owner shows, as a member of his: each decode replaces the one before, and the last one ends
// with the object. The result is called as that of TextDecodeAsync.
class CTextDecoding {
public:
    CTextDecoding() = default;
    ~CTextDecoding() { Cancel(); }
    CTextDecoding(const CTextDecoding&) = delete;
    CTextDecoding& operator=(const CTextDecoding&) = delete;

    void Decode(CodedView coded, std::function<void(std::u16string_view text)> result,
                ETextForm form = TEXT_FORM_PLAIN) {
        Cancel();
        m_result = std::move(result);
        TextDecodeStart(coded, TextCallback(Finish, this), form);
    }
    void Cancel() {
        if (std::exchange(m_result, nullptr)) TextDecodeCancel(Finish, this);
    }

private:
    // The result may begin the next decode, or destroy the owner.
    static void Finish(CTextDecoding* decoding, std::u16string_view text) {
        std::exchange(decoding->m_result, nullptr)(text);
    }

    std::function<void(std::u16string_view text)> m_result;
};

// Language and gender hold for decodes that start afterwards.
enum ETextLanguage : uint32_t {
    TEXT_LANGUAGE_ENGLISH,
    TEXT_LANGUAGE_KOREAN,
    TEXT_LANGUAGE_FRENCH,
    TEXT_LANGUAGE_GERMAN,
    TEXT_LANGUAGE_ITALIAN,
    TEXT_LANGUAGE_SPANISH,
    TEXT_LANGUAGE_CHINESE_TRADITIONAL,
    TEXT_LANGUAGE_CHINESE_SIMPLIFIED,
    TEXT_LANGUAGE_JAPANESE,
    TEXT_LANGUAGE_POLISH,
    TEXT_LANGUAGE_RUSSIAN,
    TEXT_LANGUAGES = 18,  // the ids between are free for string files of further languages
};
void TextSetLanguage(ETextLanguage language);
ETextLanguage TextGetLanguage();

// The gender of the player's character, as some languages tell it.
enum ETextGender : uint32_t { TEXT_GENDER_MASCULINE, TEXT_GENDER_FEMININE };
void TextSetGender(ETextGender gender);

// How many text ids there are, and a bit for each whose text only servers may name; the bits stay the
// caller's. The count never changes.
void TextSetSecurity(uint32_t count, std::span<const uint32_t> protectedIds);

// Asks for an archive file that may have to be downloaded first. It is called once for each string file.
using TextDownloadFunc = void (*)(FileId fileId);
void TextSetDownloadFunc(TextDownloadFunc download, uint32_t stringsPerFile);
// The files of a language in their order, once for each language and after TextSetDownloadFunc.
void TextSetLanguageFiles(ETextLanguage language, std::span<const FilePath> files);

// Once a frame: reads string files that have arrived, and serves the decodes that waited for them.
void TextCacheAdvance(uint32_t elapsedMs);
// Once a frame, when no CodedView is in use any more.
void TextBuffersTrim();

// For tests. Whether string files are on their way.
bool TextCacheIsLoading();
// While this is on every new decode waits, as if its strings were missing. Turning it off lets them go on.
void TextHoldDecodes(bool hold);
