#pragma once

#include "client/fwd.h"
#include "engine/foundation/enums.h"
#include "engine/foundation/ids.h"
#include "platform/scene/view.h"
#include "platform/ui/text.h"

#include <vector>

namespace Qor::Client {

// A card that tells all about one rune.
struct RuneCard : Platform::ViewOf<RuneCard> {
    static inline const Platform::Strings Of{"Menu/RunePanel", "Workshop/Tuning"};
    Platform::Link<Platform::Object> Picture{*this, "Rune"}, Stars{*this, "RuneStars"};
    Platform::Link<Platform::Image> Glow{*this, "RuneGlow"}, SetIcon{*this, "SetIcon"}, SetBonusIcon{*this, "RuneSetBonus/Icon"};
    Platform::Link<Platform::Text> Name{*this, "RuneName"}, Quality{*this, "RuneQuality"}, SetName{*this, "RuneSetName"},
        SetBonus{*this, "RuneSetBonus/Text"};
    Platform::Links<Platform::Object> Bonuses{*this, "Bonus0*"};            // the main one first
    Platform::Link<InfoButton> Set{*this, "RuneSet"};
    void Show(MetaClient& meta, const Engine::Rune& rune);
};

// The rarities of a hero's runes, as marks in the slots of a row.
void RefreshRunePreview(Platform::Object& row, const Engine::Hero& hero);

// What taking these runes apart gives of one kind of shards.
struct ShardRange {
    int32_t Least = 0, Most = 0;
};
ShardRange DismantlingShards(const Engine::Player& player, const std::vector<Engine::RuneId>& runes, Engine::RuneShardType type);

void ShowOwnedShards(const Engine::Player& player, Platform::Text& rune, Platform::Text& soul);

// What runes are made of, and leave: the "Icon" of a place, and what a touch on it explains.
void ShowRuneShard(Platform::Object& place, Engine::RuneShardType type);
void ShowRuneSymbol(Platform::Object& place, const Engine::Metagame& metagame, Engine::RuneSetStat set);
void ShowRuneEssence(Platform::Object& place, const Engine::Metagame& metagame, Engine::RuneEssence essence);

}
