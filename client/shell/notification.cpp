/*
 * Fills a dialog or note from its data, waits for an answer, and closes it. Init binds the
 * template's parts, writes texts and heroes and wires the buttons; Show then makes it visible and
 * starts it running. Buttons go through Press, which runs the one call that belongs to the answer,
 * while notes go through Pass, which runs all of them. Both close by Hide, which works only once
 * and leaves the destroying to a routine on the hub. The flags running and closing keep late
 * touches out.
 */
#include "client/shell/notification.h"

#include "client/shell/back_keys.h"
#include "client/shell/client_handler.h"
#include "client/shell/client_signals.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/notification_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/screen_handler.h"
#include "client/ui/tap.h"
#include "client/visuals/background_blur.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout_callbacks.h"
#include "core/log.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/hero.h"
#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/graphic.h"
#include "platform/ui/input.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// A template may lack each of these parts, so they are tested before use.
struct Notification::Parts : ViewOf<Notification::Parts> {
    static inline const Strings Of{"Notifications/Middle_YesNo"};
    Link<Text> Title{*this, "Title", Optional};
    Link<Text> Description{*this, "Description", Optional};
    Link<Button> YesButton{*this, "YesButton", Optional};
    Link<Button> NoButton{*this, "NoButton", Optional};
    Link<Button> OkButton{*this, "OkButton", Optional};
    Link<Button> CancelButton{*this, "CancelButton", Optional};
    Link<Button> CloseButton{*this, "CloseButton", Optional};               // only closes it
    Link<Button> UseCurrencyButton{*this, "UseCurrencyButton", Optional};
    Link<Button> Background{*this, "Background", Optional};                 // all that lies beside it
    Link<Platform::Toggle> Choice{*this, "Toggle", Optional};
    Link<Image> Banner{*this, "Banner", Optional};
};

struct NoteRooms {                                                          // in a world: those that are seen
    explicit NoteRooms(World&) {}
    std::vector<Ref<Object>> Seen;
};
void NoteRoom::OnEnable() { World().The<NoteRooms>().Seen.push_back(Owner()); }
// Taken out by identity and not from the end, since rooms may close in another order than they
// opened.
void NoteRoom::OnDisable() { std::erase(World().The<NoteRooms>().Seen, &Owner()); }

Notification::Notification() : parts(std::make_unique<Parts>()) {}
Notification::~Notification() = default;
void Notification::Init(ClientHandler& client, NotificationData shown, int32_t backPriority) {
    hub = &client;
    // The data must be in place before the texts, heroes and buttons below, which all read it.
    data = std::move(shown);
    parts->Bind(Owner());
    ShowTexts();
    ShowHeroes();
    if (data.EnableBlur) Owner().GetOrAdd<BackgroundBlur>();
    WireButtons(backPriority);
}

// --- what it shows ---

static void Write(const Link<Button>& button, const std::string& caption) {
    // An empty caption leaves the text that the template brings along.
    if (!button || caption.empty()) return;
    if (auto text = button->Owner().InChildren<Text>(true)) text->SetText(caption);
}

void Notification::ShowTexts() {
    if (parts->Title) parts->Title->SetText(data.Title());
    if (parts->Description) parts->Description->SetText(data.FormatedDescription);
    auto endsLine = [](char c) { return c == '\n' || c == '\r'; };
    // Without a duration of its own a text gets one second, and 1.5 more for each line: two lines
    // with one '\n' between them stay for 1 + 1.5 * 2 = 4 seconds. A "\r\n" counts as two line
    // ends.
    if (data.Duration <= 0) data.Duration = 1 + 1.5f * float(1 + std::ranges::count_if(data.FormatedDescription, endsLine));
    int32_t price = data.HasExplicitCurrencyRequirement ? data.CurrencyRequirement : data.ImplicitCurrencyRequirement;
    Write(parts->UseCurrencyButton, Format("{0} {1}", GetLocalization("word.use"), price));
    Write(parts->YesButton, data.YesLabel());
    Write(parts->OkButton, data.YesLabel());
    // The label for declining goes to the one button that the template has for it, the NoButton
    // first.
    Write(parts->NoButton ? parts->NoButton : parts->CancelButton, data.NoLabel());
    if (parts->Banner && !data.Image.empty()) parts->Banner->Sprite = data.Image;
    for (auto& [name, text] : data.AdditionalDescriptions) {
        // A name that the template lacks is passed over silently; a part that is there but holds
        // no text is logged.
        auto part = Owner().Search(name);
        auto shown = part ? part->InChildren<Text>(true) : Ref<Text>();
        if (shown) shown->SetText(text);
        else if (part) ClientLog.Error("{0} has no text", part->Path());
    }
}

