/*
 * Forks a child for each map, up to one per processor at a time, and gathers their exit statuses
 * into one answer.
 */
#include "support/MapRuns.h"

#include "support/BuiltLevel.h"
#include "support/RunFolder.h"

#include <cstdio>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

bool RunMaps(std::vector<std::string> maps, bool (*run)(const std::string& map)) {
    if (maps.empty()) maps = BuiltLevel::Names();
    bool isGood = true;
    const auto waitForOne = [&isGood] {
        int status = 0;
        const bool hasEnded = wait(&status) > 0;
        if (hasEnded) isGood &= status == 0;
        return hasEnded;
    };
    unsigned free = std::thread::hardware_concurrency();
    for (const std::string& map : maps) {
        if (free > 0) --free;
        else waitForOne();
        const pid_t process = fork();
        if (process < 0) std::perror(map.c_str()), isGood = false;
        if (process != 0) continue;
        bool isMapGood = false;
        {
            const RunFolder folder;
            isMapGood = run(map);
        }
        // `_exit` neither flushes buffers nor runs destructors, so the output is flushed here, and
        // the inner block has already ended the `RunFolder`.
        std::fflush(stdout);
        _exit(isMapGood ? 0 : 1);
    }
    while (waitForOne()) {
    }
    return isGood;
}
