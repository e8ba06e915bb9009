#include "client/screens/menu/player_bar.h"

#include "client/screens/menu/player_info.h"
#include "client/screens/meta_client.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/progress_bar.h"
#include "client/ui/widgets/rolling_number.h"
#include "client/visuals/client_utils.h"
#include "client/visuals/info_client.h"
#include "engine/config/hero_data.h"
#include "engine/game/metagame.h"
#include "engine/player/player.h"
#include "engine/rules/guild/pvp_engine.h"
#include "engine/rules/map/energy_engine.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct PlayerBar::Parts : View {
    static inline const Strings Of{"Overlays/PlayerInfo"};
    Link<Text> Name{*this, "Name"}, Level{*this, "Level"}, Energy{*this, "EnergyAmount"}, EnergyTimer{*this, "EnergyTimer", Optional},
        ChaosEnergy{*this, "ChaosEnergyAmount", Optional}, ChaosEnergyTimer{*this, "ChaosEnergyTimer", Optional},
        PvPEnergy{*this, "PvPEnergyAmount", Optional}, PvPEnergyTimer{*this, "PvPEnergyTimer", Optional},
        LootTickets{*this, "LootTicketsAmount", Optional};
    Link<ProgressBar> ExperienceMeter{*this, "ExperienceMeter"};
    Link<Object> GoldAmount{*this, "GoldAmount"}, GemsAmount{*this, "GemsAmount"};
    Link<Button> Player{*this, "Player"};
    Link<InfoButton> LevelInfo{*this, "LevelInfo"};
};

void PlayerBar::RegisterTypes(Types& types) { types.AddView<Parts>(); }

PlayerBar::PlayerBar(MetaClient& meta) : ClientBase(meta), parts(Bound<Parts>("PlayerInfo")) {
    OnTap(*parts->Player, [this] { this->meta.PlayerInfo->OpenPlayerInfo(); });
    ExplainPlayer(*parts->LevelInfo);
    for (auto* amount : {&*parts->GoldAmount, &*parts->GemsAmount}) {
        auto& number = amount->GetOrAdd<RollingNumber>();
        number.HideOnLimit = false;
        number.Abbreviate = true;
    }
    LootTicketsSetActive(false);
}
PlayerBar::~PlayerBar() = default;

void PlayerBar::LootTicketsSetActive(bool shown) {
    if (parts->LootTickets) parts->LootTickets->Owner().Parent()->SetActive(shown);
}

void PlayerBar::RefreshPlayer() {
    auto& level = player.CurrentPlayerProgressionData();
    auto write = [](const Link<Text>& text, int32_t amount, int32_t most) {
        if (text) text->SetText(Format("{0}/{1}", amount, most));
    };
    parts->Name->SetText(ShownName(player.Name(), player.BetaPlayer()));
    parts->Level->SetText(Format("{0}", player.Level()));
    parts->ExperienceMeter->SetFillAmount(float(player.Experience()), float(level.ExperienceRequired));
    write(parts->Energy, player.Energy(), level.MaxEnergy);
    write(parts->ChaosEnergy, player.GuildBossEnergy(), level.MaxGuildBossEnergy);
    write(parts->PvPEnergy, player.PvPEnergy(), PvPEngine::PvPEnergyMax);
    if (parts->LootTickets) parts->LootTickets->SetText(Format("{0}", player.LootTickets()));
    auto roll = [](Object& amount, int32_t target) {
        auto& number = amount.GetOrAdd<RollingNumber>();
        if (number.Number() != target) number.Roll(target, true);
    };
    roll(*parts->GoldAmount, player.Gold());
    roll(*parts->GemsAmount, player.Gems());
}

void PlayerBar::RefreshTimers() {
    auto& level = player.CurrentPlayerProgressionData();
    auto& energy = *metagame.EnergyEngine;
    auto show = [this](const Link<Text>& timer, bool isFull, int32_t seconds) {
        if (!timer) return;
        timer->Owner().SetActive(!isFull);
        if (!isFull) timer->SetText(FormatToTime(metagame, seconds, true, false, Str::TimeFormat::TwoSignificant));
    };
    show(parts->EnergyTimer, player.Energy() >= level.MaxEnergy, energy.SecondsToNextEnergyGain());
    show(parts->ChaosEnergyTimer, player.GuildBossEnergy() >= level.MaxGuildBossEnergy, energy.SecondsToNextGuildBossEnergyGain());
    show(parts->PvPEnergyTimer, player.PvPEnergy() >= PvPEngine::PvPEnergyMax, energy.SecondsToNextPvPEnergyGain());
    if (parts->ChaosEnergy) parts->ChaosEnergy->Owner().Parent()->SetActive(player.GuildBossUnlocked());
    if (parts->PvPEnergy) parts->PvPEnergy->Owner().Parent()->SetActive(metagame.PvPEngine->PvPUnlocked());
}

}
