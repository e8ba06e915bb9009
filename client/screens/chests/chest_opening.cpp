/*
 * Takes a chest from the request to the way back. Begin takes the hold that marks an opening in
 * progress and OpenChest asks the rules; once an OpenChestEvent arrives, Show starts Play, which
 * waits for an earlier Play, collects the finds, changes the screen, runs ShowFinds and then
 * Leave. ShowFinds may offer more for a video, reveals one find per touch and ends with the
 * summary. Routines and tap handlers speak to each other through touched, offer and finds, so the
 * order in which these are reset matters.
 */
#include "client/screens/chests/chest_opening.h"

#include "client/screens/chests/chest_graphics.h"
#include "client/screens/heroes/hero_collection.h"
#include "client/screens/menu/chest_slots.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/screens/options/video_ad_client.h"
#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "client/shell/local_notifications.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/notification_handler.h"
#include "client/shell/power_manager.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/panel.h"
#include "client/ui/widgets/progress_bar.h"
#include "client/visuals/colors.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_layout.h"
#include "client/visuals/hero_stars.h"
#include "core/log.h"
#include "engine/config/chest_data.h"
#include "engine/config/config.h"
#include "engine/config/quest_data.h"
#include "engine/foundation/str.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/messages/game_events.h"
#include "engine/player/chest.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/options/video_ad_engine.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// One key for the whole offer: whether a video may play, how long the offer stands and how many
// views are left are all looked up by it.
static constexpr std::string_view placement = "Chest_Extra_Reward";

struct ChestOpening::Parts : ViewOf<ChestOpening::Parts> {
    static inline const Strings Of{"Screens/ChestOpening"};
    Link<Button> Background{*this, "Background"}, Watch{*this, "EnchantButton"}, Decline{*this, "Enchant/CloseButton"},
        Beside{*this, "Enchant/Beside"};
    Link<Image> Chest{*this, "ChestIcon"}, SummaryChest{*this, "Summary/Chest"};
    Link<Object> Content{*this, "Content"}, Item{*this, "Item"}, ItemIcon{*this, "ItemIcon"}, Figure{*this, "Item/Hero"}, CardBack{*this, "CardBack"},
        Stars{*this, "Item/Stars"}, RuneInfo{*this, "RuneInfo"}, ExtraOverlay{*this, "ExtraOverlay"}, Left{*this, "ItemsLeftPanel"},
        Summary{*this, "Summary"}, Hint{*this, "Content/Hint"};
    Link<Text> Name{*this, "ItemName"}, Count{*this, "ItemCount"}, Rarity{*this, "Item/Rarity"}, ItemsLeft{*this, "ItemsLeft"},
        RuneBonus{*this, "RuneInfo/Text"}, GoldReward{*this, "GoldReward/Text"}, CardReward{*this, "CardReward/Text"}, Views{*this, "EnchantButton/Views"};
    Link<Image> RuneIcon{*this, "RuneInfo/Icon"}, ItemGlow{*this, "ItemGlow"};
    Link<Panel> Enchant{*this, "Enchant"};
    Link<ProgressBar> TimeLeft{*this, "Enchant/ProgressBar"};
    Link<Animator> Clips{*this, "Content"}, EnchantClips{*this, "Enchant"};
};

// The summary is built on a part of this view, so parts has to be initialized first; the order of
// the members in the class sees to that.
ChestOpening::ChestOpening(MetaClient& client)
    : ClientBase(client, ScreenType::ChestOpening), parts(Bound<Parts>()), summary(std::make_unique<ChestSummary>(meta, *parts->Summary)) {
    // One touch sets two flags, the screen's and the summary's, and whichever routine is waiting
    // reads its own.
    OnTap(*parts->Background, [this] {
        touched = true;
        summary->Touch();
    }, "");
    OnTap(*parts->Decline, [this] { offer = Offer::Declined; });
    // During the offer this ends the waiting just as running out of time does.
    OnTap(*parts->Beside, [this] { touched = true; }, "");
}
ChestOpening::~ChestOpening() = default;

// --- asking for it ---

bool ChestOpening::Begin() {
    // The hold itself is the flag: as long as it exists, a further request is turned away.
    if (opening) return false;
    opening = hub.NotificationHandler->Pause();
    return true;
}

void ChestOpening::Cancel() {
    // The hold has to go before the pending notifications are asked for, as it is what keeps them
    // paused.
    opening = {};
    hub.NotificationHandler->ShowPending();
}

