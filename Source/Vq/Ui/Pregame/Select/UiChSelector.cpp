#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Vq/Ui/Figure/UiChPortrait.h"
#include "Vq/Ui/Pregame/Cards/UiCardSelect.h"
#include "Vq/Ui/Pregame/Select/Assets.h"
#include "Vq/Ui/Pregame/Select/IUiCharSelect.h"
#include "Vq/Ui/Pregame/Slots/UiSlotOrder.h"

namespace {

const PictureAsset& GetRegionPicture(const NetCharacterInfo& character) {
    static constexpr PictureAsset pictures[] = {
        PICTURE_REGION_GATE,    PICTURE_REGION_TOWN,   PICTURE_REGION_COUNTRY, PICTURE_REGION_ARENA,
        PICTURE_REGION_RUIN,    PICTURE_REGION_SQUARE, PICTURE_REGION_WOOD,    PICTURE_REGION_PASTURE,
        PICTURE_REGION_MARKET,  PICTURE_REGION_GARDEN, PICTURE_REGION_KILNS,   PICTURE_REGION_RIVER,
        PICTURE_REGION_MILL,    PICTURE_REGION_HAMLET, PICTURE_REGION_BRIDGE,  PICTURE_REGION_CROSSROADS,
        PICTURE_REGION_JETTY,   PICTURE_REGION_LAGOON, PICTURE_REGION_BEACH,   PICTURE_REGION_LAKE,
        PICTURE_REGION_HARBOUR, PICTURE_REGION_DUSK,   PICTURE_REGION_HAMLET,  PICTURE_REGION_HARBOUR,
        PICTURE_REGION_RIVER,   PICTURE_REGION_GATE,   PICTURE_REGION_GATE};
    const auto summary = UiSlotsReadSummary(character);
    const size_t region = summary && summary->mission < MISSIONS
                              ? ConstMissionGetClientData(summary->mission).region
                              : std::size(pictures);
    return region < std::size(pictures) ? pictures[region] : PICTURE_REGION_PASTURE;
}

class CUiChSelector final : public CFrameClass {
    enum { CAROUSEL };
    static constexpr uint32_t VISIBLE_CARDS = 8;
    static constexpr Coord2u PORTRAIT_DIMS = {128, 128};

    struct Card {
        std::u16string name;
        UiChModelPtr model;  // null for a free slot
        HGrModel backdrop;
    };

public:
    void OnFrameCreate() {
        FrameIgnoreMouse(m_frame);
        Create(CAROUSEL,
               UiCardSelectProc({.cardSize = {0.4f, 0.4f}, .bulge = 1, .visibleCards = VISIBLE_CARDS}),
               FRAME_STYLE_FILL_PARENT);
        for (uint32_t index = 0; index < VISIBLE_CARDS; ++index) m_portraits.emplace_back(PORTRAIT_DIMS);
        FrameRegisterMsg(m_frame, FRAME_MSG_PREPARE);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(UI_CH_SELECTOR_MSG_ADD, [&](const UiChCard& card) { Add(card); });
        msg.On(UI_CH_SELECTOR_MSG_CLEAR, [&] {
            FrameSendMsg(Child(CAROUSEL), UI_CARD_MSG_CLEAR);
            m_cards.Clear();
        });
        msg.On(UI_CH_SELECTOR_MSG_SELECT, [&](std::u16string_view name) {
            if (const auto index = Find(name)) UiCardSelectSetSelection(Child(CAROUSEL), *index);
        });
        msg.On(UI_CH_SELECTOR_MSG_GET_SELECTION,
               [&](std::optional<uint32_t>& index) { index = UiCardSelectGetSelection(Child(CAROUSEL)); });
        msg.On(UI_CH_SELECTOR_MSG_RENAME, [&](const UiChRenamed& renamed) {
            if (const auto index = Find(renamed.oldName)) m_cards[*index].name = renamed.newName;
        });
    }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(CAROUSEL, UI_CARD_NOTIFY_SELECTED, [&](const UiCardChoice& choice) {
            FrameNotify(m_frame, UI_CH_SELECTOR_NOTIFY_CHOSEN,
                        {m_cards[choice.index].name, choice.isActivated});
        });
    }

    // The band's right half is the left one mirrored.
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        if (!update.HasLayer(FRAME_CONTENT_DECORATION)) return;
        constexpr float ornamentWidth = 384, stretched = 4;
        constexpr FrameInsets border = {ornamentWidth, 0, stretched, 0};
        for (const float edge : {0.0f, update.size.x})
            FrameAddArtFrame(m_frame, {edge, 0, update.size.x / 2, PICTURE_SELECT_BAND.dims.y}, border,
                             PICTURE_SELECT_BAND, FRAME_CONTENT_DECORATION);
    }

    void OnFramePrepare(float) override {
        if (!FrameIsVisible(m_frame)) return;
        constexpr Coord3f headOfNobody = {0, 0, -60}, fromHead = {0, 77.07708f, 27.727728f};
        constexpr float fovRadians = 0.21055f;
        for (uint32_t index = 0; index < m_cards.size(); ++index) {
            const Card& card = m_cards[index];
            if (!card.model || !FrameSendMsg(Child(CAROUSEL), UI_CARD_MSG_IS_IN_VIEW, index)) continue;
            const Coord3f head = card.model->FindLinkPoint(UI_CH_POINT_HEAD).value_or(headOfNobody);
            GetPortrait(index).Render(card.model->GetModels(),
                                      {head + fromHead, head, std::tan(fovRadians / 2), card.backdrop});
        }
    }

private:
    // Only neighbouring cards are visible, so no two visible cards share a portrait.
    const CUiChPortrait& GetPortrait(size_t index) const { return m_portraits[index % VISIBLE_CARDS]; }

    void Add(const UiChCard& card) {
        const CUiChPortrait& portrait = GetPortrait(m_cards.size());
        const bool hasPortrait = card.model && portrait.IsUsable();
        m_cards.Add({std::u16string(card.character.name), card.model,
                     hasPortrait ? UiChPortraitCreateBackdrop(GetRegionPicture(card.character)) : nullptr});
        UiCardSelectAdd(Child(CAROUSEL), {hasPortrait ? portrait.GetMaterial() : m_freeCard});
    }

    std::optional<uint32_t> Find(std::u16string_view name) const {
        for (uint32_t index = 0; index < m_cards.size(); ++index)
            if (m_cards[index].model && m_cards[index].name == name) return index;
        return {};
    }

    const HGrMaterial m_freeCard = UiCardCreateMaterial(PICTURE_SELECT_FREE_CARD);
    std::vector<CUiChPortrait> m_portraits;
    TArray<Card> m_cards;
};

}  // namespace

constinit const TFrameProc<> UiChSelectorProc = FrameProcOf<CUiChSelector>("UiChSelector");
