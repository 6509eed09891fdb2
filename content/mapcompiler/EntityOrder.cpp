#include "mapcompiler/EntityOrder.h"

#include "sourcetext/SourceError.h"

#include <map>

#include <fmt/format.h>

namespace {

constexpr int FirstSlot = 34; // before it stand the world, the player and the parts that shots are tested against

// Nothing but a place, and it takes just one slot.
const SourceEntity FloorPoint{.keys = {{"classname", "second_plain_point"}}};

// Lamps take just one slot too, whatever their order.
bool IsFiller(const SourceEntity& entity) {
    return entity.slot == 0 && *entity.Find("classname") == "light";
}

} // namespace

std::vector<const SourceEntity*> OrderBySlots(const MapSource& source) {
    std::map<int, const SourceEntity*> placed;
    std::vector<const SourceEntity*> fillers, others;
    for (const SourceEntity& entity : source.entities) {
        if (&entity == &source.entities.front()) continue;
        if (entity.slot == 0) {
            (IsFiller(entity) ? fillers : others).push_back(&entity);
        } else if (entity.slot < FirstSlot || !placed.emplace(entity.slot, &entity).second) {
            throw SourceError(entity.place.file, entity.place.line, fmt::format("slot {} isn't free", entity.slot));
        }
    }

    std::vector<const SourceEntity*> order{&source.entities.front()};
    auto filler = fillers.begin();
    int slot = FirstSlot;
    for (auto [wanted, entity] : placed) {
        for (; slot < wanted; ++slot)
            order.push_back(filler != fillers.end() ? *filler++ : &FloorPoint);
        order.push_back(entity);
        ++slot;
    }
    order.insert(order.end(), filler, fillers.end());
    order.insert(order.end(), others.begin(), others.end());
    return order;
}
