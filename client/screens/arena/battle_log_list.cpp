/*
 * Fills a list with arena battles, each row told from the player's side. One class serves both
 * tabs: its Attacks and Defences flags decide which battles Populate takes from the history. Init
 * has to come first, as it finds the client handler that the other methods work with. Show then
 * writes the result, age and trophies of a battle, and ShowSide the two parties.
 */
#include "client/screens/arena/battle_log_list.h"

#include "client/screens/heroes/hero_info.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/ui/tap.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/texts.h"
#include "core/plain_text.h"
#include "engine/config/config.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/clock.h"
#include "engine/game/game.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/player/records.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/heroes/party_engine.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct BattleLogRow : ViewOf<BattleLogRow> {
    static inline const Strings Of{"Menu/BattleLogItemLayout"};
    Link<Text> Title{*this, "Title"}, Timestamp{*this, "Timestamp"}, TrophyChange{*this, "TrophyChange"};
    Link<Image> TitleIcon{*this, "TitleIcon"};
};

void BattleLogList::RegisterTypes(Types& types) {
    // Registered by name so that each list can be given its own flags and empty component from
    // outside the code.
    types.Add<BattleLogList>("BattleLogList")
        .Field("Attacks", &BattleLogList::Attacks)
        .Field("Defences", &BattleLogList::Defences)
        .Field("EmptyComponent", &BattleLogList::EmptyComponent);
}

BattleLogList::BattleLogList()
    : rows(std::make_unique<TemplateRows<Battle, BattleLogRow>>(*this, [this](auto& battle, auto& row, int32_t) { Show(battle, row); })) {
    rows->Subject = [](auto& battle) { return battle->BattleId.Get(); };
}
BattleLogList::~BattleLogList() = default;

void BattleLogList::Init() {
    hub = ClientHandler::Of(World());
    Refresh();
}

static bool IsOwn(const std::shared_ptr<Pb::Game::PvPHistoryPlayer>& side, const Player& player) {
    // A missing side belongs to nobody, so the answer is false.
    return side && side->PlayerId == player.Id().StringValue();
}

bool BattleLogList::Populate() {
    // False means that there is nothing to go by yet, for want of a handler or a valid history.
    // True is returned even when no battle matched.
    if (!hub) return false;
    auto& pvp = *hub->Game.Metagame().PvPEngine;
    if (!pvp.PvPBattleHistoryValid()) return false;
    for (auto& battle : pvp.PvPBattleHistory()) {
        // Show dereferences both sides without a check, so battles that lack one must be left out
        // here.
        if (!battle->Attacker || !battle->Defender) continue;
        // With both flags set a list takes battles of either kind, with neither it stays empty.
        if ((Attacks && IsOwn(battle->Attacker, hub->Game.Player())) || (Defences && IsOwn(battle->Defender, hub->Game.Player()))) AddItem(*rows, battle);
    }
    return true;
}

void BattleLogList::Show(const Battle& battle, BattleLogRow& row) {
    auto& metagame = hub->Game.Metagame();
    // Won when the attacker's victory and the player's role agree. If the attacker won, a player
    // who attacked gets true == true, a victory, and one who defended true == false, a defeat. If
    // the attacker didn't win, the defending player gets false == false, a victory.
    bool attacked = IsOwn(battle->Attacker, hub->Game.Player()), won = (battle->winner == Pb::Game::PvPHistory::Winner::Attacker) == attacked;
    row.Title->SetText(InAmountColor(won, metagame.GetLocalization(won ? "word.victory" : "word.defeat") + "!"));
    // A defence that was won, for example, gives BattleResultIcon_DefenceWin.
    row.TitleIcon->Sprite = Format("BattleResultIcon_{0}{1}", attacked ? "Attack" : "Defence", won ? "Win" : "Loss");
    // Both times are in milliseconds, the text wants seconds: 90500 ms become 90.
    auto age = (hub->Game.Clock.Time() - TimeOf(battle->EndTime)) / 1000;
    row.Timestamp->SetText(FormatToTime(metagame, int32_t(age), true, false, Str::TimeFormat::TwoSignificant));
    int32_t change = attacked ? battle->AttackerTrophyChange : battle->DefenderTrophyChange;
    // Only a gain gets a plus sign and the colour for gains: 12 is shown as +12, -8 as -8 and 0 as
    // 0.
    row.TrophyChange->SetText(InAmountColor(change > 0, Format(change > 0 ? "+{0}" : "{0}", change)));
    // The player is always shown in the Player half, even when he was the defender.
    ShowSide(attacked ? *battle->Attacker : *battle->Defender, row, "Player");
    ShowSide(attacked ? *battle->Defender : *battle->Attacker, row, "Opponent");
}

void BattleLogList::ShowSide(const Pb::Game::PvPHistoryPlayer& side, BattleLogRow& row, const std::string& who) {
    // Builds names such as OpponentGuild. The result of Search is used unchecked, so the row's
    // layout needs these parts under both prefixes.
    auto write = [&](const char* part, const std::string& text) { row.Root().Search(who + part)->GetOrAdd<Text>().SetText(text); };
    write("Name", ShownName(side.Name.Get(), side.BetaPlayer));
    write("Guild", AsPlainText(std::string(side.GuildName)));
    write("Rank", Format("{0}", side.Rank));
    auto& slots = *row.Root().Search(who + "PartySlots");
    // Runs to the largest party size, not to the number of heroes, so that slots without a hero
    // are cleared. The names count from 1: i = 0 is Slot1.
    for (int32_t i = 0; i < hub->Game.Metagame().PartyEngine->MaxPartyHeroCount(); i++) {
        auto place = slots.Search(Format("Slot{0}/HeroCard", i + 1));
        // The layout may have fewer slots than a party can have heroes.
        if (!place) continue;
        // Null beyond the end of the list as well as for an empty entry in it; both make a slot
        // without a level.
        auto* hero = size_t(i) < side.Heroes.size() ? side.Heroes[size_t(i)].get() : nullptr;
        HeroDataId kind(hero ? hero->DataId.Get() : "");
        slots.Search(Format("Slot{0}/Level", i + 1))->GetOrAdd<Text>().SetText(hero ? Format("{0}", hero->Level) : "");
        hub->HeroHandler->ShowFace(*place, kind);
        // The id is copied, because the tap comes long after this loop. Whether the hero exists is
        // asked at the tap, so a slot without a known hero doesn't react.
        OnTap(place->GetOrAdd<Button>(), [this, kind] {
            if (hub->Game.Configs().HeroExists(kind)) hub->MetaClient->HeroInfo->OpenHeroInfo(kind);
        });
    }
}

}
