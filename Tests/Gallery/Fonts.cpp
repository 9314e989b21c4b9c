// Texts: letters must be upright, whole and sharp, and stand evenly.
#include "Engine/Gr/Fnt/FntShared.h"
#include "Engine/Gr/Fnt/GrFont.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Sandbox/Content/Font/FontContent.h"
#include "Tests/Gallery/Gallery.h"

namespace {

// Lines of text from the top of the picture down, in its pixels.
class CTexts {
public:
    explicit CTexts(uint32_t ground = 0xFF303030) : m_ground(ground) { GrTransformPixels(); }

    void Add(const HGrFont& font, std::u16string_view text, float height, uint32_t flags = 0,
             uint32_t color = 0xFFFFFFFF, const RectF* clip = nullptr) {
        m_y -= height + 2;
        m_models.Add(GrFontBuildModel(font, text, height, {8, m_y, 0.5f}, color, flags, clip));
        GrModelSetCamera(m_models.Top());
    }
    void Add(const HGrFont& font, std::u16string_view text) {
        Add(font, text, static_cast<float>(GrFontGetCellSize(font).y));
    }

    GalleryScene Show() const {
        return {.draw = [models = m_models, ground = m_ground] {
            GrDeviceClear(GR_CLEAR_COLOR, ground);
            GrDeviceRenderModels(models);
        }};
    }

private:
    const uint32_t m_ground;
    TArray<HGrModel> m_models;
    float m_y = static_cast<float>(GALLERY_SIZE.y) - 4;
};

}  // namespace

GALLERY_SCENE(FontBuiltIn) {
    const HGrFont font = GrFontCreateDefault();
    CTexts texts;
    texts.Add(font, u"!\"#$%&'()*+,-./0123456789:;<=>?@");
    texts.Add(font, u"ABCDEFGHIJKLMNOPQRSTUVWXYZ[\\]^_`");
    texts.Add(font, u"abcdefghijklmnopqrstuvwxyz{|}~");
    texts.Add(font, u"The quick brown fox jumps over the lazy dog.");
    texts.Add(font, u"The quick brown fox jumps over the lazy dog at 12:45 on the 3rd day!", 14);
    texts.Add(font, u"To AVATAR: Type \"Yes\" (or No)?", 42);
    return texts.Show();
}

GALLERY_SCENE(FontLanguages) {
    const HGrFont font = FontContentCreate(20);
    CTexts texts;
    texts.Add(font, u"Welcome back. Your guild has 12 new messages.");
    texts.Add(font, u"Où est le château? Là-bas, à l'orée de la forêt.");
    texts.Add(font, u"Der Händler verkauft größere Äxte für 250 Gold.");
    texts.Add(font, u"¿Dónde está la montaña? ¡Mañana será otro día!");
    texts.Add(font, u"Perché non è più lì? Città e virtù.");
    texts.Add(font, u"Zażółć gęślą jaźń. Wybierz swoją drużynę.");
    texts.Add(font, u"Съешь ещё этих мягких французских булок.");
    texts.Add(font, u"다람쥐 헌 쳇바퀴에 타고파. 전투를 시작합니다!");
    texts.Add(font, u"いろはにほへと ちりぬるを。戦いが始まる!");
    texts.Add(font, u"歡迎回來，冒險者。請選擇你的職業。");
    texts.Add(font, u"欢迎回来，冒险者。请选择你的职业。");
    return texts.Show();
}

// Lines end where the next word wouldn't fit, or between any two characters where words have no spaces.
GALLERY_SCENE(FontParagraphs) {
    const HGrFont font = FontContentCreate(16);
    CTexts texts;
    for (std::u16string_view text : {
             u"The road to the mountains is long, and whoever leaves the city should take provisions for "
             u"three "
             u"days. Ask the innkeeper about the old bridge before you set out.",
             u"Дорога в горы долгая, и тот, кто покидает город, должен взять припасы на три дня. Спросите "
             u"трактирщика о старом мосте, прежде чем отправиться в путь.",
             u"산으로 가는 길은 멀기 때문에 도시를 떠나는 사람은 사흘치 식량을 챙겨야 합니다. 출발하기 전에 "
             u"여관 "
             u"주인에게 오래된 다리에 대해 물어보세요.",
             u"山への道は長いので、街を出る者は三日分の食料を持っていくべきです。出発する前に、宿屋の主人に古"
             u"い橋のこと"
             u"を聞いてください。",
             u"通往山區的路途遙遠，離開城市的人應該帶上三天的乾糧。出發之前，請向旅店老闆打聽那座古老的橋。",
         })
        while (!text.empty()) {
            size_t fit = GrFontMeasureText(font, text, 16, 0, GALLERY_SIZE.x - 16).characters;
            const size_t space = text.substr(0, fit).rfind(u' ');
            if (fit < text.size() && space != text.npos) fit = space + 1;
            texts.Add(font, text.substr(0, fit));
            text.remove_prefix(fit);
        }
    return texts.Show();
}

