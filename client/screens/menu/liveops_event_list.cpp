/*
 * Lists the active events as rows with title, picture and countdown, and marks the one that is
 * open and those not seen yet. TemplateRows has Show fill each row from the event and from what
 * Liveops knows about it. A tap opens the event in Liveops and refreshes the list, so that the
 * marks follow.
 */
#include "client/screens/menu/liveops_event_list.h"

#include "client/screens/menu/liveops.h"
#include "client/screens/meta_client.h"
#include "client/screens/web_picture.h"
#include "client/shell/client_handler.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/text_helpers.h"
#include "client/visuals/texts.h"
#include "engine/config/event_data.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/rules/shop/offer_engine.h"
#include "platform/ui/button.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct LiveopsEventRow : ViewOf<LiveopsEventRow> {
    static inline const Strings Of{"Liveops/ListRow"};
    Link<Text> Title{*this, "Title"}, Timer{*this, "Timer"};
    Link<Image> Background{*this, "Background"};
    Link<Object> Time{*this, "Time"}, Placeholder{*this, "PlaceholderBackground"}, Selected{*this, "Selected"}, Marker{*this, "Marker"};
    Link<Button> Open{*this, ""};
};

void LiveopsEventList::RegisterTypes(Types& types) {
    types.Add<LiveopsEventList>("LiveopsEventList");
}

LiveopsEventList::LiveopsEventList()
    : rows(std::make_unique<TemplateRows<Event, LiveopsEventRow>>(*this, [this](auto& event, auto& row, int32_t) { Show(event, row); })) {
    rows->Subject = [](auto& event) { return event->Id; };
}
LiveopsEventList::~LiveopsEventList() = default;

void LiveopsEventList::Init() {
    // Comes before Refresh, because Populate has nothing to read from without the hub.
    hub = ClientHandler::Of(World());
    Refresh();
}

bool LiveopsEventList::Populate() {
    if (!hub) return false;
    for (auto& event : hub->Game.Metagame().OfferEngine->GetActiveLiveOpsEvents()) AddItem(*rows, event);
    return true;
}

void LiveopsEventList::Show(const Event& event, LiveopsEventRow& row) {
    auto& meta = *hub->MetaClient;
    auto& metagame = hub->Game.Metagame();
    row.Title->SetText(event->Title);
    // This runs on after Show has returned, so it holds the id as a copy and the Time object as a
    // Ref, nothing of the row itself. Below one second it hides Time and gives an empty text.
    row.Timer->Owner().GetOrAdd<TextRefresher>().Set([&metagame, id = event->Id, time = Ref(*row.Time)] {
        int32_t left = metagame.OfferEngine->SecondsUntilLiveopsEventEnd(id);
        time->SetActive(left >= 1);                                         // some have no end
        return left < 1 ? "" : FormatToTime(metagame, left, true, false, Str::TimeFormat::TwoSignificant);
    });
    ShowWebPicture(meta, *row.Background, *row.Placeholder, event->ThumbnailImage);
    row.Selected->SetActive(meta.Liveops->ShownEvent() == event->Id);
    // Uses the same stored time as the marker of the Liveops screen, so both go out together.
    row.Marker->SetActive(meta.Liveops->LastSeen(event->Id) == 0);
    OnTap(*row.Open, [this, id = event->Id] {
        hub->MetaClient->Liveops->OpenLiveopsScreen(id);
        // Opening builds the pages of all active events and marks them as seen, so this clears the
        // markers of the other rows, too, and moves Selected.
        Refresh();
    });
}

}
