// The audit: all that a player would notice as wrong in a window, whatever the window is for.
#include <cctype>

#include "Base/Rtl/Math.h"
#include "Base/Rtl/Str.h"
#include "Engine/Controls/Basic/CtlBtn.h"
#include "Engine/Controls/Basic/CtlText.h"
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Text/FrameFont.h"
#include "Engine/Gr/Fnt/FntFont.h"
#include "Engine/Gr/Material/IGrMaterial.h"
#include "Engine/Gr/Scene/GrModelObject.h"
#include "Engine/Gr/Texture/GrTextureData.h"
#include "Tests/UiTest/UiTest.h"
#include "Tests/UiTest/UiTexts.h"

namespace {

// Rounding to pixels lets rectangles overlap by so much.
constexpr float SLACK = 1.01f;

// The id of a text that has no wording, like "#1307", a parameter that nobody gave, like "%str1%", or the tag
// around a name that needs none. Players may write all other tags.
std::string_view FindUnworded(std::string_view text) {
    constexpr size_t ID_DIGITS_MIN = 3;
    const auto byteAt = [&](size_t at) {
        return static_cast<unsigned char>(at < text.size() ? text[at] : 0);
    };
    for (size_t at = 0; at < text.size(); ++at) {
        const std::string_view rest = text.substr(at);
        if (rest.starts_with('#') && (at == 0 || std::isspace(byteAt(at - 1)))) {
            const std::string_view id = rest.substr(0, rest.find_first_not_of("0123456789", 1));
            if (id.size() > ID_DIGITS_MIN && !std::isalpha(byteAt(at + id.size()))) return id;
        } else if (rest.starts_with("%str") || rest.starts_with("%num")) {
            if (std::isdigit(byteAt(at + 4)) && byteAt(at + 5) == '%') return rest.substr(0, 6);
        } else if (rest.starts_with("<quote")) {
            return rest.substr(0, 6);
        }
    }
    return {};
}

// Nothing may, where something between them scrolls.
bool LeavesWindow(const Frame& frame) {
    // A book's tabs are meant to, and so is all that hangs below a commander, or over somebody at the edge.
    for (const Frame* part = &frame; part; part = part->parent)
        if (FrameGetName(part->id) == u"StandsOut") return false;
    const Frame* window = frame.IsFloating() ? &IFrameGetRoot() : &frame;
    for (; !window->IsFloating() && window->parent; window = window->parent)
        if (window->parent->HasState(FRAME_STATE_SCROLLED)) return false;
    const RectF &outer = window->rects.frame, &rect = frame.rects.frame;
    return rect.x0 < outer.x0 - SLACK || rect.y0 < outer.y0 - SLACK || rect.x1 > outer.x1 + SLACK ||
           rect.y1 > outer.y1 + SLACK;
}

// What is meant to lie behind others fills its parent, has another layer, or is where a finger steers.
bool Overlap(const Frame& a, const Frame& b) {
    const auto isApart = [](const Frame& frame) {
        return frame.IsFloating() || frame.HasStyle(FRAME_STYLE_FILL_PARENT) || !IFrameIsVisible(frame) ||
               FrameGetName(frame.id) == u"JoystickRegion";
    };
    const RectF both = MathRectIntersect(a.rects.frame, b.rects.frame);
    return !isApart(a) && !isApart(b) && a.layer == b.layer && both.Width() > SLACK && both.Height() > SLACK;
}

bool IsMagenta(const CImage& image) {
    if (!image || image.GetDims() != Coord2u{4, 4}) return false;
    CImage pixels(GR_FORMAT_ARGB8888, image.GetDims(), 1);
    ImgBlt(pixels, image);
    return ByteCursor(pixels.GetBits()).Read<uint32_t>() == 0xFFFF00FF;
}

class CAudit {
public:
    explicit CAudit(const CUiTexts& texts) : m_texts(texts) {}

    void Check(const Frame& frame) {
        m_path = FrameGetPath(frame.id);
        // A frame without a size, or off the screen, is clipped away, and mustn't go unnoticed for that.
        if (!IFrameIsVisible(*frame.parent) || frame.HasState(FRAME_STATE_HIDDEN)) return;
        CheckPlace(frame);
        CheckLabel(frame);
        for (const CUiTexts::Run* run : m_texts.GetRuns(frame)) CheckText(*run);
        CheckOverlaps(frame);
        for (const FrameLayer& layer : frame.content.layers)
            for (const HGrModel& model : layer.models) CheckTextures(model);
    }

    std::string faults;

private:
    void Report(const std::string& fault) {
        const std::string line = m_path + ' ' + fault + '\n';
        if (faults.find(line) == faults.npos) faults += line;
    }

