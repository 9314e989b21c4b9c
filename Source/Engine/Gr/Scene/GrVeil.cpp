#include "Engine/Gr/Scene/GrVeil.h"

#include "Engine/Gr/Scene/GrModelObject.h"

void CGrVeils::Add(std::span<const HGrModel> models) {
    for (const HGrModel& model : models) HandleGetObject(model)->isVeil = true;
    m_models.Append(models);
}

void CGrVeils::Clear() {
    for (const HGrModel& model : m_models) HandleGetObject(model)->isVeil = false;
    m_models.Clear();
}