void ChestOpening::OpenChest(const ChestId& chest, ScreenType backScreen, int32_t tabIndex) {
    metagame.InventoryEngine->OpenTimerChest(chest, backScreen, tabIndex, hub.ActionBlocker->Until());
}

void ChestOpening::PostChestOpenTutorials(const ChestId& id) {
    if (metagame.InventoryEngine->GetTimerChestIndex(id) >= 0) return;      // it was not opened after all
    // The chest can still be looked up by its id after it has left its timer slot; Play relies on
    // this too.
    auto& slide = metagame.InventoryEngine->GetChest(id).ChestData.PostOpenTutorialId;
    if (!slide.IsEmpty()) meta.TutorialClient->OpenMainMenuSlide(slide);
}

void ChestOpening::DisableChestSummarySell() { summary->EndSelling(); }

// --- opening it ---

void ChestOpening::Show(const OpenChestEvent& event) {
    // The routine outlives the event, so what it needs is copied out of it.
    Opened chest{event.ChestId, event.BackScreen, event.TabIndex, event.DynamicEventPointsReward, event.AdBoostAvailable};
    // The handle of the previous Play is passed in before it is replaced by the new one. Two
    // events in a row therefore form a chain, and the second chest waits for the first to finish.
    playing = hub.Start("OpenChestRoutine", Play(playing, std::move(chest)));
}

Routine ChestOpening::Play(Running before, Opened chest) {
    if (before) co_yield before.Wait();
    // An earlier Play has released the hold on its way out, and an event may come without a
    // request, so it is taken again here. If it is still held, the call changes nothing and its
    // result doesn't matter.
    Begin();
    struct End {                                                            // whatever happens, the next chest can be opened
        ChestOpening& Owner;
        ~End() { Owner.Cancel(); }
    } end(*this);
    // Lives in the routine's frame, so the wake state is sustained until Play ends, by whichever
    // way.
    auto awake = world.The<PowerManager>().SustainState(WakeState::Active);
    // Has to come before Prepare, which writes the number of finds.
    finds = FindsIn(metagame, metagame.InventoryEngine->GetChest(chest.Id), chest.Points);
    if (finds.empty()) {
        ClientLog.Warning("Chest {0} didn't have any content!", chest.Id);
        co_return;
    }
    Prepare(chest);
    while (screens.ScreenChangeInProgress()) co_yield Nothing;
    auto change = screens.GoToScreen(ScreenType::ChestOpening, {.Force = true, .Instant = true});
    if (change) co_yield change.Wait();
    // Runs as a routine of its own, so that Play can watch the screen meanwhile and notice when
    // the player has left it.
    auto showing = hub.Start("ShowFinds", ShowFinds(chest));
    while (showing && screen->IsActive()) co_yield Nothing;
    showing.Stop();                                                         // a found hero can lead the player anywhere
    bool hasHeroes = std::ranges::any_of(finds, [](auto& find) { return !find.Hero.IsEmpty(); });
    if (hasHeroes) meta.HeroCollection->InitHeroCollection();
    // A player who has gone elsewhere is not pulled back to the main menu.
    if (screen->IsActive()) co_await Leave(chest);
    world.The<Audio>().Fade("UITinkle", 0, 0.2f, true);
    // Releases the hold before the stats and notifications are refreshed. End repeats the call
    // when the routine returns.
    Cancel();
    hub.RefreshPlayerStats();
    hub.LocalNotifications->UpdateAll();
}

Routine ChestOpening::ShowFinds(Opened chest) {
    constexpr float arrival = 0.5f;
    co_yield WaitSeconds(arrival);
    // Extra finds are put in front of the others while this runs. It has to be over before the
    // loop below, which takes pointers into finds.
    if (chest.MayHaveMore) co_await OfferMore(chest.Id);
    co_await Touched();
    parts->Chest->Sprite = OpenedChestPicture(picture);
    for (size_t i = 0; i < finds.size(); i++) {
        // Counts what is still to come: with three finds it reads x2, x1 and x0, and the panel is
        // hidden along with the x0 of the last one.
        parts->ItemsLeft->SetText(Format("x{0}", finds.size() - i - 1));
        parts->Left->SetActive(i + 1 < finds.size());
        // Started beside the loop, since its own wait would otherwise hold up the first find.
        if (i == 0) Start("PlayChestOpenEffect", PlayMusic());
        co_await Reveal(&finds[i], i == 0 ? 0.45f : 0.2f);                  // many open a chest by a double click
    }
    parts->Clips->SetTrigger("FinishOpen");
    for (auto* part : {&*parts->Item, &parts->ItemGlow->Owner(), &*parts->Left}) part->SetActive(false);
    // The summary gets a copy; Play still looks through finds for heroes afterwards.
    co_await summary->Show(finds);
}

