#include "Vq/Ui/Game/Skills/Bar/GmSkBar.h"

#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Input/FrameTip.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstSkill.h"
#include "Vq/Mission/Cli/MissionCli.h"
#include "Vq/Ui/Controls/UiInput.h"
#include "Vq/Ui/Game/Panels/GmAgentMsg.h"
#include "Vq/Ui/Game/Panels/GmSkillMsg.h"
#include "Vq/Ui/Game/Skills/Bar/Assets.h"

namespace {

// How the bar looks at an edge of the screen, and where its tips go.
struct Dock {
    bool isUpright, isMirrored;
    uint32_t tipOn, tipBy;
    Coord2f tipOffset;
};
enum { BOTTOM, LEFT, RIGHT, TOP };
constexpr Dock DOCKS[] = {
    {false, false, FRAME_TIP_TOP | FRAME_TIP_LEFT, FRAME_TIP_BOTTOM | FRAME_TIP_LEFT, {0, 18}},
    {true, false, FRAME_TIP_TOP | FRAME_TIP_RIGHT, FRAME_TIP_TOP | FRAME_TIP_LEFT, {18, 0}},
    {true, true, FRAME_TIP_TOP | FRAME_TIP_LEFT, FRAME_TIP_TOP | FRAME_TIP_RIGHT, {-18, 0}},
    {false, true, FRAME_TIP_BOTTOM | FRAME_TIP_LEFT, FRAME_TIP_TOP | FRAME_TIP_LEFT, {0, -18}},
};

// Marks the half of the bar that one of the gamepad's modifiers reaches.
class CModifier final : public CFrameClass {
public:
    void OnFrameCreate(uint32_t modifier) {
        m_modifier = modifier;
        FrameIgnoreMouse(m_frame);
    }
    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        const float side = std::min(update.size.y, 64.f);
        if (update.HasLayer(FRAME_CONTENT_BACKGROUND))
            FrameAddArt(m_frame, {0, 0, side, side}, PICTURE_SKILL_BAR_MODIFIER, FRAME_CONTENT_BACKGROUND);
        const auto glyph = UiInputGetCommandGlyph(FrameGetGamepadModifierKey(m_modifier));
        if (glyph && update.HasLayer(FRAME_CONTENT_DECORATION))
            FrameAddImage(m_frame, {-2, -2, 24, 24}, glyph->list, glyph->image, FRAME_CONTENT_DECORATION);
    }

private:
    uint32_t m_modifier = 0;
};
constinit const TFrameProc<uint32_t> GmSkModifierProc = FrameProcOf<CModifier>("GmSkModifier");

class CSkBar final : public CFrameClass {
    static constexpr uint32_t SLOTS = CHAR_SKILL_HOTKEYS, HALF = SLOTS / 2;
    static constexpr uint32_t FIRST_MODIFIER = SLOTS + 1;  // the slots' codes are their hot keys

public:
    void OnFrameCreate() {
        const uint32_t styles =
            FrameTestStyles(m_frame, SKILL_SLOT_STYLE_ALWAYS_TIP | SKILL_SLOT_STYLE_DECK_BUILDER_BUTTON |
                                         SKILL_SLOT_STYLE_PLAYED);
        for (uint32_t slot = 0; slot < SLOTS; ++slot) Create(slot, GmSkSlotProc(slot), styles);
        SetDock(DOCKS[BOTTOM]);
        ShowModifiers(FrameIsGamepadActive());
        FrameRegisterMsg(m_frame, FRAME_MSG_GAMEPAD_USER);
    }

    void OnMessage(FrameMsg& msg) override {
        msg.On(GM_SKILL_BAR_MSG_SET_AGENT, [&](AgentId agent) {
            for (uint32_t slot = 0; slot < SLOTS; ++slot) FrameSendMsg(Child(slot), GM_MSG_SET_AGENT, agent);
        });
        msg.On(GM_SKILL_BAR_MSG_GET_ICON_SIZE,
               [&](const FrameNothing&, Coord2f& size) { size = FrameGetClientSize(Child(0)); });
        msg.On(FRAME_MSG_GAMEPAD_USER,
               [&](const FrameMsgGamepadUser& user) { ShowModifiers(user.isActive); });
    }

    void OnFrameRect(const FrameMsgRectChanged& rect) override {
        const Coord2f fromMiddle = rect.position + (rect.size - rect.parentSize) * 0.5f;
        const bool isUpright = rect.size.y > rect.size.x;
        SetDock(DOCKS[isUpright ? (fromMiddle.x > 0 ? RIGHT : LEFT) : (fromMiddle.y > 0 ? TOP : BOTTOM)]);
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        const Grid grid = ComputeGrid(available);
        desired =
            Coord2f{static_cast<float>(grid.columns), static_cast<float>(SLOTS / grid.columns)} * grid.side;
    }

