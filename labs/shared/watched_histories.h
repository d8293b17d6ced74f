// The histories of a lab with a task file as the user watches them, beside the buttons of its ResultScreen.
#pragma once
#include "labs/shared/result_screen.h"
#include "labs/shared/shown_histories.h"
#include "scoring/task_file.h"
#include "shell/workstation.h"

template <class Histories> class WatchedHistories : public ShownHistories<Histories> {
public:
    /// `words` say which tracks are drawn, and how slowly; the rest goes to the lab's histories.
    template <class... Arguments>
    WatchedHistories(Workstation &w, ZonesView &view, RunWords &words, Arguments &&...arguments)
        : ShownHistories<Histories>(w.run, std::forward<Arguments>(arguments)...)
        , w(w)
        , view(view)
        , words(words) {
        this->drawn.all = words.NTR;
        this->counts = this->results = DisplaySchedule();
        look();
    }
    /// The screen needs the scores of these histories, so it comes after them.
    void watch(ResultScreen &shown) {
        screen = &shown;
        this->buttons = &shown.buttons;
    }

    bool begin(Transport &t) {
        this->NTR = words.NTR;
        return ShownHistories<Histories>::begin(t);
    }
    HistoryCounter counter;
    /// The run has ended: its last numbers are shown, and a click that came during the report is met.
    void end(const Transport &t) {
        showCount(t.NIST);
        if (!screen->buttons.perform()) screen->refresh();
    }

private:
    void look() { this->seen = std::min(view.pane.dx_tr, view.pane.dy_tr); }
    void showCount(std::int64_t NIST) override { counter.ZRN2_WNIST(w.window, NIST); }
    void showResults(Transport &) override {
        if (screen->automatic) screen->refresh();
    }
    bool tracksShown() const override { return !screen->graphs; }
    bool alone() const override { return words.ITZAD > 0; }
    void drawTracks(std::span<const TrackPoint> points) override {
        view.tracks.add(points);
        view.pane.draw(points, view.colours, words.ITZAD,
                       [this] { return this->stops() || screen->buttons.waiting(); });
    }
    void between(Transport &t) override {
        ShownHistories<Histories>::between(t);
        if (screen->moreTracks()) this->drawn.restart();
        look();
        if (t.NIST == words.NTR) screen->tracksEnded();
    }

    Workstation &w;
    ZonesView &view;
    RunWords &words;
    ResultScreen *screen = nullptr;
};