void Notification::ShowHeroes() {
    if (data.HeroId.IsEmpty() && data.HeroIds.empty()) return;              // also before the login
    auto& metagame = hub->Game.Metagame();
    if (auto place = Owner().Search("HeroCard"); place && !data.HeroId.IsEmpty()) {
        // Cleared before the hero is looked up, so an unknown hero leaves the place empty instead
        // of showing an old card.
        DespawnChildren(*place);
        if (auto* hero = metagame.HeroEngine->TryGetHero(data.HeroId)) {
            auto card = hub->HeroHandler->InstantiateMenuHeroLayoutSmall();
            auto callbacks = std::make_shared<HeroLayoutCallbacks_hero>(metagame);
            // The card stands for the hero alone, so it is told that he is neither leader nor
            // member of a party.
            callbacks->IsPartyLeader = callbacks->IsPartyMember = [](auto&) { return false; };
            card->ResetHeroLayoutSmall(hero->Id, hero->HeroDataId, true, callbacks);
            card->Owner().SetParent(*place);
        }
    }
    auto list = data.HeroIds.empty() ? nullptr : Owner().Search("Heroes");
    if (!list) return;
    DespawnChildren(*list);
    for (auto& id : data.HeroIds) {                                         // face down: only how rare they are
        // The RewardCard template must have the parts CardBack, CardFront, Icon and Rarity, which
        // are used without a test.
        auto& card = World().The<Content>().Make("RewardCard", *list);
        card.Search("CardBack")->SetActive(false);
        card.Search("CardFront")->SetActive(true);
        card.Search("Icon")->GetOrAdd<Image>().Sprite = "Heroes";
        if (auto* hero = metagame.HeroEngine->TryGetHero(id)) ShowMember(*card.Search("Rarity"), hero->Rarity());
    }
}

// --- what it does ---

static bool Closes(NotificationHideSetting which, NotificationHideSetting answer) {
    // Both closes for either answer; None matches neither and leaves the dialog open.
    return which == answer || which == NotificationHideSetting::Both;
}

void Notification::Wire(const ButtonLink& button, Answer answer) {
    if (button) OnTap(*button, [this, answer] { Press(answer); });
}

// Where both answers lead somewhere or cost something, the template has a button that only closes it. Returns what the back key presses.
Ref<Button> Notification::WireAnswers(const ButtonLink& yes, const ButtonLink& no, ScreenType agreed, ScreenType declined) {
    using Hides = NotificationHideSetting;
    bool noHides = Closes(data.NotificationHide, Hides::Cancel);
    // The places in Calls are fixed: 0 is for agreeing, 1 for declining. Whoever fills the data
    // must keep this order.
    Wire(yes, {.Call = 0, .Hides = Closes(data.NotificationHide, Hides::Confirm), .Next = agreed});
    Wire(no, {.Call = 1, .Hides = noHides, .Cancels = true, .Next = declined});
    // The number of calls is one past the last place, so Press finds nothing to run: with two
    // calls, 2 is not below 2.
    Wire(parts->CloseButton, {.Call = data.Calls.size(), .Hides = true, .Cancels = true});
    if (no) no->Owner().SetActive(data.AllowCancel);
    // Where declining loses something, the back key gets no button, so that nobody declines by
    // leaving.
    if (data.DeclineLoses) return {};
    if (parts->CloseButton) return *parts->CloseButton;
    // The back key may press the declining button only if that closes the dialog; otherwise it
    // would seem to do nothing.
    return no && noHides ? Ref(*no) : Ref<Button>();
}

