// The background of the store's pages: a colour and one of five scenes. They cross-fade with the store's
// state and the shown item, which also chooses the music. A member of the store's class.
#pragma once

#include "Base/Rtl/Math.h"
#include "Engine/Frame/FrameEngineMsg.h"
#include "Engine/Model/Model.h"

class CStoreBackdrop {
public:
    static constexpr size_t SCENES = 5;

    explicit CStoreBackdrop(FrameId store) : m_store(store) {}
    // Restores the usual music.
    ~CStoreBackdrop();

    // `item` may be STORE_ITEM_NONE.
    void Choose(uint32_t state, uint32_t item);
    void Update(float seconds);
    void Render(float seconds);
    // Adds the picture between the scene and the pages.
    void AddContent(uint32_t state, const FrameMsgUpdateContent& update) const;

private:
    struct Scene {
        HModel model;  // null until its file is there
        TSpringDamp<float> weight{0.25f, 0, 0, 0};
    };

    const FrameId m_store;
    std::array<Scene, SCENES> m_scenes;
    TSpringDamp<Coord3f> m_color{1, {1, 0, 0}, {1, 0, 0}, {}};  // red, green and blue, up to 255
    TArray<HGrModel> m_drawList;
};
