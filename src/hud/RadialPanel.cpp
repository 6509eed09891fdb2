/*
 * Runs a ring of choices through four states. Activate begins the opening, Update fades the ring
 * in, steers the highlight and takes a confirming press, Close begins the fade out, and Deactivate
 * ends it. Subclasses fill the rows and decide through virtual methods where they lie, what else
 * confirms them and what a choice does.
 */
#include "hud/RadialPanel.h"

#include "engine/input/InputSystem.h"
#include "engine/Time.h"
#include "engine/ui/Painter.h"
#include "hud/UiStyle.h"
#include "input/InputManager.h"
#include "input/PlayerAction.h"

#include <limits>

using engine::InputSystem;
using engine::Time;

// OnActivate runs before the highlight is cleared, so a row can be preselected only after this
// call returns.
void RadialPanel::Activate() {
    if (IsWaiting()) return;
    Deactivate(); // it may still be closing
    OnActivate();
    state = State::Opening;
    openness = 0;
    highlighted.reset();
    pointer = {};
}

void RadialPanel::Close() {
    if (IsWaiting()) state = State::Closing;
}

void RadialPanel::Deactivate() {
    if (state == State::Closed) return;
    // The state changes before the hook runs, so a Deactivate from within OnDeactivate returns at
    // once.
    state = State::Closed;
    OnDeactivate();
}

void RadialPanel::ChooseHighlighted() {
    Close();
    if (highlighted) OnChoose(rows[*highlighted].id);
}

void RadialPanel::Update() {
    constexpr float fadeSpeed = 4.5f, mouseWeight = 0.1f, leastPush = 0.2f;
    if (state == State::Closed) return;
    // Unscaled time keeps the fade at about 0.22 seconds (1 / 4.5), even while the game runs
    // slowly.
    const float change = fadeSpeed * Time::UnscaledDeltaTime();
    openness = Clamp01(openness + (state == State::Closing ? -change : change));
    if (state == State::Closing) {
        if (openness <= 0) Deactivate();
        return;
    }
    if (openness >= 1) state = State::Open;

    const Vector2 push = Vector2{Input().Axis(PlayerAction::LookX), Input().Axis(PlayerAction::LookY)} +
                         InputSystem::MouseMovement() * mouseWeight;
    // PlaceOf counts y downwards, so the vertical push is negated to match.
    if (Length(push) > leastPush) Steer({push.x, -push.y});
    const bool isClicked = InputSystem::Mouse().Find("left")->WasPressedThisFrame();
    if (!isClicked && !Input().Button(PlayerAction::Confirm).PressedThisFrame() && !IsConfirmed()) return;
    Input().ForgetPresses(); // or a long click would be a shot, too
    ChooseHighlighted();
}

// Each push moves the pointer by a whole unit, held within the ring: from {1, 0} a push to the
// left ends in the middle. At equal distance the earlier row wins, and when no row is interactable
// the highlight stays as it was.
void RadialPanel::Steer(Vector2 direction) {
    pointer = ClampLength(pointer + Normalized(direction), 1);
    float nearest = std::numeric_limits<float>::max();
    for (size_t i = 0; i < rows.size(); ++i) {
        const float distance = Distance(pointer, PlaceOf(i));
        if (!rows[i].isInteractable || distance >= nearest) continue;
        nearest = distance;
        highlighted = i;
    }
}

void RadialPanel::Draw(engine::Painter& painter) const {
    if (state == State::Closed) return;
    const Shape shape = ShapeIn(painter.Canvas());
    painter.Fill(painter.Canvas(), {0, 0, 0, shape.dimming * openness});
    const engine::Painter::Layer layer(painter, openness, shape.centre, openness);
    for (size_t i = 0; i < rows.size(); ++i) {
        const Vector2 place = PlaceOf(i),
                      middle = shape.centre + Vector2{place.x * shape.radii.x, place.y * shape.radii.y};
        DrawRow(painter, rows[i], engine::Rect::Around(middle, PlateWidth, shape.plateHeight), i == highlighted);
    }
    DrawHelp(painter, shape.centre);
}

void RadialPanel::DrawRow(engine::Painter& painter, const Row& row, engine::Rect plate, bool isHighlighted) const {
    constexpr float corner = 10;
    // The order counts: a row in hand keeps its accent even when it can't be chosen.
    const Colour colour = row.isInHand          ? UiStyle::Accent
                          : !row.isInteractable ? UiStyle::Dim
                          : isHighlighted       ? Colour::White
                                                : UiStyle::Plain;
    if (isHighlighted) plate = plate.Grown(12, 6);
    painter.FillRounded(plate.Grown(2, 2), corner, UiStyle::Accent.WithAlpha(isHighlighted ? 1 : 0.25f));
    painter.FillRounded(plate, corner,
                        isHighlighted ? Colour{0.3f, 0.16f, 0.05f, 0.95f} : Colour{0.06f, 0.055f, 0.05f, 0.9f});
    DrawOnPlate(painter, row, plate, colour);
}