void Notification::WireButtons(int32_t backPriority) {
    Ref<Button> decline;
    switch (data.NotificationType) {
    case NotificationType::YesNo:
    case NotificationType::YesNoCancel:
    case NotificationType::EnergyConfirmation:
        decline = WireAnswers(parts->YesButton, parts->NoButton, data.YesScreen, data.NoScreen);
        break;
    case NotificationType::GemConfirmation:
    case NotificationType::GoldConfirmation:
        // Paying leads to no other screen; what follows is left to the calls.
        decline = WireAnswers(parts->UseCurrencyButton, parts->CancelButton, ScreenType::None, ScreenType::None);
        break;
    case NotificationType::Ok:
        // Every setting but None closes it here, since there is only one answer.
        Wire(parts->OkButton,
             {.Call = 0, .Hides = data.NotificationHide != NotificationHideSetting::None, .Cancels = data.ForceBackButton});
        if (parts->OkButton && data.ForceBackButton) hub->BackKeys->Add(*parts->OkButton, backPriority);
        break;
    case NotificationType::Toggle:
        // One button gives two answers: call 0 with the toggle on, call 1 with it off or missing.
        // It closes either way.
        if (parts->OkButton) OnTap(*parts->OkButton, [this] { Press({.Call = parts->Choice && parts->Choice->IsOn() ? 0u : 1u, .Hides = true}); });
        break;
    // These have no buttons to wire; a tap or the time ends them through Pass.
    case NotificationType::Timed:
    case NotificationType::RequireConfirmation: break;
    }
    if (decline) hub->BackKeys->Add(*decline, backPriority);
    if (parts->Background) OnTap(*parts->Background, [this] { TouchBeside(); }, "");
}

static int32_t PageOf(ScreenType screen) {                                  // of the main menu; -1 for a screen of its own
    switch (screen) {
    case ScreenType::Shop: return MainMenuPage::Shop;
    case ScreenType::MainMenu: return MainMenuPage::Main;
    case ScreenType::Friends: return MainMenuPage::Guild;
    default: return -1;
    }
}

void Notification::Press(const Answer& answer) {
    // Further taps while the dialog fades out must not answer a second time.
    if (closing) return;
    auto calls = data.Calls;                                                // one of them may fill this dialog anew
    // Closing comes before the call, so that whatever the call does meets a dialog that takes no
    // more answers. An answer that doesn't hide leaves it open for another press.
    if (answer.Hides) Hide(answer.Cancels);
    if (answer.Call < calls.size()) calls[answer.Call]();
    if (answer.Next == ScreenType::None) return;
    auto& screens = *hub->ScreenHandler;
    // Declining leaves the open windows alone, even if it leads to a screen that is already drawn.
    if (!answer.Cancels && screens.IsDrawn(answer.Next)) screens.DisableWindows();
    // Must come before the page is looked up: PageOf has no page for the collection, so it would
    // go to GoToScreen instead.
    if (answer.Next == ScreenType::HeroCollection) return hub->NotificationHandler->HeroesAsked();
    GoToMainMenuEvent page;
    page.TabIndex = PageOf(answer.Next);
    // Friends, for example, becomes page 4 of the main menu, while a screen without a page gives
    // -1 and is opened by itself.
    if (page.TabIndex >= 0) hub->Handle(page);
    else screens.GoToScreen(answer.Next);
}

static bool IsNote(NotificationType type) { return type == NotificationType::Timed || type == NotificationType::RequireConfirmation; }

void Notification::OnPointerClick(PointerEvent&) {
    // A question needs one of its buttons; only a note takes a tap anywhere on itself as the
    // answer.
    if (IsNote(data.NotificationType)) Pass();
}

