#pragma once

#include <cstddef>
#include <functional>

namespace engine {

class InputAction;
class InputControl;

// Waits for the player to press the new control of a binding. Until then nobody else hears of any press, and what is
// down already doesn't count. Escape cancels. One waits at a time; a second one cancels the first.
class InputRebinding {
public:
    InputRebinding(InputAction& action, size_t binding) : action(action), binding(binding) {}
    ~InputRebinding();
    InputRebinding(const InputRebinding&) = delete;
    InputRebinding& operator=(const InputRebinding&) = delete;

    // The pressed control is about to be taken: the listener may Cancel, or Refuse it and so wait on.
    std::function<void(InputControl&)> onPotentialMatch;
    std::function<void()> onComplete;
    std::function<void()> onCancel;

    void Start();
    void Cancel();
    void Refuse() { refused = true; }
    bool IsRunning() const { return Running() == this; }

    static InputRebinding* Running();

private:
    friend class InputSystem;
    void Offer(InputControl& control);

    InputAction& action;
    size_t binding;
    bool refused = false;
};

} // namespace engine
