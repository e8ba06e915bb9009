/*
 * Fills the popup with a dungeon's picture, its enemies and its rare monsters, and opens the map
 * with a given dungeon selected. Open clears the old faces, sorts the monsters into two places and
 * lets AddMonster build the faces with their tap actions. The selection itself lives in
 * DungeonClient, and Open, Close and OpenWithAreaSelected write to it there.
 */
#include "client/screens/map/dungeon_info.h"

#include "client/screens/heroes/hero_info.h"
#include "client/screens/map/dungeon_client.h"
#include "client/screens/meta_client.h"
#include "client/screens/options/tutorial_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/shell/screen_handler.h"
#include "client/ui/lists/wexl_scroll_rect.h"
#include "client/ui/tap.h"
#include "client/visuals/hero_layout.h"
#include "client/visuals/info_client.h"
#include "engine/config/config.h"
#include "engine/config/dungeon_data.h"
#include "engine/config/monster_data.h"
#include "engine/foundation/arithmetic.h"
#include "engine/game/metagame.h"
#include "engine/rules/map/dungeon_engine.h"
#include "engine/rules/map/dungeon_monsters.h"
#include "platform/content/content.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

namespace {

// Shows its targets only at some difficulties, decided when it appears.
class DifficultyToggler : public Component {
public:
    bool EnableOnNormal = false, EnableOnNightmare = false, EnableOnHell = false;
    std::vector<Ref<Object>> TargetObjects;
    void OnEnable() override {
        auto* hub = ClientHandler::Of(World());
        // Without a client in this world the targets keep the state they have.
        if (!hub || !hub->MetaClient || !hub->MetaClient->DungeonClient) return;
        auto difficulty = hub->MetaClient->DungeonClient->Difficulty;
        // Whatever is neither Normal nor Nightmare counts as Hell.
        bool isWanted = difficulty == DungeonDifficulty::Normal      ? EnableOnNormal
                        : difficulty == DungeonDifficulty::Nightmare ? EnableOnNightmare
                                                                     : EnableOnHell;
        for (auto& target : TargetObjects)
            if (target) target->SetActive(isWanted);
    }
};

}

struct DungeonInfo::Parts : ViewOf<DungeonInfo::Parts> {
    static inline const Strings Of{"Screens/Map"};
    Link<Object> Popup{*this, "DungeonInfoPopup"}, RareMonsters{*this, "RareMonsters"}, RareDrops{*this, "RareDrops"}, Enemies{*this, "Enemies"};
    Link<WexlScrollRect> EnemyScroll{*this, "EnemyScroll"};
    Link<Image> Illustration{*this, "Landscape/Image"};
};

void DungeonInfo::RegisterTypes(Types& types) {
    types.Add<DifficultyToggler>("DifficultyToggler")
        .Field("EnableOnNormal", &DifficultyToggler::EnableOnNormal)
        .Field("EnableOnNightmare", &DifficultyToggler::EnableOnNightmare)
        .Field("EnableOnHell", &DifficultyToggler::EnableOnHell)
        .Field("TargetObjects", &DifficultyToggler::TargetObjects);
}
DungeonInfo::DungeonInfo(MetaClient& client) : ClientBase(client, ScreenType::Map), parts(Bound<Parts>()) {}
DungeonInfo::~DungeonInfo() = default;

void DungeonInfo::Open(const DungeonId& id) {
    meta.TutorialClient->NextSlideOnAction("SelectDungeon");
    auto* dungeon = metagame.DungeonEngine->GetDungeon(id);
    if (!dungeon) return;
    // A reference, so the assignment below writes into DungeonClient. An area that was selected
    // before stays.
    auto& area = meta.DungeonClient->SelectedAreaId;
    if (area.IsEmpty()) area = dungeon->AreaId;
    parts->Popup->SetActive(true);
    parts->EnemyScroll->SetNormalizedPosition(0, 0);
    parts->Illustration->Sprite = dungeon->Data->IllustrationId;
    // Else the faces from the last opening would stand beside the new ones.
    for (auto* place : {&*parts->RareMonsters, &*parts->RareDrops, &*parts->Enemies}) DespawnChildren(*place);

    std::vector<MonsterDataId> enemies;
    // Rare drops go straight to their own place, the others are gathered once per id. Entries X, X
    // and a rare Y give one face for X among the enemies and one for Y among the rare monsters.
    for (auto& monster : GetMonstersInDungeon(conf, *dungeon->Data))
        if (monster.Type == DungeonMonsterType::RareDrop) AddMonster(monster.Id, *parts->RareMonsters, true);
        else if (std::ranges::find(enemies, monster.Id) == enemies.end()) enemies.push_back(monster.Id);
    // Higher types come first, so bosses lead; the stable sort keeps the dungeon's order among
    // equals.
    std::ranges::stable_sort(enemies, std::greater(), [this](auto& monster) { return conf.monsters.At(monster)->Type; });
    for (auto& monster : enemies) AddMonster(monster, *parts->Enemies, false);
}

void DungeonInfo::Close() {
    parts->Popup->SetActive(false);
    // The area stays selected, only the dungeon is given up.
    meta.DungeonClient->SelectedDungeonId = {};
}

void DungeonInfo::AddMonster(const MonsterDataId& id, Object& place, bool isRare) {
    auto& monster = *conf.monsters.At(id);
    auto& face = world.The<Content>().Make("Menu/MonsterFace", place);
    // The first element counts; a monster without one gets None.
    auto element = AtOr(monster.Elements, 0, Elements::None);               // at full health
    for (auto& ground : face.Children())
        if (ground->Search("Portrait")) ShowMember(*ground, First(element));
    face.Search("Portrait")->GetOrAdd<Image>().Sprite = Format("{0}_Portrait", monster.PortraitId);
    // Relies on the order of MonsterType: whatever ranks above Normal wears the boss marks.
    bool isBoss = monster.Type > MonsterType::Normal;
    for (auto* mark : {"Boss", "BossSign"})
        if (auto part = face.Search(mark)) part->SetActive(isBoss);
    // The face is held as a Ref, since the next Open despawns it, while monster refers into the
    // config. A rare one with a hero to capture opens that hero's page; the others get an info
    // with name and rarity.
    OnTap(face.GetOrAdd<Button>(), [this, isRare, &monster, face = Ref<Object>(face)] {
        if (isRare && !monster.CaptureId.IsEmpty()) return meta.HeroInfo->OpenHeroInfo(monster.CaptureId, {.ShowAvailability = true});
        auto rarity = Localized(Format("rarity.{0}", Rarity(monster.Stars)));
        hub.InfoClient->InstantiateInfo(InfoDataId("DungeonInfo.Monster"), *face, {monster.Name(), rarity});
    });
}

void DungeonInfo::OpenWithAreaSelected(const Engine::Dungeon& dungeon, Action back) {
    // Checked before anything is set, so a locked dungeon leaves selection and back action as they
    // were.
    if (dungeon.State == DungeonState::Locked) return;
    // Action and selection have to be in place before OpenMap, which opens the map with them.
    meta.DungeonClient->SetBackAction(std::move(back));
    meta.DungeonClient->SelectedAreaId = metagame.DungeonEngine->GetCurrentAreaId();
    meta.DungeonClient->SelectedDungeonId = dungeon.Id;
    meta.DungeonClient->OpenMap();
}

}
