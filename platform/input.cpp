#include "platform/input.h"
#include "platform/inside.h"

namespace ui {
using namespace inside;

int readKey() {
    std::deque<int> &keys = myKeys();
    int key = 0;
    waitInput([&] {
        if (keys.empty()) return false;
        key = keys.front();
        keys.pop_front();
        if (own && hub.stale > 0) --hub.stale;
        return true;
    });
    return key;
}

void clearKeys() {
    std::lock_guard lock(hub.m);
    myKeys().clear();
    hub.stale = hub.commandKeys.size();
}

void onClick(std::function<void(Click)> handler) {
    std::lock_guard lock(hub.m);
    hub.clickHandler = std::move(handler), ++hub.handlers;
    hub.clicks.clear();
    hub.passing = false;
}

void recallClick() {
    std::unique_lock lock(hub.m);
    if (!hub.passing || !hub.clickHandler) return;
    const auto handler = hub.clickHandler;
    lock.unlock();
    serveClick(handler, {-100, -100, 0});
}

std::optional<Click> waitClick(const std::function<bool()> &enough) {
    struct Reader { // what it leaves behind is not for the next wait
        Reader() { count(1); }
        ~Reader() { count(-1); }
        static void count(int more) {
            std::lock_guard lock(hub.m);
            hub.clickReaders += more;
            if (hub.clickHandler) hub.clicks.clear();
        }
    } reader;
    std::optional<Click> click;
    waitInput([&] {
        if (hub.clicks.empty()) return enough && enough();
        click = hub.clicks.front();
        hub.clicks.pop_front();
        return true;
    });
    return click;
}

} // namespace ui
