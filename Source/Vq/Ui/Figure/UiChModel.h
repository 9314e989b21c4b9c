// A character outside the world: behind the character selection, on a card, or in character creation. All
// views that show it share it. On the interactive thread.
//
//     const auto figure = std::make_shared<UiChModel>();
//     figure->SetComposite(appearance);
//     figure->DressStarter(chapter, color);
//
//     CpsUpdatePending();                         // once in each frame
//     figure->Update(seconds);
//     figure->AppendModels(drawList);             // for each view that shows him
#pragma once

#include <memory>

#include "Vq/Ui/Figure/UiCharModel.h"

constexpr uint32_t UI_CH_POINT_HEAD = 0x9A20, UI_CH_POINT_CHEST = 0x8EBF;
constexpr uint32_t UI_CH_SEQUENCE_IDLE = 0x8985FC38;

// Heights in world units. All 0 until the figure has been posed.
struct UiChHeights {
    float current = 0;
    float smallest = 0, largest = 0;  // at the ends of the body's scale
};

class UiChModel {
public:
    UiChModel() = default;
    UiChModel(const UiChModel&) = delete;
    UiChModel& operator=(const UiChModel&) = delete;
    ~UiChModel();

    // Another race, sex or profession creates a new composite without clothes.
    void SetComposite(uint32_t appearance);
    // Creates the composite anew, for a setting that affects only new models. The clothes are lost.
    void Rebuild();
    uint32_t GetAppearance() const { return m_appearance; }
    bool HasComposite() const { return bool(m_composite); }

    // The functions down to PlayIdle need a composite.
    void SetItem(uint32_t compositeId, uint16_t dye, uint32_t material);
    void ClearItems();
    // A colour that no new character can have is replaced by a random one.
    void DressStarter(uint32_t chapter, uint32_t color);
    void SetEquipSlot(uint32_t itemId, uint32_t slot);
    // Plays a random one of the sequences with the id. Flags are EModelPlayFlags.
    void PlayIdle(uint32_t sequence = UI_CH_SEQUENCE_IDLE, uint32_t playFlags = 0);

    void Place(const Coord3f& position, const Coord3f& forward);
    // Makes this figure's composite, and any later one, that of the controlled player, until another figure
    // takes over.
    void MakeControlled();
    // The next update starts at a random phase, so that a row of figures doesn't breathe in step.
    void RequestRestart() { m_restarts = true; }

    // Poses the model, and appends what is to be drawn to the list, if one is given.
    void Update(float seconds, TArray<HGrModel>* drawList = nullptr);
    // The models of the last update.
    std::span<const HGrModel> GetModels() const { return m_drawList; }
    void AppendModels(TArray<HGrModel>& drawList) const;

    // Appends to `positions` and `directions`. Nothing until the model is loaded.
    void GetLinkPoints(uint32_t key, TArray<Coord3f>& positions, TArray<Coord3f>* directions = nullptr) const;
    std::optional<Coord3f> FindLinkPoint(uint32_t key) const;
    float GetScale() const;
    UiChHeights GetHeights() const;

private:
    uint32_t m_appearance = 0;
    HCompositePlayer m_composite;
    HModel m_model;
    Coord3f m_position = {}, m_forward = MODEL_FORWARD;
    std::array<uint32_t, ITEM_EQUIP_SLOTS> m_itemIds = {};
    TArray<HGrModel> m_drawList;
    float m_sequenceSeconds = 0;
    bool m_restarts = false;
    mutable TArray<Coord3f> m_points;  // keeps its storage for FindLinkPoint
};
using UiChModelPtr = std::shared_ptr<UiChModel>;
