// How every lab and tool starts, runs, stops and ends. One of them runs at a time.
#pragma once
#include <atomic>
#include <functional>
#include <mutex>

struct Member; // a lab or tool with a Start item
struct Workstation;

class RunFrame {
public:
    /// The lab's work, from its window to its last result. The run frame has opened its log and ends the run: it gives
    /// the log back, lets other labs start, and asks whether to clear the window. LabStop ends the run with its
    /// message.
    using Body = void (*)(Workstation &);

    explicit RunFrame(Workstation &workstation)
        : w(workstation) {}

    // Menu commands.
    /// Refuses while anything runs, asks Yes or No, and runs the body in a thread.
    void start(const Member &member, Body body);
    // These only leave a request: immediate menu items.
    void stop(const Member &member);
    void change(const Member &member, int code); // the lab's own negative code: that parameter is asked anew
    void restart(const Member &member);          // a calculator leaves what it is at and begins anew

    // For the lab's thread. A request lasts until the lab has met it: it is read after every single step and every
    // history, and the lab then empties its own stores. A Stop replaces a Change. It also ends by itself what waits for
    // the user (dialogs, keys, clicks) with an exception that the run frame catches.
    int wanted() const { return request.load(std::memory_order_relaxed); } // 0 nothing, `stopping`, or a Change's code
    static constexpr int stopping = 1, again = 2;
    void changed();           // the parameter is asked, the lab goes on; a request that came meanwhile stays
    void pause(int ms) const; // for a text that is to be read; a Stop ends it like any wait for the user

    /// The program is being closed: what runs ends as after a Stop, and nobody is asked any longer. True when nothing
    /// is left that has results to write.
    bool leaves();

    bool runs(const Member &member) const { return current == &member; }
    /// Results that found no room on the disk are still in memory: the user may make some before their file ends.
    /// `others`: so are those of a file beside it.
    void askForRoom(bool others = false) const;
    /// Buttons are served after the run: the last question stands again. `inPlace` of what an earlier one has told,
    /// else only where the line is empty.
    void askAgain(bool inPlace = false) const;

private:
    void ask(const Member &member, int code);
    void run(const Member &member, Body body);
    void reporting(const Member &member, const std::function<void()> &work);
    void letOthersStart();
    void giveLogBack(const Member &member);
    void askToClear(const Member &member);
    void showQuestion(const Member &member) const;
    void clearWindow();

    Workstation &w;
    mutable std::mutex mutex;       // between a request and the end of the run that it means
    const Member *asking = nullptr; // whose last question waits for its answer
    std::atomic<const Member *> current = nullptr;
    std::atomic<int> request = 0;
    std::atomic<bool> over = false;  // the current lab has done its work and gives its log back
    int next = 0;                    // a Change that was chosen while the lab was still at the last one
    std::atomic<bool> alive = false; // a lab's thread is there, perhaps only with its last question
    std::atomic<bool> leave = false; // it must not wait for that answer any longer
    int THREAD_1 = 0;                // number of the last run
};
