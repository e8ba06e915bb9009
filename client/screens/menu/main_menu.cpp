/*
 * Fills the hub page and leads from it to other screens. The constructor binds the named widgets
 * and wires their taps once; afterwards the methods only rewrite what those widgets show.
 * RefreshPlayer redraws what hangs on the player's state, such as locks and the leader's figure,
 * while RefreshTimers redraws news, quest and gift, which can change by time alone. IsGiftDue and
 * IsChestWaitingInTutorial each serve several places, so button, marker and quest panel judge by
 * the same test.
 */
#include "client/screens/menu/main_menu.h"

#include "client/screens/chests/chest_opening.h"
#include "client/screens/chests/daily_rewards.h"
#include "client/screens/chests/inbox.h"
#include "client/screens/events/daily_quests_client.h"
#include "client/screens/events/dynamic_event_client.h"
#include "client/screens/events/portal_key_menu.h"
#include "client/screens/heroes/hero_codex.h"
#include "client/screens/heroes/superior_heroes.h"
#include "client/screens/menu/dialogs.h"
#include "client/screens/menu/liveops.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/intro.h"
#include "client/screens/options/settings_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/screens/runes/workshop.h"
#include "client/shell/action_blocker.h"
#include "client/shell/client_handler.h"
#include "client/shell/menu_mix.h"
#include "client/shell/notification_handler.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/progress_bar.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/info_client.h"
#include "client/visuals/marker_manager.h"
#include "client/visuals/texts.h"
#include "engine/config/config.h"
#include "engine/config/event_data.h"
#include "engine/config/quest_data.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/chests/daily_reward_engine.h"
#include "engine/rules/chests/inventory_engine.h"
#include "engine/rules/events/daily_quest_engine.h"
#include "engine/rules/events/dynamic_event_engine.h"
#include "engine/rules/guild/guild_boss_engine.h"
#include "engine/rules/heroes/craft_engine.h"
#include "engine/rules/heroes/hero_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "engine/rules/options/account_engine.h"
#include "engine/rules/shop/offer_engine.h"
#include "platform/audio/audio.h"
#include "platform/scene/view.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// Each Link ties a field to a widget of the page by its name there, so renaming one in the page
// needs the same change in the string here.
struct MainMenu::Parts : ViewOf<MainMenu::Parts> {
    static inline const Strings Of{"Pages/MainMenu"};
    Link<Button> StoryButton{*this, "StoryButton"}, SettingsButton{*this, "SettingsButton"}, InboxButton{*this, "InboxButton"},
        HeroCodexButton{*this, "HeroCodexButton"}, TinkererButton{*this, "TinkererButton"},
        SuperiorHeroesButton{*this, "SuperiorHeroesButton"}, DynamicEventButton{*this, "DynamicEventButton"},
        LiveopsButton{*this, "LiveopsButton"}, DailyRewardNotification{*this, "DailyRewardNotification"},
        DailyQuestInfo{*this, "DailyQuestInfo"}, QuestsButton{*this, "QuestsButton"}, PortalKeysButton{*this, "PortalKeysButton"},
        FreeChestArea{*this, "FreeChestArea"}, GrandChestArea{*this, "GrandChestArea"};
    Link<Object> LeaderHero{*this, "LeaderHero"}, DynamicEventLocked{*this, "DynamicEventLocked"},
        SuperiorHeroesLocked{*this, "SuperiorHeroesLocked"}, TinkererLocked{*this, "TinkererLocked"};
    Link<Object> QuestCompletion{*this, "QuestCompletion"};
    Link<Image> QuestReward{*this, "QuestReward"};
    // Two names differ from their fields: NewsTitle is the widget "EventInfoText" and NewsText is
    // "EventHint".
    Link<Text> QuestName{*this, "QuestName"}, QuestDescription{*this, "QuestDescription"}, NewsTitle{*this, "EventInfoText"},
        NewsText{*this, "EventHint"}, LiveopsTimer{*this, "LiveopsTimer"};
    Link<ProgressBar> QuestProgressBar{*this, "QuestProgressBar"};
};

