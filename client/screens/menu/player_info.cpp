#include "client/screens/menu/player_info.h"

#include "client/screens/heroes/hero_info.h"
#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/screen_handler.h"
#include "client/ui/tap.h"
#include "client/ui/widgets/clipboard.h"
#include "client/ui/widgets/progress_bar.h"
#include "client/visuals/client_utils.h"
#include "client/visuals/hero_handler.h"
#include "core/plain_text.h"
#include "engine/config/ability_data.h"
#include "engine/config/hero_data.h"
#include "engine/foundation/str.h"
#include "engine/game/game.h"
#include "engine/player/hero.h"
#include "engine/player/player.h"
#include "engine/rules/guild/friend_engine.h"
#include "platform/scene/view.h"
#include "protocol/messages.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

struct PlayerInfo::Parts : View {
    static inline const Strings Of{"Screens/PlayerInfo"};
    Link<Button> Background{*this, "ScreenBackground"}, CloseButton{*this, "CloseButton"}, CopyId{*this, "CopyId"};
    Link<Text> Rank{*this, "Rank"}, Name{*this, "Content/Name"}, LastOnline{*this, "LastOnline"}, Id{*this, "Id"}, Trophies{*this, "TrophyCount"}, FortLevel{*this, "FortLevel"},
        Donations{*this, "GuildDonations"}, GuildName{*this, "GuildName"}, CurrentExperience{*this, "CurrentExperience"}, Required{*this, "ExperienceRequired"};
    Link<Object> Beta{*this, "BetaPlayerBadge"}, Experience{*this, "Experience"}, Card{*this, "Hero/Card"}, Leader{*this, "LeaderSkill"}, Skill{*this, "Skill"},
        Combo{*this, "ComboSkill"}, Guild{*this, "Guild"}, Buttons{*this, "Buttons"}, Icons{*this, "Guild/Icons"};
    Link<ProgressBar> Meter{*this, "ExperienceMeter"};
    Link<Image> LeagueIcon{*this, "LeagueIcon"};
};

void PlayerInfo::RegisterTypes(Types& types) { types.AddView<Parts>(); }

PlayerInfo::PlayerInfo(MetaClient& meta) : ClientBase(meta, ScreenType::PlayerInfo), parts(Bound<Parts>()) {
    OnBack(*parts->CloseButton, 100, [this] { screens.DisableScreen(ScreenType::PlayerInfo); });
    OnTap(*parts->Background, [this] { screens.DisableScreen(ScreenType::PlayerInfo); });
    OnTap(*parts->CopyId, [this] { world.The<Clipboard>().SetText(shown.StringValue()); });
}
PlayerInfo::~PlayerInfo() = default;

void PlayerInfo::OpenPlayerInfo() { OpenPlayerInfo(player.Id()); }

void PlayerInfo::OpenPlayerInfo(const PlayerId& id) {
    shown = id;
    isPending = true;
    RefreshPendingPlayerInfo();
}

void PlayerInfo::RefreshPendingPlayerInfo() {
    if (!isPending) return;
    auto info = metagame.FriendEngine->TryGetPlayerInfo(shown.StringValue());
    if (!info) return;                                                      // the server has been asked
    isPending = false;
    Show(*info);
    screens.GoToScreen(ScreenType::PlayerInfo);
}

void PlayerInfo::Show(const Pb::Game::PublicPlayerInfo& info) {
    bool isOwn = shown == player.Id();
    parts->Rank->SetText(Format("{0}", info.Rank));
    parts->Name->SetText(AsPlainText(std::string(info.Name)));
    parts->Beta->SetActive(info.BetaPlayer);
    parts->LastOnline->Owner().SetActive(!isOwn);
    auto ago = int32_t(std::max<int64_t>(0, game.Clock.Time() - info.LastActive) / 1000);
    parts->LastOnline->SetText(FormatToTime(metagame, ago, false, false, Str::TimeFormat::Short));
    parts->CopyId->Owner().SetActive(isOwn);
    parts->Id->SetText(shown.StringValue());
    parts->Experience->SetActive(isOwn);
    int32_t required = player.CurrentPlayerProgressionData().ExperienceRequired;
    parts->Meter->SetInstant(float(player.Experience()), float(std::max(required, 1)), 0);
    parts->CurrentExperience->SetText(Format("{0}", player.Experience()));
    parts->Required->SetText(Format("/{0}", required));
    parts->LeagueIcon->Sprite = "Trophy";
    parts->Trophies->SetText(Format("{0}", info.PvpTrophies));
    parts->FortLevel->SetText(Format("{0}", info.PvpFortLevel));
    parts->Donations->SetText(Format("{0}", metagame.FriendEngine->ClampedDonationCount(info)));
    auto guild = std::string(info.GuildName);
    parts->Guild->SetActive(!guild.empty());
    parts->GuildName->SetText(AsPlainText(guild));
    RefreshGuildIcons(*parts->Icons, info.GuildIcons);
    parts->Buttons->SetActive(false);
    ShowLeader(info);
}

void PlayerInfo::ShowLeader(const Pb::Game::PublicPlayerInfo& info) {
    HeroDataId kind{std::string(info.LeaderHeroDataId)};
    bool isKnown = conf.heroes.Contains(kind);
    parts->Card->SetActive(isKnown);
    for (auto* row : {&*parts->Leader, &*parts->Skill, &*parts->Combo}) row->SetActive(isKnown);
    if (!isKnown) return;
    hub.HeroHandler->ShowFigure(*parts->Card, kind);
    OnTap(parts->Card->GetOrAdd<Button>(), [this, kind] { meta.HeroInfo->OpenHeroInfo(kind, {.ShowAvailability = true}); });
    auto hero = Hero::CreatePvPHero(conf, kind, info.LeaderHeroLevel, std::max(info.LeaderHeroAbilityLevel, 1), std::max(info.LeaderHeroComboAbilityLevel, 1));
    auto show = [](Object& row, const std::string& icon, const std::string& name, const std::string& description) {
        row.SetActive(!name.empty());
        DespawnChildren(*row.Search("Icon"));
        if (!icon.empty()) InstantiateSkillIcon(icon, *row.Search("Icon"));
        row.Search("Name")->GetOrAdd<Text>().SetText(name);
        row.Search("Description")->GetOrAdd<Text>().SetText(description);
    };
    auto* leader = conf.skills.Find(hero.HeroData().LeaderSkill);
    show(*parts->Leader, leader ? leader->IconId : "", leader ? leader->Name() : "", leader ? leader->Description() : "");
    bool hasAbility = !hero.AbilityId().IsEmpty(), hasCombo = hero.HasComboAbility();
    show(*parts->Skill, hasAbility ? hero.Ability().IconId : "", hasAbility ? hero.Ability().Name() : "",
         hasAbility ? FormatAbilityDescription(metagame, hero.Ability(), hero.AbilityLevel()) : "");
    show(*parts->Combo, hasCombo ? hero.ComboAbility().IconId : "", hasCombo ? hero.ComboAbility().Name() : "",
         hasCombo ? FormatAbilityDescription(metagame, hero.ComboAbility(), hero.ComboAbilityLevel()) : "");
}

}
