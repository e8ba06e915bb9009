/*
 * Makes and fills the icons of awakened skills, singly or as the scrolling list of a pool. The
 * free functions put a fresh icon under a parent, and RefreshAwakenSkillIcon also fills the list's
 * rows, so both look alike. In the list, Init stores where the ids come from and how to tell the
 * held skill, Populate turns the ids into one row per rank, and Show marks the held one.
 */
#include "client/screens/heroes/awaken_skill_list.h"

#include "client/shell/client_handler.h"
#include "client/shell/scene_tools.h"
#include "client/ui/tap.h"
#include "client/visuals/hero_layout.h"
#include "client/visuals/info_client.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/foundation/str.h"
#include "engine/game/game.h"
#include "platform/content/content.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

// --- an icon ---

static Object& Place(Object& parent, std::string_view id) {
    auto& icon = parent.World().The<Content>().Make(id, parent);
    ScaleToParent(icon);
    return icon;
}

Object& InstantiateAwakenSkillIcon(Object& parent, const std::string& icon, AwakenRank rank) {
    auto& made = Place(parent, "AwakenSkillIconPrefab");
    RefreshAwakenSkillIcon(made, icon, rank);
    return made;
}

Object& InstantiateAwakenSkillPool(Object& parent, const std::string& pool, bool locked) {
    // A pool without an id gets the same picture as an announced one, but locked is asked first
    // and wins over both.
    bool isAnnounced = pool.empty() || pool == "ComingSoon";                // nobody knows yet what it will be
    return Place(parent, locked ? "Heroes/AwakenLocked" : isAnnounced ? "Heroes/AwakenUnknown" : "Heroes/AwakenEmpty");
}

void RefreshAwakenSkillIcon(Object& owner, const std::string& icon, AwakenRank rank) {
    auto& image = owner.Search("Icon")->GetOrAdd<Image>();
    image.Sprite = icon;
    // A reused icon may still be gray or highlighted, so both are reset here; the list sets its
    // own marks afterwards.
    image.Owner().GetOrAdd<VisibilityGroup>().Gray = false;
    ShowMember(owner, rank);
    // The numeral is one above the rank's value: 0 reads I, 2 reads III.
    owner.Search("RankNumber")->GetOrAdd<Text>().SetText(Str::ToRomanNumeral(int32_t(rank) + 1));
    owner.Search("Highlighted")->SetActive(false);
}

// --- the list ---

AwakenSkillList::AwakenSkillList() : rows(std::make_unique<ItemClass<Skill, Object>>()) {
    rows->Instantiate = [this]() -> Ref<Object> { return World().The<Platform::Content>().Make("AwakenSkillIconPrefab", World().Workshop); };
    rows->Configure = [this](Object& icon, const Skill& skill, int32_t) { Show(icon, *skill); };
    rows->Destroy = [](Object& icon) { icon.Destroy(); };
}
AwakenSkillList::~AwakenSkillList() = default;

void AwakenSkillList::Init(std::function<std::vector<AwakenSkillDataId>()> newSkills,
                           std::function<bool(const AwakenSkillDataId&, AwakenRank)> newIsCurrent) {
    getSkills = std::move(newSkills);
    isCurrent = std::move(newIsCurrent);
    Refresh();
}

bool AwakenSkillList::Populate() {
    if (!getSkills) return false;
    auto& conf = ClientHandler::Of(World())->Game.Configs();
    // An id that the tables don't know and an empty rank add no row, so there can be fewer icons
    // than ids times ranks.
    for (auto& id : getSkills())
        if (auto* ranks = conf.awakenSkillDatas.Find(id))
            for (auto& skill : *ranks)
                if (skill) AddItem(*rows, skill);
    return true;
}

void AwakenSkillList::Show(Object& icon, const AwakenSkillData& skill) {
    RefreshAwakenSkillIcon(icon, skill.IconId, skill.Rank);
    bool isHeld = isCurrent(skill.Id, skill.Rank);
    icon.Search("Icon")->GetOrAdd<VisibilityGroup>().Gray = !isHeld;
    icon.Search("Highlighted")->SetActive(isHeld);
    // The texts are fetched while the row is filled, so the handler needs no reference to the
    // skill.
    OnTap(icon.GetOrAdd<Button>(), [&icon, name = skill.RankName(), description = skill.Description()] {
        ClientHandler::Of(icon.World())->InfoClient->InstantiateInfo(InfoDataId("AwakenSkill.Info"), icon, {name, description});
    });
}

}