    void OnFrameLayout(const FrameMsgLayout& layout) override {
        const Grid grid = ComputeGrid(layout.size);
        for (uint32_t slot = 0; slot < SLOTS; ++slot) {
            const Coord2f cell = {static_cast<float>(slot % grid.columns),
                                  static_cast<float>(slot / grid.columns + 1)};
            const Coord2f offset = cell * grid.side + (slot >= HALF ? grid.gap : Coord2f{});
            const Coord2f position = {offset.x, layout.size.y - offset.y}, size = {grid.side, grid.side};
            FrameSetPosSize(Child(slot), position, size);
            if (const FrameId modifier = Child(FIRST_MODIFIER + slot / HALF); modifier && slot % HALF == 0)
                FrameSetPosSize(modifier, position, size);
        }
    }

    void OnFrameUpdateContent(const FrameMsgUpdateContent& update) override {
        constexpr float ENDS = 16, OUTWARDS = 11, INWARDS = 7;
        if (!HasStyle(SKILL_BAR_STYLE_BACKGROUND) || !update.HasLayer(FRAME_CONTENT_BACKGROUND)) return;
        const auto across = [&](float breadth) {
            return m_dock->isMirrored ? std::pair(breadth + OUTWARDS, -INWARDS)
                                      : std::pair(-OUTWARDS, breadth + INWARDS);
        };
        const auto [width, height] = update.size;
        const auto [from, to] = across(m_dock->isUpright ? width : height);
        const RectF rect =
            m_dock->isUpright ? RectF{from, -ENDS, to, height + ENDS} : RectF{-ENDS, from, width + ENDS, to};
        const PictureAsset& locked =
            m_dock->isUpright ? PICTURE_SKILL_BAR_LOCKED_UPRIGHT : PICTURE_SKILL_BAR_LOCKED;
        const PictureAsset& open =
            m_dock->isUpright ? PICTURE_SKILL_BAR_OPEN_UPRIGHT : PICTURE_SKILL_BAR_OPEN;
        FrameAddArtFrameThirds(m_frame, rect, m_isOpen ? open : locked, FRAME_CONTENT_BACKGROUND);
    }

private:
    struct Grid {
        uint32_t columns;
        float side;
        Coord2f gap;  // between the halves of the row or column
    };

    Grid ComputeGrid(Coord2f size) const {
        constexpr float GAMEPAD_GAP = 6;
        if (size.y == 0) return {SLOTS, 0, {}};
        const auto misfit = [&](uint32_t columns) {
            return std::abs(static_cast<float>(columns * columns) / SLOTS - size.x / size.y);
        };
        const uint32_t columns =
            HasStyle(SKILL_BAR_STYLE_ONE_ROW) ? SLOTS : std::ranges::min({1u, 2u, 4u, 8u}, {}, misfit);
        const float width = FrameIsGamepadActive() ? GAMEPAD_GAP : 0;
        const Coord2f gap = {columns == SLOTS ? width : 0, columns == 1 ? width : 0}, room = size - gap;
        const float side =
            std::min(room.x / static_cast<float>(columns), room.y / static_cast<float>(SLOTS / columns));
        return {columns, std::max(side, 0.f), gap};
    }

    void SetDock(const Dock& dock) {
        if (std::exchange(m_dock, &dock) == &dock) return;
        for (uint32_t slot = 0; slot < SLOTS; ++slot)
            FrameSetTipPlacement(Child(slot), dock.tipOn, dock.tipBy, dock.tipOffset);
        FrameClearContent(m_frame);
    }

    void ShowModifiers(bool isShown) const {
        for (uint32_t half = 0; half < 2; ++half) {
            FrameDestroy(Child(FIRST_MODIFIER + half));
            if (isShown) FrameSetLayer(Create(FIRST_MODIFIER + half, GmSkModifierProc(half + 1)), 1);
        }
        FrameInvalidateLayout(m_frame);
    }

    const bool m_isOpen = MissionCliIsInOutpost();
    const Dock* m_dock = nullptr;
};

}  // namespace

constinit const TFrameProc<> GmSkBarProc = FrameProcOf<CSkBar>("GmSkBar");

uint32_t GmSkBarGetHudStyles() {
    return SKILL_SLOT_STYLE_PLAYED | SKILL_BAR_STYLE_BACKGROUND |
           (MissionCliIsInOutpost() ? SKILL_SLOT_STYLE_DECK_BUILDER_BUTTON : 0);
}
