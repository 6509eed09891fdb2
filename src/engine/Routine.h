#pragma once

#include <coroutine>
#include <exception>
#include <memory>
#include <utility>
#include <vector>

// Work that takes several frames, written as one function:
//
//     engine::Routine FadeOut(Notice& notice) {
//         while (notice.alpha > 0) {
//             notice.alpha -= Time::DeltaTime() * 2;
//             co_await NextFrame{};
//         }
//     }
//
// A routine does nothing until it is started by Routines().Start(...), or awaited by another one.
// Parameters are copied into the routine, references stay references: what they name must outlive it.

namespace engine {

struct NextFrame {};
struct EndOfFrame {};
struct WaitSeconds { // follows the time scale
    float seconds;
};

class RoutineRun;

class Routine {
public:
    struct promise_type;
    using Frame = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : frame(std::exchange(other.frame, {})) {}
    ~Routine() {
        if (frame) frame.destroy();
    }

private:
    friend class RoutineRun;
    explicit Routine(Frame frame) : frame(frame) {}

    Frame frame;
};

// One started routine with all it awaits. Kept by its runner, and by the handles to it.
class RoutineRun {
public:
    explicit RoutineRun(Routine&& routine, const void* owner);

    bool IsRunning() const { return current && !stopped; }
    void Stop();

private:
    friend class RoutineRunner;
    friend struct Routine::promise_type;

    enum class Wait { None, NextFrame, EndOfFrame, Time };

    // Runs until the next wait or the end.
    void Resume();
    void WaitFor(Wait what, double until = 0);
    bool IsDue(bool endOfFrame) const;

    std::unique_ptr<Routine> routine;
    const void* owner;
    Routine::Frame current;
    Wait wait = Wait::None;
    double until = 0;
    int resumesAfterFrame = 0;
    bool resuming = false, stopped = false;
};

struct Routine::promise_type {
    RoutineRun* run = nullptr;
    Frame outer; // the routine that awaits this one
    std::exception_ptr error;

    // Waits for another routine; an error in it comes out here.
    struct Inner {
        Frame inner;
        bool await_ready() const noexcept { return inner.done(); }
        void await_suspend(Frame outer) const noexcept {
            inner.promise().run = outer.promise().run;
            inner.promise().outer = outer;
            inner.promise().run->current = inner;
        }
        void await_resume() const {
            if (inner.promise().error) std::rethrow_exception(inner.promise().error);
        }
    };
    // Gives the turn back to the awaiting routine. The run's loop resumes it, so that long chains need no stack.
    struct Last {
        bool await_ready() const noexcept { return false; }
        void await_suspend(Frame frame) const noexcept { frame.promise().run->current = frame.promise().outer; }
        void await_resume() const noexcept {}
    };

    Routine get_return_object() { return Routine(Frame::from_promise(*this)); }
    std::suspend_always initial_suspend() const noexcept { return {}; }
    Last final_suspend() const noexcept { return {}; }
    void return_void() const noexcept {}
    void unhandled_exception() noexcept { error = std::current_exception(); }

    std::suspend_always await_transform(NextFrame);
    std::suspend_always await_transform(EndOfFrame);
    std::suspend_always await_transform(WaitSeconds wait);
    Inner await_transform(const Routine& routine) { return {routine.frame}; }
};

// Names a started routine. Stopping one that has ended does nothing.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::shared_ptr<RoutineRun> run) : run(std::move(run)) {}

    bool IsRunning() const { return run && run->IsRunning(); }
    void Stop() const {
        if (run) run->Stop();
    }

private:
    std::shared_ptr<RoutineRun> run;
};

class RoutineRunner {
public:
    // Runs the routine up to its first wait before it returns.
    RoutineHandle Start(Routine routine, const void* owner = nullptr);
    void StopAll(const void* owner);
    void StopAll();
    // Continues what is due, in the order of starting: once after all updates and once at the end of each frame.
    void Step(bool endOfFrame);

private:
    std::vector<std::shared_ptr<RoutineRun>> runs;
};

// Those that the host takes along.
RoutineRunner& Routines();

} // namespace engine
