/*
 * Keeps one dialog that Show fills anew for each question. A press in Update submits a button,
 * whose onClick leads to Answer, and that closes the dialog before it runs the caller's callback.
 * Draw does nothing while the dialog is closed, but Update doesn't check, so its caller has to ask
 * IsOpen.
 */
#include "menus/widgets/ConfirmDialog.h"

#include "engine/ui/Painter.h"
#include "engine/ui/UiInput.h"
#include "hud/UiStyle.h"
#include "hud/UiTexts.h"
#include "input/InputManager.h"
#include "input/UiAction.h"

#include <array>

using engine::Rect;

// The handlers read onConfirm and onDecline at the click, so they are set once here and still
// serve whatever Show puts there later.
ConfirmDialog::ConfirmDialog() {
    yesButton.onClick = [this] { Answer(onConfirm); };
    noButton.onClick = [this] { Answer(onDecline); };
    for (engine::Button* button : {&yesButton, &noButton}) {
        button->colours = UiStyle::ControlColours;
        button->textStyle = {.size = UiStyle::Text, .align = engine::TextAlign::Centre};
    }
}

void ConfirmDialog::Show(std::string_view message, std::string_view confirm, std::string_view decline,
                         std::function<void()> newOnConfirm, std::function<void()> newOnDecline) {
    messageText = UiText(message);
    yesButton.text = UiText(confirm);
    noButton.text = UiText(decline);
    onConfirm = std::move(newOnConfirm);
    onDecline = std::move(newOnDecline);
    isOpen = true;
    selection.Select(&yesButton);
}

// The argument refers to a member that Show overwrites, so without the copy a callback that opens
// the next question would replace itself while it runs. Closing comes first, or it would shut that
// new question.
void ConfirmDialog::Answer(const std::function<void()>& callback) {
    const std::function<void()> chosen = callback; // it may open the dialog anew
    Close();
    if (chosen) chosen();
}

void ConfirmDialog::LayOut(Rect canvas) {
    plate = Rect::Around(canvas.Centre(), 820, 260);
    // The wording decides the layout: without a text for no, the other button stands alone in the
    // middle. It is 0.4 of the plate wide either way, 328 of 820.
    const bool isQuestion = !noButton.text.empty();
    noButton.isActive = isQuestion;
    yesButton.SetPlace(isQuestion ? plate.Part(0.08f, 0.62f, 0.48f, 0.84f) : plate.Part(0.3f, 0.62f, 0.7f, 0.84f));
    noButton.SetPlace(plate.Part(0.52f, 0.62f, 0.92f, 0.84f));
}

void ConfirmDialog::Update(const engine::UiInput& input, Rect canvas) {
    LayOut(canvas);
    // These two actions answer at once, whichever button is selected.
    if (Input().Button(UiAction::Confirm).PressedThisFrame()) return yesButton.Submit();
    if (Input().Button(UiAction::Back).PressedThisFrame()) return noButton.Submit();
    selection.Update(input, std::array<engine::Control*, 2>{&yesButton, &noButton}, &yesButton);
}

void ConfirmDialog::Draw(engine::Painter& painter) {
    if (!isOpen) return;
    // Laid out here too, since Show may have changed the texts after the last Update.
    LayOut(painter.Canvas());
    painter.Fill(painter.Canvas(), {0, 0, 0, 0.5f});
    UiStyle::DrawPanel(painter, plate);
    painter.Draw(messageText, plate.Part(0, 0.12f, 1, 0.6f),
                 {.size = UiStyle::Text, .align = engine::TextAlign::Centre, .wrapWidth = plate.width - 80});
    for (engine::Button* button : {&yesButton, &noButton}) {
        if (!button->isActive) continue;
        painter.Fill(button->place, UiStyle::Plate);
        if (button == selection.Selected()) UiStyle::DrawSelected(painter, button->place);
        selection.Draw(painter, *button);
    }
}
