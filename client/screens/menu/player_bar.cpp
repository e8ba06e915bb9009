/*
 * Shows the player's name, level, purse and energies above several screens. RefreshPlayer writes
 * the amounts, RefreshTimers the time to the next gain of each energy, and also picks which one
 * energy is visible. That choice depends on the open screen or page, so it must be made again when
 * these change, not only when an amount does.
 */
#include "client/screens/menu/player_bar.h"

#include "client/screens/guild/guild_boss_menu.h"
#include "client/screens/heroes/party_editor.h"
#include "client/screens/menu/navigation.h"
#include "client/screens/menu/player_info.h"
#include "client/screens/meta_client.h"
#include "client/shell/main_menu_page.h"
#include "client/shell/ui_screen.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/progress_bar.h"
#include "client/ui/widgets/rolling_number.h"
#include "client/visuals/info_client.h"
#include "client/visuals/texts.h"
#include "engine/config/hero_data.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/arena/pvp_engine.h"
#include "engine/rules/map/energy_engine.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct PlayerBar::Parts : ViewOf<PlayerBar::Parts> {
    static inline const Strings Of{"Overlays/PlayerInfo"};
    Link<Text> Name{*this, "Name"}, Level{*this, "Level"}, Energy{*this, "EnergyAmount"}, EnergyTimer{*this, "EnergyTimer"},
        ChaosEnergy{*this, "ChaosEnergyAmount"}, ChaosEnergyTimer{*this, "ChaosEnergyTimer"},
        PvPEnergy{*this, "PvPEnergyAmount"}, PvPEnergyTimer{*this, "PvPEnergyTimer"},
        LootTickets{*this, "LootTicketsAmount", Optional};
    Link<ProgressBar> ExperienceMeter{*this, "ExperienceMeter"};
    Link<Object> EnergyGroup{*this, "EnergyGroup"}, ChaosEnergyGroup{*this, "ChaosEnergyGroup"}, PvPEnergyGroup{*this, "PvPEnergyGroup"};
    Link<Object> GoldAmount{*this, "GoldAmount"}, GemsAmount{*this, "GemsAmount"};
    Link<Button> Player{*this, "Player"};
    Link<InfoButton> LevelInfo{*this, "LevelInfo"};
};

PlayerBar::PlayerBar(MetaClient& client) : ClientBase(client), parts(Bound<Parts>("PlayerInfo")) {
    OnTap(*parts->Player, [this] { meta.PlayerInfo->OpenPlayerInfo(); });
    ExplainPlayer(*parts->LevelInfo);
    // The number is added and set up here once; RefreshPlayer later finds the same component by
    // GetOrAdd and only rolls it.
    for (auto* amount : {&*parts->GoldAmount, &*parts->GemsAmount}) {
        auto& number = amount->GetOrAdd<RollingNumber>();
        number.HideOnLimit = false;
        number.Abbreviate = true;
        number.Reset(0);                                                    // an empty purse is told, too
    }
    // Hidden from the start; it appears only when LootTicketsSetActive is called with true.
    LootTicketsSetActive(false);
    // FightHere judges by the screen that is open, so each of these has to refresh the bar on
    // being enabled, or it would still show the energy of the place before.
    for (auto type : {ScreenType::MainMenuNavigation, ScreenType::Reinforcements, ScreenType::GuildBossMenu})
        screens.Screen(type).Enabled.Add(*this, [this] { RefreshTimers(); });
}
PlayerBar::~PlayerBar() = default;

// The link is Optional, so a view without loot tickets is allowed and nothing happens then. The
// parent is switched, so that whatever stands around the number goes with it.
void PlayerBar::LootTicketsSetActive(bool shown) {
    if (parts->LootTickets) parts->LootTickets->Owner().Parent()->SetActive(shown);
}

void PlayerBar::RefreshPlayer() {
    auto& level = player.CurrentPlayerProgressionData();
    // The amount is not capped: 30 energy with a limit of 25 reads "30/25".
    auto write = [](const Link<Text>& text, int32_t amount, int32_t most) { text->SetText(Format("{0}/{1}", amount, most)); };
    parts->Name->SetText(ShownName(player.Name(), player.BetaPlayer()));
    parts->Level->SetText(player.Level());
    parts->ExperienceMeter->SetFillAmount(float(player.Experience()), float(level.ExperienceRequired));
    write(parts->Energy, player.Energy(), level.MaxEnergy);
    write(parts->ChaosEnergy, player.GuildBossEnergy(), level.MaxGuildBossEnergy);
    write(parts->PvPEnergy, player.PvPEnergy(), PvPEngine::PvPEnergyMax);
    if (parts->LootTickets) parts->LootTickets->SetText(player.LootTickets());
    parts->GoldAmount->GetOrAdd<RollingNumber>().Roll(player.Gold(), true);
    parts->GemsAmount->GetOrAdd<RollingNumber>().Roll(player.Gems(), true);
}

void PlayerBar::RefreshTimers() {
    auto& level = player.CurrentPlayerProgressionData();
    auto& energy = *metagame.EnergyEngine;
    // A full energy gains nothing more by waiting, so its timer is hidden and the text left alone.
    // The callers test with >=, so 30 of 25 counts as full as well.
    auto show = [this](const Link<Text>& timer, bool isFull, int32_t seconds) {
        timer->Owner().SetActive(!isFull);
        if (!isFull) timer->SetText(FormatToTime(metagame, seconds, true, false, Str::TimeFormat::TwoSignificant));
    };
    show(parts->EnergyTimer, player.Energy() >= level.MaxEnergy, energy.SecondsToNextEnergyGain());
    show(parts->ChaosEnergyTimer, player.GuildBossEnergy() >= level.MaxGuildBossEnergy, energy.SecondsToNextGuildBossEnergyGain());
    show(parts->PvPEnergyTimer, player.PvPEnergy() >= PvPEngine::PvPEnergyMax, energy.SecondsToNextPvPEnergyGain());
    auto fight = FightHere();
    // Of the three groups exactly one is active: guild boss and arena have their own, and every
    // other kind of fight falls to the ordinary energy.
    parts->ChaosEnergyGroup->SetActive(fight == PartyType::GuildBoss);
    parts->PvPEnergyGroup->SetActive(fight == PartyType::PvP);
    parts->EnergyGroup->SetActive(fight != PartyType::GuildBoss && fight != PartyType::PvP);
}

// Each kind of fight has an energy of its own; there is room for the one that counts here.
PartyType PlayerBar::FightHere() const {
    // Reinforcements comes first because it serves several kinds of party, and only the editor
    // knows which one is being changed.
    if (screens.CurrentScreen() == ScreenType::Reinforcements) return meta.PartyEditor->Type();
    // While the boss menu shows its ways the ordinary energy counts, otherwise the boss's own.
    if (screens.IsWindowOpen(ScreenType::GuildBossMenu)) return meta.GuildBossMenu->ShowsWays() ? PartyType::Normal : PartyType::GuildBoss;
    // The arena page alone is not enough: until PvP is unlocked the ordinary energy stays in view
    // there.
    return meta.Navigation->Shows(MainMenuPage::Arena) && metagame.PvPEngine->PvPUnlocked() ? PartyType::PvP : PartyType::Normal;
}

}
