// The game view's children. Creates them from the table of panels, and keeps the reasons why each is hidden.
// A child is visible while there is no such reason.
#pragma once

#include <unordered_map>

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
    auto Send(GmChildCode code, const TFrameMsg<Data, Reply>& message,
              const std::type_identity_t<Data>& data = {}) const {
        return GmSend(Get(code), message, data);
    }

    FrameId Create(GmChildCode code, const GmChild& child, const GmChildDesc& desc = {});
    // Both functions destroy existing children with the code first.
    FrameId Replace(GmChildCode code, const GmChild& child, const GmChildDesc& desc = {});
    FrameId ReplaceWithWindow(GmChildCode code, const GmChild& child, uint32_t styles,
                              uint32_t windowFlags = 0);
    void Destroy(GmChildCode code) const;

    // Also while there is no such child.
    void SetShown(GmChildCode code, EGmShowType type, bool show);
    bool IsHidden(GmChildCode code) const { return m_hidden.contains(code); }
    bool IsHiddenBy(GmChildCode code, EGmShowType type) const;
    // Shows or hides all of the HUD, for a cinematic or the world map.
    void ShowHud(EGmShowType type, bool show);
    bool IsHudHiddenBy(EGmShowType type) const { return IsHiddenBy(CONTROL_BUNDLE, type); }
    // Shows or hides an observer's further party windows with the first one.
    void ShowSpawnedParties() const;
    void ForgetReasons() { m_hidden.clear(); }

private:
    const FrameId m_view;
    std::unordered_map<uint32_t, uint32_t> m_hidden;  // by code: a bit for each reason
};