// Puts the screen back to a closed chest, since the previous opening left the parts as they were
// at its end. The name of the closed picture is kept, as ShowFinds derives the opened one from it.
void ChestOpening::Prepare(const Opened& chest) {
    auto& data = metagame.InventoryEngine->GetChest(chest.Id).ChestData;
    picture = ChestPicture(data.GraphicId, metagame.InventoryEngine->GetChestIconId(chest.Id));
    parts->Chest->Sprite = picture;
    parts->SummaryChest->Sprite = OpenedChestPicture(picture);
    parts->Content->SetActive(true);
    parts->Hint->SetActive(true);
    parts->Item->SetActive(false);
    parts->ItemGlow->Owner().SetActive(false);
    parts->Left->SetActive(true);
    parts->ItemsLeft->SetText(Format("x{0}", finds.size()));
    summary->Hide();
}

Routine ChestOpening::Touched() {
    touched = false;                                                        // earlier touches don't count
    while (!touched) co_yield Nothing;
}

// find points into finds, so that vector must not grow while this runs.
Routine ChestOpening::Reveal(const ChestFind* find, float readable) {
    auto rarity = Rarity(find->Stars);
    parts->Item->SetActive(false);
    parts->Item->SetActive(true);                                           // its clip begins anew
    parts->ItemGlow->Owner().SetActive(true);
    // No stars means a find without rarity, such as gold: it gets "GoldGlow", an empty rarity text
    // and no row of stars. With stars the rarity's name goes in front, as in "{name}Glow".
    parts->ItemGlow->Sprite = Format("{0}Glow", find->Stars > 0 ? NameOf(rarity) : "Gold");
    bool isHero = !find->Hero.IsEmpty();
    parts->ItemIcon->SetActive(!isHero);
    parts->Figure->SetActive(isHero);
    if (isHero) hub.HeroHandler->ShowFigure(*parts->Figure, find->Picture.Hero);
    else meta.Rewards->ShowPicture(*parts->ItemIcon, find->Picture);
    parts->Name->SetText(find->Name);
    parts->Count->SetText(find->Count);
    parts->Rarity->SetText(find->Stars > 0 ? Localized(Format("rarity.{0}", rarity)) : "");
    parts->Rarity->Color = GetHeroRarityColor(rarity);
    parts->ExtraOverlay->SetActive(find->IsExtra);
    ShowMember(*parts->CardBack, rarity);
    parts->Stars->SetActive(find->Stars > 0);
    RefreshStars(*parts->Stars, find->Stars, find->Stars);
    parts->RuneInfo->SetActive(!find->Bonus.empty());
    parts->RuneBonus->SetText(find->Bonus);
    parts->RuneIcon->Sprite = find->BonusIcon;
    parts->Clips->SetTrigger("Open");
    // Touches during this wait are dropped, because Touched clears the flag before it starts to
    // look.
    co_yield WaitSeconds(readable);
    co_await Touched();
}

Routine ChestOpening::PlayMusic() {
    constexpr float lidOpens = 0.5f;
    co_yield WaitSeconds(lidOpens);
    auto& audio = world.The<Audio>();
    audio.Play("UITinkle");
    audio.Fade("UITinkle", 1, 0.3f);
}

// The way back leads through the main menu even if the chest was opened from another screen.
// returnsTo names the final place during this detour, so that IsReturningTo can tell a passing
// visit from a real arrival, and is cleared before the last step.
Routine ChestOpening::Leave(Opened chest) {
    world.The<Audio>().Play("UITransition", {.Variation = "Short"});
    // The tab is changed before the menu appears, so the player doesn't see it switch.
    if (chest.Tab != MainMenuPage::Main) meta.Navigation->OpenTab(chest.Tab);
    returnsTo = chest.BackScreen;
    auto home = screens.GoToScreen(ScreenType::MainMenuNavigation, {.Force = true});
    if (home) co_yield home.Wait();
    returnsTo = ScreenType::None;
    if (chest.BackScreen != ScreenType::MainMenuNavigation) screens.GoToScreen(chest.BackScreen, {.Force = true});
}