// The tap handlers look up their target in meta when they run, not here, so those other screens
// need not exist yet while this one is built. The MarkerManager is used at once and must be there.
MainMenu::MainMenu(MetaClient& client) : ClientBase(client, ScreenType::MainMenu), parts(Bound<Parts>()) {
    // Both arguments are moved into the handler, which outlives this constructor. The screen opens
    // first and the activity is set after it, so the name given here stands even if opening has
    // set another.
    auto opens = [this](Button& button, std::string activity, Action open) {
        OnTap(button, [this, activity = std::move(activity), open = std::move(open)] {
            open();
            meta.SetActivityUI(activity);
        });
    };
    OnTap(*parts->StoryButton, [this] { GoOnStory(); });
    OnBack(*parts->SettingsButton, 50, [this] { meta.SettingsClient->Open(); });
    opens(*parts->InboxButton, "mailbox", [this] { meta.Inbox->OpenInbox(); });
    opens(*parts->HeroCodexButton, "codex", [this] { meta.HeroCodex->OpenHeroCodex(); });
    opens(*parts->TinkererButton, "crafting_hub", [this] { meta.Workshop->OpenTinkerer(); });
    OnTap(*parts->DynamicEventButton, [this] { meta.DynamicEventClient->OpenDynamicEventsScreen(); });
    OnTap(*parts->LiveopsButton, [this] { meta.Liveops->OpenLiveopsScreen(""); });
    for (auto* button : {&*parts->DailyQuestInfo, &*parts->QuestsButton}) OnTap(*button, [this] { meta.DailyQuestsClient->TryOpenQuestMenu(); }, "");
    OnTap(*parts->PortalKeysButton, [this] { OpenPortalKeys(); });
    OnTap(*parts->SuperiorHeroesButton, [this] { OpenAltar(); });
    // While a tutorial slide is current the tap is dropped before the sound is played, so the
    // player hears nothing for a tap that does nothing.
    OnTap(*parts->DailyRewardNotification, [this] {
        if (!meta.TutorialClient->CurrentTutorialSlideId().IsEmpty()) return;
        world.The<Audio>().Play("UITap");
        meta.DailyRewards->OpenDailyRewards(true, true);
    }, "");
    // The two chest areas differ only in the engine method they pass; OpenChest does the rest for
    // both.
    OnTap(*parts->FreeChestArea, [this] { OpenChest(&InventoryEngine::OpenFreeChest); });
    OnTap(*parts->GrandChestArea, [this] { OpenChest(&InventoryEngine::OpenGrandChest); });
    // Asked anew at each enabling, so a feature that was switched while the page was away counts
    // on return.
    screen->Enabled.Add(*this, [this] {
        bool hasQuests = metagame.IsFeatureEnabled("DailyQuests");
        parts->GrandChestArea->Owner().SetActive(!hasQuests);
        parts->QuestsButton->Owner().SetActive(!hasQuests);                 // else their panel leads there
        meta.Intro->ResetInitialHeroList();
        hub.MarkerManager->RefreshAllMarkers();
    });
    // The marker wants a number: 1 while a gift is due, otherwise 0.
    hub.MarkerManager->Add("DailyRewards", [this] { return int32_t(IsGiftDue()); });
    // Cheap to call for every change of heroes, because ShowLeader returns early while the figure
    // would stay the same.
    meta.HeroesChanged.Add(*this, [this] { ShowLeader(); });
}
// Defined here and not in the header, because the unique_ptr needs the full Parts to delete it.
MainMenu::~MainMenu() = default;

// --- ways into other screens ---

void MainMenu::GoOnStory() {
    // A tap during a screen change is dropped whole, so the tutorial does not move on for a
    // journey that never starts.
    if (screens.ScreenChangeInProgress()) return;
    // The tutorial is told of the tap even when the waiting chest then bars the way to the map.
    meta.TutorialClient->NextSlideOnAction("");
    if (IsChestWaitingInTutorial()) {
        hub.NotificationHandler->Send(NotificationDataId("Tutorial.OpenChest"));
        return;
    }
    screens.GoToScreen(ScreenType::Map);
    meta.SetActivityUI("campaign_hub");
}

// Looks at the first timer chest alone, and only in the SecondDungeon stage. A full second place
// behind an empty first one therefore gives false. The test for an empty list must come before
// front(), which needs at least one element.
bool MainMenu::IsChestWaitingInTutorial() const {
    auto& chests = player.TimerChests();
    return player.GetTutorialStage() == TutorialStage::SecondDungeon && !chests.empty() && !chests.front().IsEmpty();
}

// The button stays usable while locked: the tap then shows the rank that unlocks the heroes,
// beside the button, and leaves the activity as it was.
void MainMenu::OpenAltar() {
    if (player.SuperiorHeroesUnlocked()) {
        meta.SuperiorHeroes->OpenSuperiorHeroScreen();
        return meta.SetActivityUI("altar");
    }
    hub.InfoClient->InstantiateInfo(InfoDataId("SuperiorHeroes.Unlock"), parts->SuperiorHeroesButton->Owner(),
                                    {metagame.CraftEngine->SuperiorHeroesUnlockRank()}, {0, 25});
}