GALLERY_SCENE(FontSizes) {
    CTexts texts;
    for (const uint32_t size : {12, 14, 16, 20, 24, 32, 48, 64}) {
        const std::u16string_view text = size == 12 || size == 16 || size == 32
                                             ? u"Hamburgefonstiv 1234 Привет 漢字 한글"
                                             : u"Hamburgefonstiv 1234 Привет";
        texts.Add(FontContentCreate(size, text), text);
    }
    return texts.Show();
}

GALLERY_SCENE(FontStyles) {
    const HGrFont font = FontContentCreate(24, u"A");
    constexpr struct {
        const char16_t* text;
        uint32_t flags;
        uint32_t color;
    } styles[] = {
        {u"Plain, in the colour of parchment", 0, 0xFFFFEAB8},
        {u"Bold words weigh more", GR_FONT_FLAG_BOLD, 0xFFFFFFFF},
        {u"Dark on light, selected", GR_FONT_FLAG_INVERSE, 0xFFE0E0E0},
        {u"An outline against any ground", GR_FONT_FLAG_OUTLINE, 0xFFFFD040},
        {u"The shadow falls below", GR_FONT_FLAG_SHADOW, 0xFF80C0FF},
        {u"The shadow falls above", GR_FONT_FLAG_SHADOW_UP, 0xFF80FF80},
        {u"A dark glow, which goes on evenly where a long line continues in another band", GR_FONT_FLAG_GLOW,
         0xFFFFF5DF},
        {u"Struck out", GR_FONT_FLAG_STRIKE, 0xFFC0C0C0},
        {u"Underlined", GR_FONT_FLAG_UNDERLINE, 0xFFFFFFFF},
        {u"_File  Save _As  snake__case", GR_FONT_FLAG_ACCEL, 0xFFFFFFFF},
        {u"Half transparent", GR_FONT_FLAG_GLOW, 0x80FFFFFF},
    };
    CTexts texts(0xFF6A7B52);
    for (const auto& [text, flags, color] : styles) texts.Add(font, text, 24, flags, color);
    // Cut off on all sides.
    const RectF clip = {20, 50, 200, 62};
    texts.Add(font, u"Only the middle of this line", 24, 0, 0xFFFFFFFF, &clip);
    return texts.Show();
}

// The textures that all texts share, with what is in use on them.
GALLERY_SCENE(FontSheets) {
    const HGrFont font = FontContentCreate(20), small = FontContentCreate(13);
    CTexts texts(0xFF402020);
    for (const char16_t* text :
         {u"Cancel", u"OK", u"Inventory", u"Skills and Attributes", u"취소", u"キャンセル",
          u"A line of text that is longer than a sheet is wide", u"Отмена", u"選擇"}) {
        texts.Add(font, text, 20, GR_FONT_FLAG_GLOW);
        texts.Add(small, text, 13, 0, 0xFFFFD080);
    }
    const auto& sheets = CFntShared::Get()->GetSheets();
    ASSERT(sheets.Count() <= 2);
    TArray<HGrModel> models;
    for (size_t i = 0; i < sheets.Count(); ++i) {
        const float x = 40 + 300 * static_cast<float>(i);
        const GrSheetPlace sheet = {GrTextureSheetGetTexture(sheets[i]), {0, 0, 256, 256}};
        models.Add(GrBuildImageModel({x, 50, x + 256, 306}, 0.5f, sheet));
        GrModelSetCamera(models.Top());
    }
    return {.draw = [=] {
        GrDeviceClear(GR_CLEAR_COLOR, 0xFF402020);
        GrDeviceRenderModels(models);
    }};
}

GALLERY_SCENE(FontFaces) {
    CTexts texts(0xFF1A2438);
    for (uint32_t i = 0; i < FONT_INDICES; ++i) {
        constexpr std::u16string_view text = u"The Harbour Guild pays 1,375 gold (Ågot's fjord), Щит и меч.";
        const ConstGlyphFile glyphs = ConstFontGetGlyphFile(i, FONT_RANGE_ASCII);
        texts.Add(FontContentCreate(glyphs.height, text, glyphs.face), text);
    }
    return texts.Show();
}
