// Texts: letters must be upright, whole and sharp, and stand evenly.
#include "Engine/Gr/Fnt/GrFont.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Sandbox/FontContent.h"
#include "Tests/Gallery/Gallery.h"

namespace {

// Lines of text from the top of the picture down, in its pixels.
class CTexts {
public:
    explicit CTexts(uint32_t ground = 0xFF303030) : m_ground(ground) {
        GrTransformIdentity(GR_TRANSFORM_PROJECTION);
        GrTransformOrthoRect(GR_TRANSFORM_PROJECTION,
                             {0, 0, static_cast<float>(GALLERY_SIZE.x), static_cast<float>(GALLERY_SIZE.y)},
                             1);
        GrTransformIdentity(GR_TRANSFORM_VIEW);
    }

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
    texts.Add(font, u"歡迎回來,冒險者。請選擇你的職業。");
    texts.Add(font, u"欢迎回来,冒险者。请选择你的职业。");
    return texts.Show();
}

GALLERY_SCENE(FontSizes) {
    CTexts texts;
    for (const uint32_t size : {12, 14, 16, 20, 24, 32, 48, 64})
        texts.Add(FontContentCreate(size), u"Hamburgefonstiv 1234 Привет 漢字 한글");
    return texts.Show();
}

GALLERY_SCENE(FontStyles) {
    const HGrFont font = FontContentCreate(24);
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