// Does nothing until the tutorial is finished, so neither the shop sound nor the activity changes
// before that.
void MainMenu::OpenPortalKeys() {
    if (player.GetTutorialStage() != TutorialStage::Finished) return;
    meta.PortalKeyMenu->Open();
    EnterShop(world.The<Audio>(), "Blacksmith");
    meta.TutorialClient->NextSlideOnAction("GoToPortalKeys");
    meta.SetActivityUI("keys_hub");
}

// If Begin refuses, the engine is never asked and no chest is opened. The method comes as a
// pointer to member, which smart pointers do not take with ->*, hence get(); the brackets around
// it are needed because a call binds tighter than ->*.
void MainMenu::OpenChest(void (InventoryEngine::*open)(std::function<void()>)) {
    if (!meta.ChestOpening->Begin()) return;
    (metagame.InventoryEngine.get()->*open)(hub.ActionBlocker->Until());
}

// --- what it shows ---

// It stands in front of the place's picture; the name below it tells what will be here.
static void ShowLock(Object& lock, bool isLocked, const std::string& until) {
    // The text is written even while the lock is hidden, so it is right whenever the lock appears.
    // Each lock object must hold a part named LockText, since the found part is used at once.
    lock.SetActive(isLocked);
    lock.Search("LockText")->GetOrAdd<Text>().SetText(until);
}

void MainMenu::RefreshPlayer() {
    auto rank = Str::ToTitleCase(Localized("word.rank"));
    // With the word "rank" and an unlock rank of 12, the lock reads "Rank 12". The button itself
    // is not switched off here, since OpenAltar explains the lock on a tap; the tinkerer's button
    // below has no such answer and is disabled instead.
    ShowLock(*parts->SuperiorHeroesLocked, !player.SuperiorHeroesUnlocked(), Format("{0} {1}", rank, metagame.CraftEngine->SuperiorHeroesUnlockRank()));
    parts->TinkererButton->Interactable = player.TinkererUnlocked();
    ShowLock(*parts->TinkererLocked, !player.TinkererUnlocked(), Localized("word.locked"));
    parts->DailyRewardNotification->Owner().SetActive(IsGiftDue());
    RefreshDynamicEventButton();
    ShowLeader();
}

// Without a leader, or with one the engine does not know, the last figure stays. The comparison is
// by HeroDataId, not by the hero's own id: two heroes of the same data look alike, so changing
// between them builds nothing new.
void MainMenu::ShowLeader() {
    auto leader = metagame.PartyEngine->GetCurrentParty(PartyType::Normal).Leader();
    auto* hero = leader.IsEmpty() ? nullptr : metagame.HeroEngine->TryGetHero(leader);
    if (!hero || hero->HeroDataId == shownLeader) return;
    shownLeader = hero->HeroDataId;
    hub.HeroHandler->ShowFigure(*parts->LeaderHero, shownLeader);
}

// Due once the tutorial is over and either a day has passed since the last claim or nothing was
// ever claimed. With 3 days claimed and 0 days passed it is false, with 1 day passed true; with 0
// days claimed it is true whatever the days say.
bool MainMenu::IsGiftDue() const {
    auto& rewards = *metagame.DailyRewardEngine;
    return player.GetTutorialStage() == TutorialStage::Finished && (rewards.DaysSinceLastDailyRewardClaimed() > 0 || rewards.DailyRewardDaysClaimed() == 0);
}

// Navigation calls this as well whenever its screen is enabled, so button and lock are current on
// return without a full RefreshPlayer.
void MainMenu::RefreshDynamicEventButton() {
    auto& events = *metagame.DynamicEventEngine;
    bool isOpen = events.DynamicEventsUnlocked();
    parts->DynamicEventButton->Interactable = isOpen;
    ShowLock(*parts->DynamicEventLocked, !isOpen, Format(Localized("tutorial.dynamicevents.unlock"), events.DynamicEventsUnlockRank()));
}

