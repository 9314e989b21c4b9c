// The game view's children: makes them from their rows, and keeps why each is hidden. A child is shown while
// no reason speaks against it.
#pragma once

#include "Vq/Ui/Game/Panels/GmCodes.h"
#include "Vq/Ui/Game/Panels/GmRow.h"

enum EGmShowType : uint8_t { SHOW_OWN_CONDITION, SHOW_CINEMATIC, SHOW_WORLD_MAP, SHOW_CUSTOMIZE, SHOW_TYPES };

struct GmChildDesc {
    uint32_t styles = 0;
    int32_t layer = 0;
    std::u16string_view name = {};
};

class CGmViewFrames {
public:
    explicit CGmViewFrames(FrameId view) : m_view(view) {}

    FrameId Get(GmChildCode code) const { return FrameGetChild(m_view, code); }
    bool Has(GmChildCode code) const { return static_cast<bool>(Get(code)); }
    template <class Data, class Reply>
    auto Send(GmChildCode code, TFrameMsg<Data, Reply> message,
              const std::type_identity_t<Data>& data = {}) const {
        return GmSend(Get(code), message, data);
    }

    FrameId Create(GmChildCode code, const GmChild& child, const GmChildDesc& desc = {});
    // Both in the place of those that have the code.
    FrameId Replace(GmChildCode code, const GmChild& child, const GmChildDesc& desc = {});
    FrameId ReplaceWithWindow(GmChildCode code, const GmChild& child, uint32_t styles,
                              uint32_t windowFlags = 0);
    void Destroy(GmChildCode code) const;

    // For dialogs and codes below CONTROL_DIRECTLY_MAPPED_TERM, also while there is no such child.
    void SetShown(GmChildCode code, EGmShowType type, bool show);
    bool IsHidden(GmChildCode code) const { return m_hidden.at(code); }
    bool IsHiddenBy(GmChildCode code, EGmShowType type) const { return m_hidden.at(code) >> type & 1; }
    // For a cinematic, or the world map.
    void ShowHud(EGmShowType type, bool show);
    bool IsHudHiddenBy(EGmShowType type) const { return IsHiddenBy(CONTROL_BUNDLE, type); }
    // An observer's further party windows follow the first.
    void ShowSpawnedParties() const;
    void ForgetReasons() { m_hidden = {}; }

private:
    const FrameId m_view;
    std::array<uint8_t, uint32_t{CONTROL_LATER_DIALOG_FIRST} + DLGS> m_hidden = {};
};
