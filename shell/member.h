// What differs between the labs and tools when they start and end. Each has one beside its menu.h and hands it over
// with its start; the run frame reads it.
#pragma once
#include "shell/paths.h"

/// A line that a member doesn't write is null.
struct Member {
    const char *name; // in the boxes that refuse a start
    int dialog;       // that asks Yes or No

    bool runsOn = false; // while it meets a Change: its own Start then finds it running
    bool awaited = true; // by a program that is being closed: it has results to write

    const char *refusal = nullptr; // of a start while anything runs; null: a lab's own (next) or that of all labs
    const char *running = nullptr; // while this lab runs; null: that its Stop ends it

    // Lines in the run log: start refused; started; its thread; the words of the thread; start declined.
    const char *refused = nullptr, *refusedWords = nullptr, *started = nullptr, *thread = nullptr;
    int ARG_1 = 1;
    const char *words = nullptr, *declined = nullptr;

    const char *entered = nullptr;                  // first line of the thread
    std::filesystem::path Paths::*folder = nullptr; // where its log lies; null: it goes on with the run log
    const char *log = nullptr, *opened = nullptr;   // and its first line, before the file's name
    bool results = false;                           // the log holds those of its histories

    const char *closed = nullptr, *left = nullptr; // last lines in its own log

    /// After the run: the user says whether to clear the window; or there is a fresh one at once; or nothing, because
    /// the member has used none.
    enum After { asks, freshWindow, nothing } after = asks;
    int colour = 0; // of the question
    const char *question = "Очистить окно?        Y / N ?";
    int questionX = 0; // where it stands, beside another text; 0: in the middle of the status line
    const char *cleared = nullptr, *kept = nullptr;
    const char *streamStatus = " n=", *windowGone = nullptr;
};
