/*
 * Builds the trader's menu from entities of kind 293, all at his own position and angles, and sets
 * their frames from showsOffers, category and place. BuildScreen has to run first; UpdateScreen
 * must then be called repeatedly, because the pictures move by one frame per call while everything
 * else jumps to its state.
 */
#include "assets/ModelCache.h"
#include "audio/SoundEventCatalogue.h"
#include "audio/SoundSystem.h"
#include "entities/EntityWorld.h"
#include "game/Services.h"
#include "objects/story/ScriptedCharacterEntity.h"
#include "world/collision/CollisionWorld.h"

#include <fmt/format.h>

// The menu is made of models. Each shows its state by its frame: categories, offers, the digits of the price, and
// pictures of the offers that roll like those of a slot machine.

namespace {

enum Part : size_t { CategoryMark = 2, CategoryPicture = 4, OfferMark = 5, FirstDigit = 6, FirstPicture = 9 };
constexpr int32_t FramesPerState = 4;
constexpr int32_t LastPictureFrame = 32;

void Tick(Entity& part) {
    Sound().StartSoundAtEntity(SoundEventCatalogue::Entry(1465), &part, 2, 55);
}

} // namespace

ScreenPartEntity::ScreenPartEntity() {
    kindId = 293;
    drawKind = DrawKind::AnimatedModel;
    renderFlags |= RenderFlag::NoLightSampling;
    drawFlags |= DrawFlag::FullBright;
}

void ScriptedCharacterEntity::BuildScreen() {
    for (size_t i = 0; i < screen.size(); ++i) {
        Entity* part = World().CreateRuntimeEntity(293);
        // The array is filled in order, so stopping here leaves the last part empty, which is what
        // UpdateScreen tests.
        if (!part) return;
        screen[i] = part;
        part->position = position;
        part->eulerAngles = eulerAngles;
        std::string name = fmt::format("models/story/vendor/{}{}.trx", i >= FirstPicture ? "row" : "part", i);
        part->modelIndex = Models().GetModelIndexAndEntry(name, part->model);
        ModelCache::SetEntityBoundsFromModel(*part, true);
        Collision().LinkEntity(*part);
    }
}

void ScriptedCharacterEntity::UpdateScreen() {
    if (!screen.back()) return;
    screen[CategoryMark]->frame = showsOffers ? 0 : category;
    screen[CategoryPicture]->frame = showsOffers ? category * FramesPerState : 0;
    screen[OfferMark]->frame = showsOffers ? place : 0;
    int32_t price = showsOffers ? Selected().price : 0;
    // A price of 275 gives 2, 7 and 5. The hundreds aren't cut to one digit, so prices must stay
    // below 1000.
    ShowDigit(FirstDigit, price / 100);
    ShowDigit(FirstDigit + 1, price / 10 % 10);
    ShowDigit(FirstDigit + 2, price % 10);
    RollPictures();
}

void ScriptedCharacterEntity::ShowDigit(size_t part, int32_t digit) {
    int32_t frameOfDigit = digit * FramesPerState;
    // Returns early to tick only when the digit changes; a 7 is frame 28.
    if (screen[part]->frame == frameOfDigit) return;
    screen[part]->frame = frameOfDigit;
    Tick(*screen[part]);
}

void ScriptedCharacterEntity::RollPictures() {
    for (size_t i = FirstPicture; i < screen.size(); ++i) {
        Entity& picture = *screen[i];
        if (!showsOffers) picture.frame = 0;
        // Category 1 stops at frame 4: from 30 the picture goes through 31, 32 and 0 up to 4, in
        // seven calls. A category above 8 would lie beyond frame 32 and keep it rolling.
        if (!showsOffers || picture.frame == category * FramesPerState) continue;
        picture.frame = picture.frame < LastPictureFrame ? picture.frame + 1 : 0;
        Tick(picture);
    }
}
