#include "assets/ModelCache.h"
#include "assets/sounds/ThingSounds.h"
#include "entities/Character.h"
#include "entities/GameState.h"
#include "foundation/GameMath.h"
#include "input/InputManager.h"
#include "objects/trader/Trader.h"
#include "world/collision/CollisionWorld.h"
#include "world/EntityModels.h"
#include "world/EntityWorld.h"
#include "world/sound/SoundSystem.h"

#include <fmt/format.h>

// The menu is made of models. Each shows its state by its frame: categories, offers, the digits of the price, and
// pictures of the offers that roll like those of a slot machine.

namespace {

enum Part : size_t {
    Counter,
    Man,
    CategoryMark = 2,
    CategoryPicture = 4,
    OfferMark = 5,
    FirstDigit = 6,
    FirstPicture = 9
};

// Of the two boards with their rows.
constexpr float BoardMiddle = 60, HalfBoard = 32, TopRow = 95.5f, RowHeight = 9.5f;

float HeightOfRow(int32_t row) {
    return TopRow - RowHeight * static_cast<float>(row - 1);
}

void Tick(Entity& part) {
    Sound().Play(ThingSound::Tick, &part);
}

} // namespace

ScreenPart::ScreenPart() {
    kindId = Kind;
    drawn.kind = DrawKind::AnimatedModel;
}

void Trader::BuildScreen(std::string_view man) {
    for (size_t i = 0; i < screen.size(); ++i) {
        Entity* part = World().Create<ScreenPart>();
        if (!part) return;
        screen[i] = part;
        part->position = position;
        part->eulerAngles = eulerAngles;
        const std::string name = i == Counter        ? fmt::format("{}_counter", man)
                                 : i == Man          ? std::string(man)
                                 : i >= FirstPicture ? fmt::format("row{}", i)
                                                     : fmt::format("part{}", i);
        part->model.entry = Models().Load(fmt::format("models/story/trader/{}.trx", name));
        TakeModelBounds(*part);
        Collision().LinkEntity(*part);
    }
}

Vector2 Trader::PlaceOnScreen(float left, float height) const {
    constexpr float front = 18;
    const Axes axes = GameMath::AnglesToAxes(eulerAngles);
    return Game().placeOnScreen(position + axes.forward * front - axes.right * left + axes.up * height);
}

// The categories stand on the board to his right, the offers at the same heights on the one to his left.
Trader::MenuPlace Trader::PlaceUnderPointer() const {
    const Vector2 pointer = Input().GetPointerPosition();
    for (const bool isOffer : {false, true}) {
        if (isOffer && !HasOffers()) continue;
        const float middle = isOffer ? BoardMiddle : -BoardMiddle;
        for (int32_t row = 1; row <= TraderPlaces; ++row) {
            const float height = HeightOfRow(row);
            const bool isLast = row == TraderPlaces; // the little door there is taller than goods
            const float above = isLast ? RowHeight : RowHeight / 2, below = isLast ? RowHeight * 1.5f : RowHeight / 2;
            const Vector2 a = PlaceOnScreen(middle - HalfBoard, height - below);
            const Vector2 b = PlaceOnScreen(middle + HalfBoard, height + above);
            if ((pointer.x - a.x) * (pointer.x - b.x) < 0 && (pointer.y - a.y) * (pointer.y - b.y) < 0)
                return {isOffer, row};
        }
    }
    return {};
}

// What it comes to is chosen. While it rests there, the keys may choose something else.
void Trader::FollowPointer(PlayerCharacter& player) {
    if (Input().GetCurrentDevice().Kind() == engine::DeviceKind::Gamepad || Game().inventoryIsOpen) return;
    const MenuPlace now = PlaceUnderPointer();
    if (now == pointed) return;
    pointed = now;
    chosenByKeys = false;
    if (now.row == 0) return;
    showsOffers = now.isOffer;
    openedByClick = false;
    (showsOffers ? place : category) = now.row;
    Click(player);
    DropPurchase();
}

void Trader::Begin(Gesture gesture) {
    if (screen[Man]) screen[Man]->frame = gesture.first;
}

void Trader::MoveMan() {
    int32_t& frame = screen[Man]->frame;
    const bool isOver = frame == 0 || frame == Praises.last || frame == Serves.last || frame == Refuses.last;
    frame = isOver ? 0 : frame + 1;
}

void Trader::UpdateScreen() {
    if (!screen.back()) return;
    MoveMan();
    screen[CategoryMark]->frame = category;
    screen[CategoryPicture]->frame = HasOffers() ? category * TraderFrames : 0;
    screen[OfferMark]->frame = place;
    for (size_t part = OfferMark; part < FirstPicture; ++part) // with the price
        screen[part]->drawn.kind = showsOffers ? DrawKind::AnimatedModel : DrawKind::Nothing;
    if (showsOffers) ShowPrice(Selected().price);
    RollPictures();
}

void Trader::ShowPrice(int32_t price) {
    ShowDigit(FirstDigit, price / 100);
    ShowDigit(FirstDigit + 1, price / 10 % 10);
    ShowDigit(FirstDigit + 2, price % 10);
}

void Trader::ShowDigit(size_t part, int32_t digit) {
    int32_t frameOfDigit = digit * TraderFrames;
    if (screen[part]->frame == frameOfDigit) return;
    screen[part]->frame = frameOfDigit;
    Tick(*screen[part]);
}

// They come to rest after one turn, before somebody takes other goods for those that he has asked for. Of what isn't in
// store one sees that it is missing.
void Trader::RollPictures() {
    const int32_t last = HasOffers() ? category * TraderFrames : 0;
    for (size_t i = FirstPicture; i < screen.size(); ++i) {
        Entity& picture = *screen[i];
        const bool isMissing = HasOffers() && !HasInStore(OfferAt(static_cast<int32_t>(i - FirstPicture) + 1));
        picture.drawn.flags = isMissing ? DrawFlag::Translucent : 0;
        picture.drawn.faded = isMissing ? 190 : 0;
        if (last == 0) picture.frame = 0;
        if (picture.frame == last) continue;
        const bool isNear = picture.frame > last - TraderFrames && picture.frame < last;
        picture.frame = isNear ? picture.frame + 1 : last - TraderFrames + 1;
        Tick(picture);
    }
}
