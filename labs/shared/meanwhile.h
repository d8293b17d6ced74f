// A question that the user answers while the histories go on.
#pragma once
#include "platform/program.h"
#include <atomic>
#include <memory>
#include <optional>
#include <utility>

/// Between histories, as long as a Change waits:
///
///     if (auto task = question.ask(lab.task, [](BfTask &task) { CHOO_FN_TOCHN(task, log); })) ...
///
/// The dialog works on a copy in a thread of its own.
template <class Answer> class Meanwhile {
public:
    Meanwhile() = default;
    Meanwhile(const Meanwhile &) = delete;
    ~Meanwhile() { close(); }

    /// Opens the dialog at the first call, and gives the answer as soon as it is there.
    template <class Dialog> std::optional<Answer> ask(const Answer &now, Dialog dialog) {
        if (!question) {
            question = std::make_shared<Question>(now);
            ui::startThread(
                [question = question, dialog] {
                    dialog(question->answer);
                    question->answered = true;
                },
                [question = question] { return question->over.load(); });
        }
        if (!question->answered) return {};
        return std::exchange(question, nullptr)->answer;
    }
    /// Nobody needs the answer any longer.
    void close() {
        if (question) std::exchange(question, nullptr)->over = true, ui::wake();
    }

private:
    struct Question {
        explicit Question(const Answer &now)
            : answer(now) {}
        Answer answer;
        std::atomic<bool> answered = false, over = false;
    };
    std::shared_ptr<Question> question;
};
