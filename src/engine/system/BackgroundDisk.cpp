/*
 * Hands each read or write to one worker thread, so that the frame goes on meanwhile. Run packs
 * the work as a job with a future and queues it, and its Task looks at the future until the result
 * is there. The first job starts the worker; Finish ends it once the queue is empty.
 */
#include "engine/system/BackgroundDisk.h"

#include "engine/system/Clock.h"

#include <condition_variable>
#include <future>

namespace Engine::BackgroundDisk {

namespace {

class Worker {
public:
    void Add(std::function<void()> job) {
        std::lock_guard lock(mutex);
        jobs.push_back(std::move(job));
        added.notify_one();
    }

private:
    // Told to stop, it still does what is left.
    void Work(std::stop_token stop) {
        // After a stop the wait still gives true while jobs are left. The lock is open during a
        // job, so Add needn't wait for the disk.
        for (std::unique_lock lock(mutex); added.wait(lock, stop, [&] { return !jobs.empty(); }); lock.lock()) {
            std::function<void()> job = std::move(jobs.front());
            jobs.pop_front();
            lock.unlock();
            job();
        }
    }

    std::mutex mutex;
    std::condition_variable_any added;
    std::deque<std::function<void()>> jobs;
    // Declared last: it starts after the members that it uses, and joins before they go.
    std::jthread thread{std::bind_front(&Worker::Work, this)};
};

std::optional<Worker> worker;

template <class Result> Task<Result> Run(std::function<Result()> work) {
    // Shared, because std::function must be copyable and a packaged_task can only be moved.
    auto job = std::make_shared<std::packaged_task<Result()>>(std::move(work));
    std::future<Result> result = job->get_future();
    if (!worker) worker.emplace();
    worker->Add([job] { (*job)(); });
    // On a manual clock the frame waits, or time would outrun the disk, and no run would repeat.
    if (Clock::IsManual()) result.wait();
    co_await When([&] { return result.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
    co_return result.get();
}

}

Task<std::optional<std::string>> Read(Disk::Path file) {
    return Run<std::optional<std::string>>([file] { return Disk::Read(file); });
}

Task<bool> Write(Disk::Path file, std::string bytes) {
    return Run<bool>([file, bytes = std::move(bytes)] { return Disk::Write(file, bytes); });
}

void Finish() { worker.reset(); }

}
