/*
 * Hands out numbers from one shared counter to a thread per processor, and rethrows the first
 * failure on the caller's thread.
 */
#pragma once

#include <atomic>
#include <exception>
#include <thread>
#include <vector>

// Runs the work for 0 to count - 1 on all processors; the first failure ends it.
template <class Work> void ForEachInParallel(size_t count, const Work& work) {
    std::atomic<size_t> next = 0;
    std::exception_ptr failure;
    std::atomic_flag failed;
    auto run = [&] {
        try {
            for (size_t i; (i = next++) < count;)
                work(i);
        } catch (...) {
            if (!failed.test_and_set()) failure = std::current_exception();
            next = count;
        }
    };
    {
        // The end of this block joins the threads, so nobody writes `failure` any more when it is
        // read.
        std::vector<std::jthread> threads(std::max(1u, std::thread::hardware_concurrency()));
        for (std::jthread& thread : threads)
            thread = std::jthread(run);
    }
    if (failure) std::rethrow_exception(failure);
}
