#include "client/battle/monster_field.h"

#include "client/battle/battle_controls.h"
#include "client/battle/battle_monster.h"
#include "client/battle/battle_screen_view.h"
#include "client/dungeon/dungeon.h"
#include "client/missing.h"
#include "client/ui/lists/element_field.h"
#include "engine/battle/battle_engine.h"
#include "platform/content/content.h"
#include "platform/ui/screen.h"

namespace Qor::Client {

using namespace Platform;
using Engine::BattleMonsterId;

MonsterField::MonsterField(BattleClient& battle) : BattlePart(battle), standIn(Make(battle.Owner())) { standIn->Owner().SetActive(false); }
MonsterField::~MonsterField() = default;

BattleMonster& MonsterField::Make(Object& parent) const {
    auto& object = world.The<Content>().Make(MonsterView::Of[0], parent);
    auto& monster = object.GetOrAdd<BattleMonster>();
    monster.View.Bind(object);
    return monster;
}

Running MonsterField::Fill(int32_t index) { return battle.Start(Filling(index)); }

Routine MonsterField::Filling(int32_t index) {
    Clear();
    room = battle.Dungeon->Room(index);
    ids = rules.LiveAndUnspawnedMonsters();
    auto& row = room->Search("MonsterField")->GetOrAdd<ElementField>();
    row.Init(rules.IsPvPDungeon() ? 800 : 600);
    for (auto& id : std::vector(ids)) {
        auto& monster = Make(*room);
        monster.Init(battle, id);
        monster.Touched.Add(*this, [this, id] { battle.BattleControls->Touch(id); });
        row.AddElement(monster.Owner());
        monsters.Set(id, monster);
        co_yield Nothing;
    }
    row.Reposition(rules.IsPvPDungeon() ? 0.85f : 1);
    for (auto& [id, monster] : monsters)
        if (monster) monster->Owner().SetActive(false);
}

void MonsterField::Clear() {
    for (auto& [id, monster] : monsters)
        if (monster) monster->Owner().Destroy();
    monsters.Clear();
    ids.clear();
}

void MonsterField::Remove(const BattleMonsterId& monster) {
    if (auto* found = monsters.Find(monster); found && *found) (*found)->Owner().Destroy();
    monsters.Erase(monster);
}

BattleMonster& MonsterField::Find(const BattleMonsterId& monster) const {
    auto* found = monsters.Find(monster);
    return found && *found ? **found : *standIn;
}

const std::vector<BattleMonsterId>& MonsterField::Ids() const { return ids; }
Vec3 MonsterField::PlaceOf(const BattleMonsterId& monster) const {
    auto* found = monsters.Find(monster);
    auto& place = found && *found ? (*found)->Owner() : *room;
    return world.The<Screen>().PixelsOf(place.Layer(), place.ToWorld(place.Rect().Center()));
}

Object& MonsterField::ItemField() const { return *room->Search("ItemField"); }
void MonsterField::RefreshMonsterTokens(const BattleMonsterId& monster) { Missing(); }
void MonsterField::RefreshMonsterStatusProgress(const BattleMonsterId& monster) { Missing(); }
void MonsterField::PutMonsterInFront(const BattleMonsterId& monster) { Missing(); }
void MonsterField::ForgetShieldIcons() { Missing(); }

}
