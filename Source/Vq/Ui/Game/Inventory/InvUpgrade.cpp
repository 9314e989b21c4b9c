// The window that shows what an item will be like with an upgrade, before the player fits it for good.
#include "Engine/Controls/Markup/CtlTextMl.h"
#include "Engine/Frame/Layout/FrameScreen.h"
#include "Engine/Text/Assets.h"
#include "Vq/Item/Cli/ItemCli.h"
#include "Vq/Ui/Controls/UiPanel.h"
#include "Vq/Ui/Game/Controls/GmCtlItemImage.h"
#include "Vq/Ui/Game/Inventory/Assets.h"
#include "Vq/Ui/Game/Inventory/GmInventory.h"
#include "Vq/Ui/Game/Panels/Assets.h"

namespace {

class CUpgrade final : public CUiPanel {
    enum { CANCEL, FIT, QUESTION, DESCRIPTION, PICTURE, NAME };
    static constexpr float WIDTH = 340;

public:
    static FrameRecipe Base() { return CtlDefDlgProc(); }

    void OnFrameCreate(const GmUpgrade& upgrade) {
        constexpr uint32_t shortName = ITEM_NAME_COLORED, longName = ITEM_NAME_COLORED | ITEM_NAME_KIND;
        const auto name = [](ItemId item, uint32_t style) {
            return ItemCliValidate(item) ? ItemCliGetName(item, style) : TextEncodeId(TEXT_ID_EMPTY);
        };
        AddMarkup(QUESTION, TextEncodeId(TEXT_UPGRADE_QUESTION, name(upgrade.request.upgrade, shortName),
                                         name(upgrade.request.target, longName)));
        Create(PICTURE, GmCtlItemImageProc({0, {upgrade.preview}}));
        AddMarkup(NAME, name(upgrade.preview, longName), {.textStyle = TEXT_STYLE_HEADER1});
        AddMarkup(DESCRIPTION, ItemCliValidate(upgrade.preview)
                                   ? ItemCliGetTooltip(upgrade.preview, longName | ITEM_NAME_CUSTOM_TEXT)
                                   : TextEncodeId(TEXT_ID_EMPTY));
        AddButton(FIT, TEXT_DLG_INV_UPGRADE);
        AddButton(CANCEL, TEXT_CANCEL);
    }

    // Tells the server that the upgrade wasn't fitted.
    void OnFrameClose(bool&) override { ItemCliUpgradeCancel(); }

    void OnFrameNotify(FrameNotifyMsg& notify) override {
        notify.On(FIT, CTL_BTN_NOTIFY_CLICKED, [&] {
            ItemCliUpgradeConfirm();
            FrameDestroy(m_frame);
        });
        notify.On(CANCEL, CTL_BTN_NOTIFY_CLICKED, [&] { FrameClose(m_frame); });
    }

    void OnFrameMeasure(Coord2f available, Coord2f& desired) override {
        CUiPanel::OnFrameMeasure({std::min(available.x, WIDTH), available.y}, desired);
    }
    void Arrange(CFrameMargins& margins) override {
        const float gap = FrameGetFontHeight(m_frame) / 2;
        margins.PlaceRow(Child(QUESTION));
        margins.Shrink(gap, FRAME_MARGINS_TOP);
        UiCtlBtnPlaceRow(margins, {Child(CANCEL), Child(FIT)}, gap);
        margins.Place(Child(PICTURE), FRAME_MARGINS_TOP | FRAME_MARGINS_LEFT | FRAME_MARGINS_CONSUME_X,
                      {FrameExactly(52), FrameExactly(64)});
        margins.Shrink(gap, FRAME_MARGINS_LEFT);
        margins.PlaceRow(Child(NAME));
        margins.PlaceRow(Child(DESCRIPTION));
    }
};

}  // namespace

constinit const TFrameProc<GmUpgrade> InvUpgradeProc = FrameProcOf<CUpgrade>("InvUpgrade");
