// What lies behind the store's pages: a colour and one of five scenes, which cross-fade with the state and
// the item on show. The item also chooses the music. The store owns it, and calls it from its handlers.
#pragma once

#include "Base/Rtl/Math.h"
#include "Engine/Frame/FrameEngineMsg.h"
#include "Engine/Model/Model.h"

class CStoreBackdrop {
public:
    static constexpr size_t SCENES = 5;

    explicit CStoreBackdrop(FrameId store) : m_store(store) {}
    // The usual music comes back.
    ~CStoreBackdrop();

    // The item may be STORE_ITEM_NONE.
    void Choose(uint32_t state, uint32_t item);
    void Update(float seconds);
    void Render(float seconds);
    // The picture that lies between the scene and the pages.
    void AddContent(uint32_t state, const FrameMsgUpdateContent& update) const;

private:
    struct Scene {
        HModel model;  // once its file has come
        TSpringDamp<float> weight{0.25f, 0, 0, 0};
    };

    const FrameId m_store;
    std::array<Scene, SCENES> m_scenes;
    TSpringDamp<Coord3f> m_color{1, {1, 0, 0}, {1, 0, 0}, {}};  // red, green and blue, up to 255
    TArray<HGrModel> m_drawList;
};
