/*
 * Runs a small program and a routine under one host, and both write into one story, which shows
 * the order within a frame: update, routines, late update.
 */
#include "engine/Program.h"
#include "engine/Host.h"
#include "engine/Routine.h"
#include "engine/Time.h"
#include "foundation/Log.h"

#include <gtest/gtest.h>
#include <stdexcept>
#include <string>

using namespace engine;

namespace {

struct ThreeFrames : Program {
    void Update() override {
        story += "update ";
        // Thrown in the second frame only. The error must end neither that frame nor the run, so
        // the story goes on as before and the log has the message.
        if (Time::FrameCount() == 2) throw std::runtime_error("out of range");
    }
    void LateUpdate() override { story += "late "; }
    bool IsDone() const override { return Time::FrameCount() == 3; }

    std::string story;
};

Routine TellInto(std::string& story) {
    for (;;) {
        co_await NextFrame{};
        story += "routine ";
    }
}

} // namespace

TEST(Program, RunsUntilItIsDoneWhateverGoesWrong) {
    Host host;
    LogCapture log;
    ThreeFrames program;
    Routines().Start(TellInto(program.story));
    host.Run(program);
    EXPECT_EQ(program.story, "update routine late update routine late update routine late ");
    EXPECT_TRUE(log.Contains("out of range"));
}
