// How every lab and tool starts, runs, stops and ends. One of them runs at a time.
#pragma once
#include <atomic>
#include <mutex>

struct Workstation;

/// The labs and tools with a Start item.
enum class Member {
    DEMO,
    BF,
    ALBEDO,
    CONST,
    BARRIER,
    PHANTOM,
    BREMSSTRAHLUNG,
    FLUX,
    BREMSS,
    XRAYS,
    G,
    VEMTRA,
    KRUVEL,
    UTILITY_1,
    HISTOGRAM,
    SPECTRUM,
    none
};

class RunFrame {
public:
    /// The lab's work, from its window to its last result. The run frame has opened its log and ends the run: it gives
    /// the log back, lets other labs start, and asks whether to clear the window. LabStop ends the run with its
    /// message.
    using Body = void (*)(Workstation &);

    explicit RunFrame(Workstation &workstation)
        : w(workstation) {}

    // Menu commands.
    void start(Member member, Body body); // refuses while anything runs, asks Yes or No, and runs the body in a thread
    void stop(Member member);             // only sets the request: an immediate menu item
    void change(Member member, int code); // the lab's own negative code: it asks for that parameter anew and goes on

    // For the lab's thread. A request lasts until the lab has met it: it is read after every single step and after
    // every history, and the lab then empties its own stores. Input waits (dialogs, keys, clicks) end by themselves at
    // a Stop.
    int wanted() const { return request.load(std::memory_order_relaxed); } // 0 nothing, `stopping`, or a Change's code
    static constexpr int stopping = 1;
    /// The parameter is changed, the lab goes on. A Stop that came meanwhile stays.
    void changed() {
        int code = request;
        if (code < 0) request.compare_exchange_strong(code, 0);
    }

    Member running() const { return member; }

private:
    void runs(Member member, Body body);
    void ends(Member member, bool keepsWindow);

    Workstation &w;
    std::mutex mutex;                          // between Stop or Change and the end of a run
    std::atomic<Member> member = Member::none; // LRUNNING and the labs' flags in one word
    std::atomic<int> request = 0;
    std::atomic<bool> alive = false; // a lab's thread is there, perhaps only with its last question
    std::atomic<bool> leave = false; // that thread must not wait for the user any longer
    int THREAD_1 = 0;                // number of the last run
};
