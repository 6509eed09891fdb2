/*
 * Tests routines, which are coroutines that the host carries on frame by frame. Start runs one to
 * its first wait, and each call of Frame then resumes those whose wait is over. The routines write
 * into a story as they go, so its text shows what ran, and in which order.
 */
#include "engine/Routine.h"
#include "engine/Host.h"
#include "engine/Time.h"
#include "foundation/Log.h"

#include <gtest/gtest.h>
#include <string>

using namespace engine;

namespace {

struct RoutineTest : testing::Test {
    Host host;
    std::string story;

    void Frames(int count, double seconds = 1.0 / 60) {
        for (int i = 0; i < count; ++i)
            host.Frame(seconds);
    }
    RoutineHandle Start(Routine routine) { return Routines().Start(std::move(routine)); }

    // The text is taken by value, so that it lives in the coroutine's frame and is still there
    // after the wait.
    Routine Say(std::string text) {
        story += text;
        co_await NextFrame{};
        story += text;
    }
    Routine SayBoth() {
        co_await Say("a");
        Routine second = Say("b");
        co_await second;
        story += "!";
    }
};

// Marks the moment when the frame of a coroutine is destroyed, since its locals go with it.
struct Guard {
    std::string& story;
    ~Guard() { story += "~"; }
};

} // namespace

TEST_F(RoutineTest, RunsToTheFirstWaitInsideTheCallAndThenOncePerFrame) {
    RoutineHandle handle = Start(SayBoth());
    EXPECT_EQ(story, "a");
    Frames(1);
    EXPECT_EQ(story, "aab"); // the awaiting routine goes on in the frame in which the inner one ends
    Frames(1);
    EXPECT_EQ(story, "aabb!");
    EXPECT_FALSE(handle.IsRunning());
    // Stopping a routine that has ended must do no harm.
    handle.Stop();
}

TEST_F(RoutineTest, WaitsFollowTheTimeScale) {
    auto wait = [](float seconds, float& endedAt) -> Routine {
        co_await WaitSeconds{seconds};
        endedAt = Time::UnscaledNow();
    };
    // At a quarter of the speed, half a second takes 2 real seconds, or 120 frames of a sixtieth.
    // The 130 frames leave some room.
    Time::SetTimeScale(0.25f);
    float endedAt = 0;
    Start(wait(0.5f, endedAt));
    Frames(130);
    EXPECT_NEAR(endedAt, 2, 0.02f);

    // With the scale at 0 no game time passes, so even the shortest wait doesn't end.
    Time::SetTimeScale(0);
    Start(wait(0.01f, endedAt = 0));
    Frames(100);
    EXPECT_EQ(endedAt, 0);
}

TEST_F(RoutineTest, StoppingCleansUpWhatIsAwaited) {
    auto inner = [](std::string& into) -> Routine {
        Guard guard{into};
        for (;;)
            co_await NextFrame{};
    };
    auto outer = [&](std::string& into) -> Routine {
        Guard guard{into};
        co_await inner(into);
    };
    RoutineHandle handle = Start(outer(story));
    Frames(3);
    EXPECT_EQ(story, "");
    // Stop destroys the waiting frames at once, the inner with the outer, so both guards have
    // written before it returns.
    handle.Stop();
    EXPECT_EQ(story, "~~");
    Frames(2);
    EXPECT_EQ(story, "~~");
}

TEST_F(RoutineTest, MayStopItself) {
    RoutineHandle self;
    // The captures live in the lambda, not in the coroutine's frame, so quit has to outlive the
    // routine.
    auto quit = [&]() -> Routine {
        co_await NextFrame{};
        Guard guard{story};
        // A running routine can't be destroyed under its own feet. It goes on to its next wait and
        // ends there, so Say is called but its body never begins.
        self.Stop();
        story += "last words";
        co_await Say("never heard");
        story += "nor this";
    };
    self = Start(quit());
    Frames(3);
    EXPECT_EQ(story, "last words~");
}

TEST_F(RoutineTest, ErrorsReachTheAwaitingRoutineThenTheLog) {
    auto fail = []() -> Routine {
        co_await NextFrame{};
        throw std::runtime_error("no such door");
    };
    auto care = [&]() -> Routine {
        try {
            // The error of the awaited routine is thrown again here. Caught, it doesn't reach the
            // log; the second fail below has nobody awaiting it and does.
            co_await fail();
        } catch (const std::runtime_error& error) {
            story = error.what();
        }
    };
    LogCapture log;
    Start(care());
    Frames(2);
    EXPECT_EQ(story, "no such door");
    EXPECT_EQ(log.Count(LogLevel::Error), 0);
    Start(fail());
    Frames(2);
    EXPECT_TRUE(log.Contains("no such door"));
}

TEST_F(RoutineTest, ManyShortRoutinesNeedNoStack) {
    auto nothing = []() -> Routine { co_return; };
    auto many = [&]() -> Routine {
        // None of these waits for a frame, so all run inside Start. If each return to the loop
        // nested another call, 200000 of them would overflow the stack.
        for (int i = 0; i < 200000; ++i)
            co_await nothing();
        story = "done";
    };
    Start(many());
    EXPECT_EQ(story, "done");
}

TEST_F(RoutineTest, EndsWithItsOwner) {
    auto count = [](int& frames) -> Routine {
        for (;; ++frames)
            co_await NextFrame{};
    };
    auto endOfFrame = [](int& seenAt) -> Routine {
        co_await EndOfFrame{};
        seenAt = Time::FrameCount();
    };
    int frames = 0, sameFrame = 0;
    // The address serves as the owner, by which StopAll finds the routine again.
    Routines().Start(count(frames), &frames);
    Routines().Start(endOfFrame(sameFrame));
    Frames(3);
    EXPECT_EQ(frames, 3);
    // EndOfFrame resumes within the first frame, not in the one after it.
    EXPECT_EQ(sameFrame, 1);
    Routines().StopAll(&frames);
    Frames(2);
    EXPECT_EQ(frames, 3);
}
