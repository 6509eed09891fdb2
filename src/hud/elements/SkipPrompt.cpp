/*
 * Runs the prompt for skipping a film: SetShown starts it afresh, Update fills or drains the
 * progress, and Draw shows it. Whoever owns it asks IsFull for the result.
 */
#include "hud/elements/SkipPrompt.h"

#include "engine/Time.h"
#include "engine/ui/Painter.h"
#include "entities/PlayerRecord.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"
#include "input/PlayerAction.h"

#include <cmath>

using engine::Rect;

static const ButtonState& SkipButton() {
    return Input().Button(PlayerAction::Jump);
}

void SkipPrompt::SetShown(bool shown) {
    isShown = shown;
    progress = alpha = 0;
    // A button still held from the game must not skip the film; it counts only after it has been
    // let go once.
    waitsForRelease = shown && SkipButton().IsHeld();
}

void SkipPrompt::Update() {
    constexpr float leastAlpha = 0.2f;
    if (!isShown) return;
    if (!IsFilmRunning()) return SetShown(false);
    const float seconds = engine::Time::DeltaTime();
    const bool isHeld = SkipButton().IsHeld();
    waitsForRelease &= isHeld;
    // Drains twice as fast as it fills: half a second of holding is gone after a quarter.
    progress = Clamp01(progress + (isHeld && !waitsForRelease ? seconds : -2 * seconds));
    alpha = leastAlpha + progress;
}

void SkipPrompt::Draw(engine::Painter& painter) const {
    if (alpha <= 0) return;
    const Rect canvas = painter.Canvas();
    const Rect place{canvas.Right() - UiStyle::Margin - 360, canvas.Bottom() - UiStyle::Margin - 48, 360, 36};
    const Colour colour = Colour::White.WithAlpha(std::sqrt(Clamp01(alpha))); // to be read at once
    painter.Draw(UiTextWithKey("HOLD_TO_SKIP", SkipButton()), place,
                 UiStyle::OverGame(UiStyle::Text, colour, engine::TextAlign::Right));
    const Rect bar{place.x, place.Bottom() + 6, place.width, 4};
    painter.Fill(bar, UiStyle::Plate.WithAlpha(UiStyle::Plate.a * colour.a));
    // Grows from the right edge: at 0.25 it covers the last quarter.
    painter.Fill(bar.Part(1 - progress, 0, 1, 1), UiStyle::Accent.WithAlpha(colour.a));
}
