/*
 * Turns notification data into dialog objects, keeps them in one list and shows each at once or
 * once its screen allows it. Sending by id fills a copy of the configured data and passes it to
 * the other Send, which reuses or makes the object, initialises it and then asks MayShow. A dialog
 * that may not show yet stays in the list until ShowPending, run on screen changes, finds that it
 * may. Entries that are gone or closing are dropped only there, so the lookups in between must
 * test for them.
 */
#include "client/shell/notification_handler.h"

#include "client/shell/client_handler.h"
#include "client/shell/client_signals.h"
#include "client/shell/notification.h"
#include "client/shell/ui_screen.h"
#include "core/log.h"
#include "engine/game/game.h"
#include "platform/content/content.h"

namespace Qor::Client {

using namespace Engine;
using Platform::Ref;

static constexpr int32_t FirstBackPriority = 500;                           // above all screens' buttons

NotificationHandler::NotificationHandler(ClientHandler& hub) : hub(hub) {
    hub.ScreenHandler->OnScreenChanged.Add(*this, [this](ScreenType) { ShowPending(); });
}
NotificationHandler::~NotificationHandler() = default;

// The text of a dialog is written far from what it calls.
static void MakeQuestion(NotificationData& data) {
    using enum NotificationType;
    // Other kinds keep their type and template. With the custom template off, TemplateOf picks the
    // one for YesNo, such as Middle_YesNo.
    if (data.NotificationType != Ok && data.NotificationType != Timed && data.NotificationType != RequireConfirmation) return;
    data.NotificationType = YesNo;
    data.NotificationHide = NotificationHideSetting::Both;
    data.HasCustomTemplate = false;                                         // it has one button at most
}

Ref<Notification> NotificationHandler::Send(const NotificationDataId& id, Showing showing) {
    auto configured = hub.Game.TryGetNotificationData(id);
    if (!configured) {
        ClientLog.Error("Tried to send notification with id {0} but no such NotificationData exists", id);
        return {};
    }
    NotificationData data = *configured;                                    // each showing has its own values
    bool asksForMoney = data.NotificationType == NotificationType::GemConfirmation || data.NotificationType == NotificationType::GoldConfirmation;
    // An explicit price goes in front, so {7} becomes {price, 7}. Kinds that don't ask for money
    // get an empty text there, which keeps the later positions the same. This must come before the
    // description is formatted.
    if (data.HasExplicitCurrencyRequirement)                                // the texts of other kinds count it, too
        showing.Variables.insert(showing.Variables.begin(), asksForMoney ? Value(data.CurrencyRequirement) : Value(""));
    else if (asksForMoney && !showing.Variables.empty())
        if (auto* price = showing.Variables.front().As<int32_t>()) data.ImplicitCurrencyRequirement = *price;
    data.FormatedDescription = showing.Variables.empty() ? data.Description() : FormatValues(data.Description(), showing.Variables);
    data.Calls = std::move(showing.Calls);
    data.AllowCancel = showing.AllowCancel;
    data.DeclineLoses = showing.DeclineLoses;
    // The calls have moved into data by now, so the test has to look there.
    if (data.AllowCancel && !data.Calls.empty()) MakeQuestion(data);
    data.AdditionalDescriptions = std::move(showing.Texts);
    data.HeroId = showing.HeroId;
    data.HeroIds = std::move(showing.HeroIds);
    return Send(std::move(data), showing.ForceNew);
}

// A custom template goes by its own id, or by the data's id if that is empty. If the content lacks
// it, the position and type decide: a Timed one in the Middle takes "Notifications/Middle", a
// YesNo one "Notifications/Middle_YesNo".
static std::string TemplateOf(const Platform::Content& content, const NotificationData& data) {
    if (data.HasCustomTemplate) {
        auto own = "Notifications/" + (data.CustomTemplateId.empty() ? Format("{0}", data.Id) : data.CustomTemplateId);
        if (content.Has(own)) return own;
        ClientLog.Error("Notifications: {0}", own);                         // the server may be ahead of this client
    }
    std::string id = "Notifications/" + NameOf(data.NotificationPosition);
    bool plain = data.NotificationType == NotificationType::Timed || data.NotificationType == NotificationType::RequireConfirmation;
    return plain ? id : id + "_" + NameOf(data.NotificationType);
}

Ref<Notification> NotificationHandler::Send(NotificationData data, bool forceNew) {
    hub.Game.Callbacks.StartFadeOut();                                      // nobody answers a dialog behind the splash screen
    // A dialog with this id that isn't closing is filled anew. It keeps its object, template and
    // parent, which are chosen only on creation.
    auto dialog = forceNew ? Ref<Notification>() : TryGetNotification(data.Id);
    if (!dialog) {
        auto& content = hub.World.The<Platform::Content>();
        auto& object = content.Make(TemplateOf(content, data), hub.World.Workshop);
        object.SetActive(false);
        object.SetParent(data.LowLayer ? *hub.UI.Search("LowNotifications") : hub.DialogCanvas);
        dialog = object.GetOrAdd<Notification>();
        notifications.push_back(dialog);
    }
    dialog->Owner().SetSiblingIndex(dialog->Owner().Parent()->ChildCount());       // one that is told anew may lie below others
    // The data moves into the dialog here, so what follows reads dialog->Data(). Each Send takes
    // the next priority, 500, then 501, so the latest dialog, even a reused one, has the highest.
    dialog->Init(hub, std::move(data), FirstBackPriority + sent++);
    if (MayShow(dialog->Data())) {
        if (dialog->Data().NotificationType != NotificationType::Timed) hub.World.The<ClientSignals>().CloseCurrentInfo();
        dialog->Show();
    }
    return dialog;
}

// A dialog without a screen may always show. One for the current screen waits while a window is
// open, and one for the open window may show. A page hosted elsewhere must also be active itself:
// its host then counts as the place. Pauses hold back only main menu dialogs that list tabs, and
// these also need the current tab among them.
bool NotificationHandler::MayShow(const NotificationData& data) const {
    auto& screens = *hub.ScreenHandler;
    if (data.ScreenType == ScreenType::None) return true;
    if (!hub.MetaClient) return false;                                      // the screens are still to be made
    auto& own = screens.Screen(data.ScreenType);
    auto place = own.Host().ScreenType;                                     // the page of a tab counts while that is open
    if (place != data.ScreenType && !own.IsActive()) return false;
    if (place != screens.CurrentScreen()) return place == screens.CurrentWindowScreen();
    if (screens.CurrentWindowScreen() != ScreenType::None) return false;
    if (data.ScreenType != ScreenType::MainMenuNavigation || data.ScreenTabs.empty()) return true;
    return !pauses.Any() && std::ranges::count(data.ScreenTabs, screens.MenuTab) > 0;
}

void NotificationHandler::ShowPending() {
    std::erase_if(notifications, [](auto& dialog) { return !dialog || dialog->IsClosing(); });
    // Show can set off code that sends another dialog and so changes the list, which would
    // invalidate the loop's iterators. Hence the copy, and the state of each dialog is tested
    // again when its turn comes.
    auto present = notifications;
    for (auto& dialog : present)
        if (dialog && !dialog->IsRunning() && !dialog->IsClosing() && MayShow(dialog->Data())) dialog->Show();
}

size_t NotificationHandler::ActiveCount() const {
    return size_t(std::ranges::count_if(notifications, [](auto& dialog) { return dialog && dialog->IsRunning(); }));
}

// Timed ones never count, RequireConfirmation only in the middle, and the other kinds wherever
// they stand.
static bool IsQuestion(const NotificationData& data) {                      // a note at the edge may stay, and all goes on below
    if (data.NotificationType == NotificationType::RequireConfirmation) return data.NotificationPosition == NotificationPosition::Middle;
    return data.NotificationType != NotificationType::Timed;
}

bool NotificationHandler::IsAsking() const {
    return std::ranges::any_of(notifications, [](auto& dialog) { return dialog && dialog->IsRunning() && IsQuestion(dialog->Data()); });
}

bool NotificationHandler::IsTelling() const {
    return std::ranges::any_of(notifications, [](auto& dialog) {
        return dialog && dialog->IsRunning() && dialog->Data().NotificationType == NotificationType::Timed;
    });
}

// With several of the same id, made by forceNew, the one sent first is found. Closing ones are
// passed over, so sending that id again makes a new object.
Ref<Notification> NotificationHandler::TryGetNotification(const NotificationDataId& id) const {
    for (auto& dialog : notifications)
        if (dialog && !dialog->IsClosing() && dialog->Data().Id == id) return dialog;
    return {};
}

}
