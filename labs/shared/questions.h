// What a calculator asks in the message line of its window: one question is a row of a table.
#pragma once
#include "shell/run.h"
#include "shell/window.h"
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <vector>

/// An answer that is not taken, with what is then shown for a while. Without a text the question is simply repeated.
struct Refusal {
    std::function<bool(double)> wrong;
    const char *text = "";
    int x = 200, ms = 3000;
};

/// Esc repeats the question, except where it is an answer, too: no value.
enum class Answer { number, numberOrEsc, whole };

struct Question {
    int x;
    const char *text;
    int answerX, most; // where the answer is typed; its characters
    Answer answer = Answer::number;
    std::vector<Refusal> refusals = {};
    int confirmX = 0; // of "Y / N ?"; 0: the answer counts at once
};

/// A line above the message line that explains a question.
struct Hint {
    int above, x, colour;
    const char *text;
};

class MessageLine {
public:
    MessageLine(const LabWindow &window, const RunFrame &run, int question = 15, int answer = 14)
        : window(window)
        , frame(run)
        , questionColour(question)
        , answerColour(answer) {}

    /// `accepted` shows or keeps the answer; it comes again when the user then says N.
    std::optional<double> ask(const Question &question,
                              const std::function<void(std::optional<double>)> &accepted = {}) const;
    bool confirm(int colour, int x, const std::string &question) const;     // Y or N
    void say(int colour, int x, const std::string &text, int ms = 0) const; // on the cleared line; for so long
    void clear() const;

    void explain(std::span<const Hint> hints) const;
    void clear(std::span<const Hint> hints) const;

private:
    void put(int colour, int x, const std::string &text, int free) const;
    const LabWindow &window;
    const RunFrame &frame;
    int questionColour, answerColour;
};