// --- more of it for a video ---

Routine ChestOpening::OfferMore(ChestId id) {
    constexpr float readable = 0.5f;
    // Without a video to play the chest goes straight on to waiting for a touch.
    if (!meta.VideoAdClient->MayPlay(placement)) co_return;
    game.Callbacks.TrackFunnelChestEnchantAd(Funnels::ChestEnchant::enchant_ad_offered);
    ShowOffer(metagame.InventoryEngine->GetChest(id).ChestData);
    OnTap(*parts->Watch, [this, id] { AskForVideo(id); });
    co_yield WaitSeconds(readable);
    touched = false;                                                        // who touched the chest before hasn't seen it

    auto* ad = conf.videoAds.Find(std::string(placement));
    // Without a configured video the time is 0, and the loop below lasts for a single frame.
    auto seconds = ad ? float(ad->TimerSeconds) : 0;
    // Four things end the wait: Decline and Watch change offer, a touch sets touched, or time runs
    // out. With a timer of 5 seconds the bar starts at 5 of 5 and sinks towards 0.
    for (float time = 0; offer == Offer::Open && !touched && time <= seconds; time += world.Time.Delta) {
        parts->TimeLeft->SetInstant(seconds - time, seconds, 0);
        co_yield Nothing;
    }
    while (offer == Offer::Watching) co_yield Nothing;
    // Extra finds exist only if the video was rewarded; a declined or failed one skips the
    // celebration.
    if (std::ranges::any_of(finds, &ChestFind::IsExtra)) {
        EngineLog.Debug("Setting extra rewards! {0}", std::ranges::count_if(finds, &ChestFind::IsExtra));
        parts->Clips->SetTrigger("MagicCircleOn");
        // The count from Prepare is outdated now: 4 finds and 2 extra ones make x6.
        parts->ItemsLeft->SetText(Format("x{0}", finds.size()));
        co_yield parts->EnchantClips->Play("Success");
    }
    parts->Enchant->Hide();
    parts->Hint->SetActive(true);
}

void ChestOpening::ShowOffer(const ChestData& data) {
    std::string place(placement);
    offer = Offer::Open;
    parts->Enchant->Show();
    parts->Hint->SetActive(false);                                          // the chest has to wait
    // AskForVideo hides this button and disables the other, so both are restored for the next
    // offer.
    parts->Decline->Owner().SetActive(true);
    parts->Watch->Interactable = true;
    parts->GoldReward->Owner().Parent()->SetActive(data.AdGoldPercentage > 0);
    // The percentage is what comes on top: 50 gives 1 + 50 / 100 = 1.5, shown as x1.5, and 100
    // gives x2.
    parts->GoldReward->SetText(Str::FormatDecimal(1 + float(data.AdGoldPercentage) / 100, "x{0:0.#}"));
    parts->CardReward->Owner().Parent()->SetActive(!data.AdPool.IsEmpty());
    parts->CardReward->SetText("+1");
    auto* ad = conf.videoAds.Find(place);
    parts->Views->SetText(Format("{0}/{1}", metagame.VideoAdEngine->VideoAdAvailableViews(place), ad ? ad->ViewsPerCappingPeriod : 0));
    parts->TimeLeft->SetInstant(1, 1, 0);
}

void ChestOpening::AskForVideo(const ChestId& id) {
    // Counts only while the offer stands, so a second tap, or one after Decline, starts no video.
    if (offer != Offer::Open) return;
    // Set before the video is asked for, since the answer writes Answered and must not be
    // overwritten.
    offer = Offer::Watching;
    parts->Watch->Interactable = false;
    parts->Decline->Owner().SetActive(false);
    game.Callbacks.TrackFunnelChestEnchantAd(Funnels::ChestEnchant::enchant_ad_launched);
    meta.VideoAdClient->ChestBoostPlayVideo(id, [this](const VideoAdRewardedEvent* event) {
        if (event && event->BoostedChestRewards) {
            auto extra = FindsIn(metagame, *event->BoostedChestRewards);
            for (auto& find : extra) find.IsExtra = true;
            // Moves the elements of finds. No pointer into it is in use yet, as ShowFinds is still
            // inside OfferMore.
            finds.insert(finds.begin(), extra.begin(), extra.end());        // they come first
        }
        // Set with or without a reward, or OfferMore would wait in Watching forever.
        offer = Offer::Answered;
    });
}

}
