#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>

class Entity;
struct ModelCacheEntry;

// The models of a kind lie in models/props, in a folder of its name. Both also take the model's size as drawing box.

// "main" for the model of an entity that has only one.
void SetMainModel(Entity& entity, std::string_view name);
// The next of several models, which are drawn together.
void AddModelSlot(Entity& entity, std::string_view fileName);

// Turns the entity's box with it where it stands across; the map writes these two angles exactly.
void TurnBoxByYaw(Entity& entity);

// The name with the first of the bits that is set behind it ("main8", "part0_8"), or as it is when none is.
std::string VariantOf(std::string_view name, int32_t options, std::initializer_list<int32_t> bits,
                      std::string_view separator = {});

// Makes the model's size the entity's drawing box.
void TakeModelBounds(Entity& entity);
void TakeModelBounds(Entity& entity, const ModelCacheEntry* entry);
// Widens that box by another model.
void WidenByModelBounds(Entity& entity, const ModelCacheEntry* entry);

// How much larger than its model an entity is; only characters differ.
float ScaleOf(const Entity& entity);

// How steeply somebody aims up or down at his enemy: his arms rise by so much for each unit ahead.
float AimSlopeOf(const Entity& entity);

// One of the map's own brush models ("*12"), with its box and its place in the world.
void SetBrushModel(Entity& entity, std::string_view name);
// An unseen box in the shape of its brush model, which answers touches.
void BecomeVolume(Entity& entity);