    void CheckPlace(const Frame& frame) {
        const bool isEmpty = std::min(frame.rects.frame.Width(), frame.rects.frame.Height()) <= SLACK;
        // A gamepad's cursor may hang over the screen's edge, as the mouse's does.
        if (!isEmpty && frame.childCode != FRAME_CODE_GAMEPAD_CURSOR && LeavesWindow(frame))
            Report(frame.IsFloating() ? "lies off the screen" : "lies outside its window");
        const bool hasWords = (frame.chain.Has(CtlTextProc) && !CtlTextGetDecodedText(frame.id).empty()) ||
                              (frame.chain.Has(CtlTextMlProc) && !CtlTextMlGetDecodedText(frame.id).empty());
        if (isEmpty && (hasWords || frame.chain.Has(CtlBtnProc))) Report("has no size");
    }

    void CheckLabel(const Frame& frame) {
        const auto isBlank = [](std::u16string_view text) {
            return text.find_first_not_of(u" \n") == text.npos;
        };
        const auto isMeant = [](CodedView coded) {
            return coded == TextEncodeId(TEXT_ID_EMPTY) || coded == TextEncodeId(TEXT_ID_LITERAL, u"");
        };
        // A label that has no text yet and takes no room is in nobody's way.
        const auto check = [&](const std::u16string& text, const CodedString& coded) {
            if (isBlank(text) && !isMeant(coded) && !(coded.IsEmpty() && MathRectIsEmpty(frame.rects.frame)))
                Report("has an empty text");
        };
        if (frame.chain.Has(CtlTextProc))
            check(CtlTextGetDecodedText(frame.id), CtlTextGetCodedText(frame.id));
        if (frame.chain.Has(CtlTextMlProc))
            check(CtlTextMlGetDecodedText(frame.id), CtlTextMlGetCodedText(frame.id));
    }

    void CheckText(const CUiTexts::Run& run) {
        const std::string text = StrToUtf8(run.text);
        if (run.isCut) Report(StrPrintf("cuts its text after \"%s\"", text));
        if (const std::string_view found = FindUnworded(text); !found.empty())
            Report(StrPrintf("shows \"%s\" in place of words", found));

        CGrFont& font = *HandleGetObject(IFrameFontGet(0, 1).handle);
        for (const char16_t& character : run.text) {
            if (character <= u' ' || character == u'\u00A0' || character == u'\u3000') continue;
            const auto& items = font.LayOut({&character, 1}, 0).items;
            if (items.IsEmpty() || !items[0].glyph)
                Report(StrPrintf("has no glyph for U+%04X", uint32_t{character}));
        }
    }

    void CheckOverlaps(const Frame& frame) {
        const auto isControl = [&](const Frame& it) {
            return it.mouseFlags || !m_texts.GetRuns(it).IsEmpty();
        };
        const auto& siblings = frame.parent->children;
        for (const Frame* other = siblings.Next(frame); other; other = siblings.Next(*other))
            if (Overlap(frame, *other) && isControl(frame) && isControl(*other))
                Report("overlaps " + FrameGetPath(other->id));
    }

    void CheckTextures(const HGrModel& model) {
        for (const CGrModel::Submodel& submodel : HandleGetObject(model)->submodels) {
            if (!submodel.material) continue;
            for (const uint32_t id :
                 IGrMaterialGetServices().GetTextures(IGrMaterialGetInfo(submodel.material).materialId)) {
                const auto* texture = static_cast<const CGrTextureData*>(DdiIdFind(DDI_ID_TEXTURE, id));
                if (!texture) continue;
                if (!texture->path.IsEmpty() && !texture->isValid)
                    Report("lacks the file " + texture->path.GetDisplayName());
                if (IsMagenta(texture->image)) Report("shows a magenta stand-in");
            }
        }
    }

    const CUiTexts& m_texts;
    std::string m_path;
};

}  // namespace

std::string UiTest::AuditLanguage() {
    Settle();
    CAudit audit(*m_texts);
    ForEachDescendant(IFrameGetRoot(), [&](const Frame& frame) { audit.Check(frame); });
    for (const std::string& error : TakeErrors("There is no form")) audit.faults += error + '\n';
    return audit.faults;
}

std::string UiTest::Audit() {
    const std::string faults = AuditLanguage();
    if (!faults.empty() || TextGetLanguage() != TEXT_LANGUAGE_ENGLISH || m_hasLongTexts) return faults;
    const auto change = [&](ETextLanguage language) {
        SetLanguage(language);
        WaitFor([] { return !TextCacheIsLoading(); });
    };
    change(TEXT_LANGUAGE_GERMAN);
    const std::string inGerman = AuditLanguage();
    change(TEXT_LANGUAGE_ENGLISH);
    Settle();
    return inGerman.empty() ? "" : "In German:\n" + inGerman;
}