void Notification::TouchBeside() {
    if (closing || !running) return;
    // This way out runs no call, unlike a note, whose calls run even when the touch lands beside
    // it.
    if (HideOnBackgroundClick || data.NotificationType == NotificationType::YesNoCancel) return Hide(false);
    if (IsNote(data.NotificationType)) Pass();
}

void Notification::Pass() {
    if (closing || !running) return;
    // Copied because a call may replace the data, which would pull the list away from under the
    // loop.
    auto calls = data.Calls;
    Hide(false);
    for (auto& call : calls) call();
}

void Notification::TakeRoom() {
    auto& rooms = World().The<NoteRooms>().Seen;
    // Only notes at the top move into a room, and only while one is enabled; otherwise the
    // template's place stays.
    if (!IsNote(data.NotificationType) || data.NotificationPosition != NotificationPosition::Top || rooms.empty()) return;
    // The room enabled last counts, as the one that belongs to the latest screen.
    auto& room = *rooms.back();
    auto& canvas = *Owner().Parent();
    Vec2 corner = canvas.ToLocal(room.ToWorld(Vec2{room.Rect().Min.X, room.Rect().Max().Y})).XY();
    auto place = Owner().Place();
    // The inset is measured from the canvas's upper left corner, with Y growing upwards. A canvas
    // that begins at X -500 and ends at Y 900, with the room's corner at (-300, 700), gives {200,
    // 200}.
    place.Inset = {corner.X - canvas.Rect().Min.X, canvas.Rect().Max().Y - corner.Y};
    place.W = room.Size().X;
    place.H = room.Size().Y;
    Owner().SetPlace(place);
}

void Notification::Show() {
    Owner().SetActive(true);
    TakeRoom();
    if (auto* animator = Owner().TryGet<Animator>()) animator->SetTrigger("Show");
    // Counting begins at each Show, so a note shown again gets its full time.
    shownFor = 0;
    running = true;
    // A timed note goes by itself, so it neither concerns the back keys nor holds up the next tap.
    if (data.NotificationType == NotificationType::Timed) return;
    hub->BackKeys->LetRead(Owner());
    if (!data.Calls.empty()) World().The<Input>().DelaySecondTap();         // one question may follow the other below the same finger
}

void Notification::Update() {
    TakeRoom();                                                             // the player may have gone to another screen
    // A note that requires confirmation never runs out; it waits for its tap.
    if (!running || data.NotificationType != NotificationType::Timed) return;
    shownFor += Time().Delta;
    if (shownFor >= data.Duration) Pass();
}

// Takes its arguments by value because the routine lives on after Hide has returned. The reference
// is tested again after each wait, as the dialog may be destroyed by somebody else meanwhile.
// Without an animator, or when inactive, it is destroyed without waiting.
static Routine Close(Ref<Object> dialog, std::string trigger) {
    if (auto* animator = dialog->TryGet<Animator>(); animator && dialog->Active()) {
        animator->SetTrigger(trigger);
        while (dialog && animator->Playing(trigger)) co_yield Nothing;
    }
    if (dialog) dialog->Destroy();
}

void Notification::Hide(bool cancel) {
    // Only the first call gets through, so touch, back key and time together start a single
    // closing routine.
    if (std::exchange(closing, true)) return;
    running = false;
    if (auto* blur = Owner().TryGet<BackgroundBlur>()) blur->SetEnabled(false);
    bool wasTouched = data.NotificationType != NotificationType::Timed;     // a note goes by itself
    if (wasTouched) World().The<ClientSignals>().ProcessTouch();
    for (auto& part : Owner().AllInChildren<Selectable>(true)) part->Destroy();         // what fades away can't be touched any more
    Owner().GetOrAdd<VisibilityGroup>().Interactable = false;
    // Started on the hub and not on the dialog, which the routine itself destroys at its end.
    hub->Start("Close dialog", Close(Owner(), cancel ? "Cancel" : "Hide"));
}

}
