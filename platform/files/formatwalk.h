#pragma once
#include "platform/files/records.h"
#include <optional>

/// Walks through a format item by item, repeated items and groups as often as they stand for.
class FormatWalk {
public:
    explicit FormatWalk(const Format &format)
        : format(format) {
        begin(0);
    }

    /// The next item that takes a value; `other` gets the texts, blanks and new records before it. None at the end.
    template <class F> std::optional<FormatItem> next(F other) {
        if (again > 0) return --again, item;
        while (!open.empty()) {
            std::size_t from = at;
            item = format.next(at);
            if (item.kind == '(') {
                open.push_back({from, at, item.repeat - 1});
            } else if (item.kind == ')') {
                if (open.size() == 2) last = open.back().from;
                if (open.back().left-- > 0)
                    at = open.back().first;
                else
                    open.pop_back();
            } else if (item.takesValue()) {
                again = item.repeat - 1;
                return item;
            } else if (item.kind == 'P') {
                scale = item.repeat;
            } else {
                other(item);
            }
        }
        return {};
    }

    /// Goes back to the last group of the top level, or to the beginning.
    void revert() { begin(last); }

    int scale = 0; // of 1P: decimal places that move before the point

private:
    struct Group {
        std::size_t from, first;
        int left;
    };

    void begin(std::size_t from) {
        at = 0;
        format.next(at);
        open = {{0, at, 0}};
        if (from > 0) at = from;
    }

    const Format &format;
    std::vector<Group> open;
    std::size_t at = 0, last = 0;
    FormatItem item;
    int again = 0;
};
