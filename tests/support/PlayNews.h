#pragma once

#include "foundation/Log.h"

#include <string>
#include <vector>

// What a level tells the one who plays it, for whoever reads how a written play goes.
class PlayNews {
public:
    explicit PlayNews(const LogCapture& log) : log(log) {}

    // Once a level is being played.
    void Listen();
    // What he has heard and read, what the game has written into its log, and what is new or gone in his journal since
    // the last time.
    void Print();
    // Who has hit him last, or what he has died of.
    std::string LastHit() const;
    // The hints among the journal's tasks, by name.
    static std::string Tasks();

private:
    const LogCapture& log;
    size_t toldLines = 0; // of the log
    std::vector<std::string> heard, toldJournal;
    std::string lastHit, toldTasks;
};