// Title and text come from the first event in the list, but the timer shows whichever ends
// soonest, so the two may belong to different events.
void MainMenu::ShowNews() {
    auto events = metagame.OfferEngine->GetActiveLiveOpsEvents();
    // Clearing the list makes locked events look like none at all, so one test below hides the
    // button for both cases.
    if (!metagame.AccountEngine->LiveopsEventsUnlocked()) events.clear();
    parts->LiveopsButton->Owner().SetActive(!events.empty());
    if (events.empty()) return;
    parts->NewsTitle->SetText(events.front()->Title);
    parts->NewsText->SetText(events.front()->Description);
    int32_t first = 0;                                                      // seconds until the first of them ends
    for (auto& event : events) {
        int32_t left = metagame.OfferEngine->SecondsUntilLiveopsEventEnd(event->Id);
        // Zero in first means that none was found yet, and events without time left are skipped.
        // With 500, 0 and 300 seconds left, first becomes 500, stays 500, then becomes 300. If
        // none has time left it stays 0 and the timer's parent is hidden.
        if (left > 0 && (first == 0 || left < first)) first = left;
    }
    parts->LiveopsTimer->Owner().Parent()->SetActive(first > 0);
    parts->LiveopsTimer->SetText(FormatToTime(metagame, first, true, false, Str::TimeFormat::TwoSignificant));
}

void MainMenu::RefreshTimers() {
    ShowNews();
    ShowQuest();
    // Repeated from RefreshPlayer because a new day can begin while the page stands open and
    // nothing about the player changes.
    parts->DailyRewardNotification->Owner().SetActive(IsGiftDue());
    hub.MarkerManager->RefreshAllMarkers("Achievements");
    hub.MarkerManager->RefreshAllMarkers("Inbox");
}

// Shows one thing in the panel: a quest if its data is found, else a boost, else the time until
// new quests. The panel stays hidden until the player creation stage is over, and also while the
// tutorial's chest waits, so that it does not draw the eye from it.
void MainMenu::ShowQuest() {
    bool isNamed = player.GetTutorialStage() != TutorialStage::PlayerCreation;
    bool isShown = metagame.IsFeatureEnabled("DailyQuests") && isNamed && !IsChestWaitingInTutorial();
    parts->DailyQuestInfo->Owner().SetActive(isShown);
    if (!isShown) return;
    auto& quests = *metagame.DailyQuestEngine;
    auto [quest, boost] = quests.GetFirstActiveQuestOrBoost();
    auto show = [this](const std::string& name, const std::string& description, float done, float most, const std::string& progress) {
        // Reaching the goal counts as done: the picture becomes a check mark and QuestCompletion,
        // which is shown only for unfinished ones, goes.
        bool isDone = done >= most;
        parts->QuestName->SetText(name);
        parts->QuestDescription->Owner().SetActive(!description.empty());
        parts->QuestDescription->SetText(description);
        parts->QuestReward->Sprite = isDone ? "Check" : "EpicChest";
        parts->QuestCompletion->SetActive(!isDone);
        parts->QuestProgressBar->SetInstant(done, most, 0);
        parts->QuestProgressBar->Text()->SetText(progress);
    };
    auto duration = [this](int64_t seconds, Str::TimeFormat format) { return FormatToTime(metagame, int32_t(seconds), true, false, format); };
    if (auto* data = conf.dailyQuests.Find(quest)) {
        // With 3 of 10 done the text reads "3/10" and the bar stands at 3 of 10.
        int32_t done = quests.GetDailyQuestProgress(quest), needed = quests.GetDailyQuestRequirement(*data);
        show(data->Name(), quests.GetDailyQuestDescription(*data), float(done), float(needed), Format("{0}/{1}", done, needed));
    } else if (auto* timed = conf.dailyBoosts.Find(boost)) {
        // The bar fills with the time that has passed, not the time left: of 3600 seconds with 900
        // left it shows 2700. At 0 left it is full and counts as done.
        int32_t left = quests.DailyBoostTimerSecondsRemaining(boost);
        auto time = duration(left, Str::TimeFormat::TwoSignificant);
        show(timed->Name(), Format(timed->Description(left), time), float(timed->TimerSeconds - left), float(timed->TimerSeconds), time);
    } else {
        // Passing 1 of 1 gives a full bar with the check mark, since nothing is left to do until
        // the refresh.
        show(Format(Localized("dailyquests.refreshin"), duration(quests.SecondsUntilDailyRefresh(), Str::TimeFormat::Full)), "", 1, 1, "");
    }
}

// Announces only an active event that the player has not started and whose boss is not hiding. The
// empty id is tested first, so the later question is asked about a real event. Nothing is noted
// here about an earlier announcement, so the caller decides how often to ask.
void MainMenu::TrySendGuildBossAppearNotification() {
    auto& boss = *metagame.GuildBossEngine;
    if (!player.GuildBossUnlocked() || !boss.HasReceivedGuildBossUnclaimedRewards()) return;
    auto event = boss.GetActiveGuildBossEvent();
    if (event.IsEmpty() || player.GuildBossEventStarted(event) || boss.GuildBossIsHiding()) return;
    meta.Dialogs->AnnounceGuildBoss();
}

}
