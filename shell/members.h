// What differs between the labs and tools when they start and end. Only the run frame reads it.
#pragma once
#include "shell/paths.h"
#include "shell/run.h"

/// A line that a member doesn't write is null.
struct MemberTexts {
    Member member;
    const char *name; // in the boxes that refuse a start
    int dialog;       // that asks Yes or No

    // Lines in the run log: start refused; started; its thread; the words of the thread; start declined.
    const char *refused, *started, *thread, *words, *declined;

    const char *entered;                  // first line of the thread
    std::filesystem::path Paths::*folder; // where its log lies; null: it goes on with the run log
    const char *log;

    const char *closed, *left; // last lines in its own log

    /// After the run: the user says whether to clear the window; or there is a fresh one at once; or nothing, because
    /// the member has used none.
    enum After { asks, freshWindow, nothing } after;
    int colour = 0; // of the question
    const char *cleared = nullptr, *kept = nullptr;
};

const MemberTexts &textsOf(Member member);
