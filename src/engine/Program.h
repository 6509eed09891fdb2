#pragma once

namespace engine {

// What runs in the host, which calls it in each frame.
class Program {
public:
    virtual ~Program() = default;

    virtual void Update() {}
    // After all routines have had their turn.
    virtual void LateUpdate() {}
    // Into the frame, below what `Display::Overlay` draws. Only where somebody may see it.
    virtual void Draw() {}

    // Ends the run of this program, not that of the host.
    virtual bool IsDone() const { return false; }
};

} // namespace engine
