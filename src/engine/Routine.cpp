#include "engine/Routine.h"

#include "engine/Time.h"
#include "foundation/Log.h"

namespace engine {

RoutineRun::RoutineRun(Routine&& started, const void* owner)
    : routine(std::make_unique<Routine>(std::move(started))), owner(owner), current(routine->frame) {
    current.promise().run = this;
}

void RoutineRun::Stop() {
    stopped = true;
    // A routine that stops itself still runs up to its next wait.
    if (!resuming) routine.reset();
}

void RoutineRun::Resume() {
    wait = Wait::None;
    resuming = true;
    while (IsRunning() && wait == Wait::None)
        current.resume();
    resuming = false;
    if (IsRunning()) return;

    std::unique_ptr<Routine> ended = std::move(routine);
    if (!ended->frame.promise().error) return;
    try {
        std::rethrow_exception(ended->frame.promise().error);
    } catch (const std::exception& error) {
        LogError("a routine ended early: {}", error.what());
    }
}

void RoutineRun::WaitFor(Wait what, double time) {
    wait = what;
    until = time;
    resumesAfterFrame = Time::FrameCount();
}

bool RoutineRun::IsDue(bool endOfFrame) const {
    if (!IsRunning() || resuming || endOfFrame != (wait == Wait::EndOfFrame)) return false;
    switch (wait) {
    case Wait::EndOfFrame: return true;
    case Wait::Time: return Time::FrameCount() > resumesAfterFrame && Time::PreciseNow() >= until;
    default: return Time::FrameCount() > resumesAfterFrame;
    }
}

std::suspend_always Routine::promise_type::await_transform(NextFrame) {
    run->WaitFor(RoutineRun::Wait::NextFrame);
    return {};
}

std::suspend_always Routine::promise_type::await_transform(EndOfFrame) {
    run->WaitFor(RoutineRun::Wait::EndOfFrame);
    return {};
}

std::suspend_always Routine::promise_type::await_transform(WaitSeconds wait) {
    run->WaitFor(RoutineRun::Wait::Time, Time::PreciseNow() + wait.seconds);
    return {};
}

RoutineHandle RoutineRunner::Start(Routine routine, const void* owner) {
    auto run = std::make_shared<RoutineRun>(std::move(routine), owner);
    runs.push_back(run);
    run->Resume();
    return RoutineHandle(run);
}

void RoutineRunner::StopAll(const void* owner) {
    // What a stopped routine cleans up may start others.
    for (size_t i = 0; i < runs.size(); ++i)
        if (auto run = runs[i]; run->owner == owner) run->Stop();
}

void RoutineRunner::StopAll() {
    for (size_t i = 0; i < runs.size(); ++i)
        std::shared_ptr(runs[i])->Stop();
    runs.clear();
}

void RoutineRunner::Step(bool endOfFrame) {
    // Routines started meanwhile have just had their turn; whoever waits for the end of a frame again gets the next.
    std::vector<std::shared_ptr<RoutineRun>> due;
    for (const auto& run : runs)
        if (run->IsDue(endOfFrame)) due.push_back(run);
    for (const auto& run : due)
        if (run->IsRunning()) run->Resume();
    std::erase_if(runs, [](const auto& run) { return !run->IsRunning(); });
}

RoutineRunner& Routines() {
    static RoutineRunner routines;
    return routines;
}

} // namespace engine
