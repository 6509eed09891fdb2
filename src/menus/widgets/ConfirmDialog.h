#pragma once

#include "engine/ui/Control.h"
#include "engine/ui/Selection.h"

#include <functional>
#include <string>
#include <string_view>

namespace engine {
struct UiInput;
}

// Asks before something that can't be taken back. While it is open, nothing else hears the player.
class ConfirmDialog {
public:
    ConfirmDialog();

    // The texts may be keys. What belongs to the answer runs when the dialog is closed already.
    void Show(std::string_view message, std::string_view confirm, std::string_view decline,
              std::function<void()> onConfirm, std::function<void()> onDecline = {});
    // For what somebody would miss: a press of the same key as before changes nothing.
    void BeginWithNo() { selection.Select(&noButton); }
    // With nothing to choose.
    void Tell(std::string_view message) { Show(message, "UNDERSTOOD", "", {}); }
    void Close() { isOpen = false; }
    bool IsOpen() const { return isOpen; }

    void Update(const engine::UiInput& input, engine::Rect canvas);
    void Draw(engine::Painter& painter);

private:
    void LayOut(engine::Rect canvas);
    void Answer(const std::function<void()>& callback);

    bool isOpen = false;
    std::string messageText;
    engine::Button yesButton, noButton;
    engine::Selection selection;
    std::function<void()> onConfirm, onDecline;
    engine::Rect plate;
};
