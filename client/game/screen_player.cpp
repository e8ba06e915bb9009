#include "client/game/screen_player.h"

#include "client/battle/battle_client.h"
#include "client/battle/battle_controls.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/notification_handler.h"
#include "client/shell/screen_handler.h"
#include "core/format.h"
#include "engine/battle/battle_engine.h"
#include "engine/battle/battle_monster.h"
#include "engine/battle/battle_state.h"
#include "engine/config/monster_data.h"
#include "engine/battle/room.h"
#include "engine/game/game.h"
#include "engine/player/player.h"
#include "platform/content/animator.h"
#include "platform/ui/button.h"
#include "platform/ui/input_field.h"
#include "platform/ui/scroll_view.h"
#include "platform/ui/text.h"

#include <stdexcept>

namespace Qor::Client {

using namespace Engine;

static constexpr double TouchSeconds = 0.5;                                 // between two touches

// What leads on, the most urgent first. Whatever cannot be touched now is passed over.
static constexpr std::string_view WaysOn[]{
    "YesButton", "OkButton", "CancelButton",                                // of a question, of news, or when the party has fallen
    "DropdownList",                                                         // somebody has left it open
    "ProceedButton",                                                        // of the story
    "InitialHeroSelection/OKButton",
    "DungeonReward/HomeButton",
    "Summary/ClaimButton", "ChestOpening/Background",                       // what is in a chest
    "HeroSummon/BackButton", "HeroInfo/CloseButton",
    "ReadyBar/PartyReadyButton", "QuestButton",
    "Map/DungeonSelector/GoButton", "Map/DungeonSelector/DungeonListItem", "area1", "StoryButton",
    "Navigation/Main", "PartyEditButton",
};

ScreenPlayer::ScreenPlayer(GameClient& client, std::function<void(const std::string&)> tell)
    : client(client), tell(std::move(tell)), eyes(client.Device.World) {}

bool ScreenPlayer::IsDone() const {
    auto& hub = client.Hub();
    return dungeons > 0 && hub.Game.Player().GetTutorialStage() == TutorialStage::Finished &&
           hub.ScreenHandler->CurrentScreen() == ScreenType::MainMenuNavigation;
}

void ScreenPlayer::Say(std::string& last, std::string line) {
    if (line.empty() || line == last) return;
    tell(line);
    last = std::move(line);
}

void ScreenPlayer::Look(double seconds) {
    auto& hub = client.Hub();
    if (TryAgain() || !hub.MetaClient) return;                              // the login goes on
    if (auto* battle = hub.BattleClient.Get()) TellBattle(*battle);
    else TellScreen();
    if (wasInBattle && !hub.IsInBattle()) dungeons++;
    wasInBattle = hub.IsInBattle();
    if ((sinceTouch += seconds) < TouchSeconds || hub.ScreenHandler->ScreenChangeInProgress()) return;
    sinceTouch = 0;
    Act();
}

// Something stands in the way to the server. It may not go away by itself, such as a full disk.
bool ScreenPlayer::TryAgain() {
    constexpr int32_t patience = 20;
    std::string dialog = client.Hub().MetaClient ? "Reconnect/" : "";       // nothing else asks during the login
    if (!eyes.CanTap(dialog + "OkButton")) return false;
    Say(trouble, eyes.Find(dialog + "Description")->Get<Platform::Text>()->GetText());
    if (++tries > patience) throw std::runtime_error("Trying again doesn't help.");
    eyes.Tap(*eyes.Find(dialog + "OkButton"));
    return true;
}

// --- telling ---

static std::string Names(const std::vector<Engine::BattleMonster*>& monsters) {
    std::string names;
    for (auto* monster : monsters) names += (names.empty() ? "" : ", ") + monster->MonsterData->Name();
    return names;
}

void ScreenPlayer::TellBattle(BattleClient& battle) {
    auto& shown = battle.Shown;
    auto* rules = battle.Rules().Room();
    if (!rules || shown.RoomIndex < 1) return;
    if (shown.Hand.CardCount() > 0) {
        std::string cards;
        for (auto& card : shown.Hand.Cards()) cards += (cards.empty() ? "" : " + ") + card.Label;
        int32_t total = shown.Hand.BestValue();
        Say(hand, Format("  {0} = {1}{2}", cards, total, total > Hand::Limit ? ", too many" : total == Hand::Limit ? "!" : ""));
    } else hand.clear();
    if (battle.IsShowing() || !battle.BattleControls || !battle.BattleControls->CanAct()) return;      // the rules are ahead
    Say(room, Format("Room {0} of {1}: {2}", shown.RoomIndex, shown.Rooms, Names(rules->LiveMonsterObjects())));
    auto state = battle.Rules().State();
    Say(health, Format("  {0} of {1} health left", state.GetCombinedHealth(), state.GetCombinedMaxHealth()));
}

// A new screen, by the first words on it; what opens over it is read from its end.
void ScreenPlayer::TellScreen() {
    auto& screens = *client.Hub().ScreenHandler;
    auto window = screens.CurrentWindowScreen();
    auto now = Format("{0}", window == ScreenType::None ? screens.CurrentScreen() : window);
    if (now == place || screens.ScreenChangeInProgress() || screens.CurrentScreen() == ScreenType::Loading) return;
    place = now;
    auto texts = eyes.Texts();
    constexpr size_t enough = 10;
    if (texts.size() > enough) window == ScreenType::None ? texts.resize(enough) : void(texts.erase(texts.begin(), texts.end() - enough));
    std::string words;
    for (auto& [key, text] : texts) words += (words.empty() ? "" : " | ") + text;
    tell(Format("{0}: {1}", now, words));
}

// --- touching ---

// What a lesson asks for, as long as nothing else can be touched.
static Platform::Object* NextOfLesson(const ClientHandler& hub, const Platform::Onlooker& eyes) {
    if (hub.NotificationHandler->IsAsking()) return nullptr;
    if (auto* understood = eyes.Find("Tutorials/OKButton")) return eyes.CanTap("Tutorials/OKButton") ? understood : nullptr;
    return eyes.Find("Tutorials/Veil") ? eyes.Find("Tutorials/HighlightArea1") : nullptr;
}

Platform::Object* NextTouch(const BattleClient& battle, const Platform::Onlooker& eyes) {
    if (auto* asked = NextOfLesson(battle.Hub(), eyes)) return asked;
    if (auto* chest = eyes.Find("EffectPanel/BattleChest"); chest && chest->Get<Platform::Animator>()->GetBool("Waits")) return chest;
    if (battle.IsShowing() || !battle.BattleControls || !battle.BattleControls->CanAct()) return nullptr;
    if (eyes.CanTap("DealButton/Button")) return eyes.Find("DealButton/Button");
    auto* hit = eyes.Find("HitButton");
    bool draws = battle.Shown.Hand.BestValue() < 15 && hit && hit->Get<Platform::Button>()->IsInteractable();
    auto* move = draws ? "HitButton" : "StandButton";
    return eyes.CanTap(move) ? eyes.Find(move) : nullptr;                   // not when the party has fallen: a question lies over it
}

void ScreenPlayer::Act() {
    auto* battle = client.Hub().BattleClient.Get();
    if (auto* touch = battle ? NextTouch(*battle, eyes) : NextOfLesson(client.Hub(), eyes)) return eyes.Tap(*touch);
    if (GiveName() || OpenFirstChest() || TakeFriendAlong() || FillParty() || TurnCard()) return;
    bool isNew = client.Hub().Game.Player().GetTutorialStage() != TutorialStage::Finished;
    for (auto name : WaysOn)
        if (eyes.CanTap(name) && (isNew || name != "PartyEditButton")) {    // later his party stands
            idleTouches = 0;
            return eyes.Tap(*eyes.Find(name));
        }
    constexpr int32_t patience = 6;
    bool isFighting = client.Hub().IsInBattle() && client.Hub().ScreenHandler->CurrentWindowScreen() == ScreenType::None;
    if (isFighting || ++idleTouches % patience != 0) return;
    auto seen = eyes.Touchable();                                           // whatever is open here closes
    auto close = std::ranges::find(seen, "CloseButton", &Platform::Object::Name);
    if (close != seen.end()) return eyes.Tap(**close);
    auto& input = client.Device.World.The<Platform::Input>();
    input.PressKey(Platform::Key::Back);
    input.ReleaseKey(Platform::Key::Back);
}

// Nothing else leads on while it waits.
bool ScreenPlayer::OpenFirstChest() {
    auto& player = client.Hub().Game.Player();
    bool isHome = client.Hub().MetaClient->Navigation->CurrentTab() == MainMenuPage::Main;               // elsewhere chests are sold
    if (!isHome || player.GetTutorialStage() != TutorialStage::SecondDungeon) return false;
    if (player.TimerChests().empty() || player.TimerChests().front().IsEmpty()) return false;
    for (auto name : {"ChestInfo/UnlockButton", "ChestInfo/OpenNowButton", "TimerChestSlot01"})
        if (eyes.CanTap(name)) {
            eyes.Tap(*eyes.Find(name));
            return true;
        }
    return false;
}

// Who goes alone is beaten soon.
bool ScreenPlayer::TakeFriendAlong() {
    constexpr int32_t patience = 4;                                         // perhaps nobody is free
    auto* name = eyes.Find("Friends/ReinforcementLayout/PlayerName");       // beside it are signs that explain themselves
    if (!name || !eyes.IsWithinReach(*name) || eyes.Find("Friends/SelectedMark") || idleTouches >= patience) return false;
    idleTouches++;
    if (client.Device.World.The<Platform::Input>().IsAtRest(eyes.MiddleOf(*name))) eyes.Tap(*name);
    return true;
}

// Somebody must lead, and the first time all go: a hero who is touched takes the first free place, or leaves his own.
bool ScreenPlayer::FillParty() {
    if (eyes.Find("NoPartyText") && eyes.CanTap("PartyEditButton")) {       // nobody goes into the maze yet
        eyes.Tap(*eyes.Find("PartyEditButton"));
        return true;
    }
    auto* ready = eyes.Find("PartyReadyButton");
    if (!ready || !eyes.IsWithinReach(*ready)) return false;
    if (ready->Get<Platform::Button>()->IsInteractable() && eyes.Find("PartySlots/Slot1/MenuHeroUILayoutPrefab")) return false;
    auto seen = eyes.Touchable();                                           // the first ones may be scrolled away
    auto hero = std::ranges::find_if(seen, [](auto* object) {
        auto goes = object->Search("InactiveOverlay");
        return object->Path().find("/HeroList/Content/") != std::string::npos && !(goes && goes->Active());
    });
    auto* wanted = hero != seen.end() ? *hero : eyes.Find("HeroList/FilteredCount");        // which lets all be seen again
    auto* list = eyes.Find("HeroList");
    if (wanted) eyes.Tap(*wanted);
    else if (list && list->Get<Platform::ScrollView>()->NormalizedPosition(1) < 0.99f)              // they are above
        client.Device.World.The<Platform::Input>().Wheel(eyes.MiddleOf(*list), {0, 200});
    else return false;
    return true;
}

bool ScreenPlayer::TurnCard() {                                             // of the heroes who answered a call
    auto* card = eyes.Find("SummonCard/CardBack");
    if (!card || !eyes.IsWithinReach(*card)) return false;
    eyes.Tap(*card);
    return true;
}

bool ScreenPlayer::GiveName() {
    auto* field = eyes.Find("PlayerNameInput");
    if (!field) return false;
    auto& input = *field->Get<Platform::InputField>();
    if (input.GetText().empty()) {
        input.SetText("Wanderer");
        input.OnEndEdit(input.GetText());
    } else if (eyes.CanTap("AcceptButton")) eyes.Tap(*eyes.Find("AcceptButton"));
    return true;
}

}
