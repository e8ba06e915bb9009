/*
 * Finds the sounds of a skill in one table and plays them, and gives the titans their voice. Cues
 * holds the table in a short notation, AddSkills spells that out into single names, and Find keeps
 * them in a map built on its first call. PlaySkillImpactSound searches there by the ability's id
 * and then by its effect, starts the sounds in Before and after them the impact. If one of those
 * in Before is the long healing, it is kept in longHeal, which LongHealHasEnded asks later.
 * PlayTitan goes its own way and asks IsTitan instead of the table.
 */
#include "client/battle/skill_sounds.h"

#include "core/format.h"
#include "core/log.h"
#include "engine/battle/battle_engine.h"
#include "engine/config/ability_data.h"
#include "engine/config/config.h"
#include "engine/config/monster_data.h"
#include "platform/scene/world.h"

#include <map>

namespace Qor::Client {

using Platform::SoundOptions;

namespace {

// Before is begun ahead of Impact, but each sound has a Delay of its own, so what begins first
// isn't always heard first. For sIceSpike the Blizzard in Before waits 0.2 s and the SilverBullet
// of Impact comes ahead of it; for sSniperShot the weapon comes at once and Impact 0.2 s later.
struct SkillCue {
    SoundOptions Impact;                                                    // of the group "SkillImpact"
    std::vector<std::pair<const char*, SoundOptions>> Before;               // what else is heard, begun first
    const char* Skills;                                                     // sHeal+3: sHeal sHeal2 sHeal3; sBear*2: sBear1 sBear2
};

// PlaySkillImpactSound knows the long healing by this variation alone. The table writes the same
// text out, so both must change together, else LongHealHasEnded never becomes true.
constexpr auto longHealing = "StatusHealLong";

// Made once and not changed afterwards, because the map in Find points at the elements of this
// vector. If a name stands in two rows, the later row wins. A skill that is to sound like another
// goes into that row's text, parted from the rest by a space.
const std::vector<SkillCue>& Cues() {
    static const std::vector<SkillCue> cues{
        {{.Variation = "Blizzard"}, {}, "mIceSpike+3 sBlizzard+4 sCrushingBlow+4 sDXS*3 sMoonArrow+4"},
        {{.Variation = "BoulderSmash"}, {}, "cFireDelayJazDilleMinotaur mBoulderSmash+5 sBoulderSmash+4"},
        {{.Variation = "CalledShot"}, {}, "sRaneSkill*3"},
        {{.Variation = "CardSwap"}, {},
         "cAceDarkWilfredMali cAceFireEldricKea cAceLightClaaraSiva cAceNatureAdelaRaziel cAceWaterHenrichTulva cJokerBrettNeth "
         "cJokerEdonMaiMoon cJokerGoblin cJokerTroll cJokerZaffKei sAceDark+2 sAceFire+2 sAceLight+2 sAceNature+2 sAceWater+2 "
         "sBlackjack sCardSwap sCardSwapDark sCardSwapEarth sCardSwapLight sCardSwapWater sDeckOfCards+4 sElementAllDark "
         "sElementAllFire sElementAllLight sElementAllNature sElementAllWater sElementSwapFireLight sElementSwapFireNature "
         "sElementSwapNatureWater sElementSwapWaterDark sElementSwapWaterFire"},
        {{.Variation = "DeathRattle"}, {},
         "mDeathrattleATK mDeathrattleBarrier mDeathrattleDebuff mDeathrattleExplode+3 mDeathrattleHeal+3 mDeathrattleRegenerate "
         "mDeathrattleShield mDeathrattleSpawn mDeathrattleSpawnNoStateDamage"},
        {{.Variation = "Decay"}, {}, "sDecay+4"},
        {{.Variation = "DeepLearning"}, {}, "cAgeratoDXSCombo"},
        {{.Variation = "Delay"}, {}, "sDelay+3"},
        {{.Variation = "DrainLife"}, {}, "sDrainLife+4"},
        {{.Variation = "FastReload"}, {}, "sFastReload+4"},
        {{.Variation = "Fireball"}, {},
         "cFireDEFFlipZereConrad cFireWeakenYinImp mElementalLavaburst mEnergyArrow+5 mLavaburst+5 sAirStrike+3 "
         "sBeastriderBellua*2 sBellua*2 sBigRed*2 sEnergyArrow+4 sFireArea+4 sFireball+5 sFireHammer+4 sFlare+3 sLavaburst+4"},
        {{.Variation = "FlamingBlades"}, {}, "mFireHammer+2 mFirstStrike mFlamingBlades+2 sAgeratos*3 sBackStab+4 sFlamingBlades+4"},
        {{.Variation = "FoxBlaze"}, {}, "FoxBlaze*4 sForseti*2 sThor*3"},
        {{.Variation = "FrozenArrow"}, {}, "sFrozenArrow*2"},
        {{.Variation = "GraspOfDead"}, {}, "sGraspOfDead*4"},
        {{.Variation = "HookSlash"}, {}, "HookandSlash*4"},
        {{.Variation = "Lightning"}, {},
         "cLightBurnAldricXal'ae cLightBurnLisaElsa cLightCorruptArtusTyron cLightCorruptGriffin2Unicorn cLightCorruptGuard2 "
         "mElementalLightning mLightning+5 mLightningShield mLightningTitan*3 sHeavenStrike+4 sLightning+4 sNakkiSkill*3 "
         "sRekonSKill*3 sStunPulse+4"},
        {{.Variation = "MagicCharm"}, {}, "cDebuffDeshMort cDelayMihoKuha cJerezNakkiCombo"},
        {{.Variation = "PlasmaGrenade"}, {}, "cForsetiCombo cNaviRekonCombo sRosildaSkill*3"},
        {{.Variation = "ReleaseChains"}, {}, "sReleaseTheChains*2"},
        {{.Variation = "Shield"}, {},
         "cBearThorCombo cBelluaBigRedCombo cShieldPurgeTuskTorsten mShield+8 mShieldTitanAAS*6 sBark+2 sBarrier+3 "
         "sBarrierLowATK sBarrierPurge+3 sEarthShield+5 sJerezSkill*3 sShield+4 BossShell"},
        {{.Variation = "SilverBullet"}, {}, "mSilverBullet+2 sSilverBullet+4"},
        {{.Variation = "SkillHit"}, {},
         "cDarkBurnSkeletonSoldier cDarkFrozenFridaViolet cShamblesMossCombo mBuffPrevented mBurn mCharmingKiss+3 "
         "mCrushingBlow+3 mDarkBolt mDebuffATK mDebuffDEF mDebuffPrevented mDebuffREC mDecay mDecayAAS mDecayREC mDecayRECAAS "
         "mElementalDarkBolt mElementCurse mElementStun mMaelstorm mMalady mMultiattack+2 mNegate mPiercingMonsters mPurge "
         "mPurgeOnly mReaper+4 mShieldRemoveNoAtt mShieldRoseUnicorn mSummon mTaunt mTotemATKX2 mTotemBarrier mTotemDecay "
         "mTotemRegenerate mTotemShield10K mVoodooMagic+3 sArmorBreak+3 sArmorFlip+3 sAssassinBlade+4 sBoostAtkAll+4 sBoostDEF+4 "
         "sBoostSelfATK+4 sBoostSkill+2 sDamageDecay+4 sDarkBolt+5 sDarkForseti*2 sDefDecreaseAreaWater+4 sLeechChance sMalice+3 "
         "sMechanicalBlade+4 sRealCorrupt2 sRealCorrupt3 sReaper+4 sReflectChance sSilence+4 StrikeCast VolleyCast FreezeCast "
         "PoisonCast DrainCast CurseCast BossRoar BossCall"},
        {{.Variation = "SkillHitSelf"}, {},
         "cAllATKVladAnann cAllDEFMermanKraken cAllDEFTreantFroglicker cHealingwindAmeliaMyrna cHealingwindAzataPasura cRagnarok "
         "cSkillBoostHEstellaJordi cStatboostTimothyEir mBarrier mBoost mBoost*5 mBoostAAS mBoostATK mBoostATK10 mBoostATK75 "
         "mBoostATKAAS mBoostATKDEF mBoostATKSingle mBoostATKX2 mBoostDEF mBoostDEFAAS mBoostDEFTitan mBoostDodge50 "
         "mBoostSelfATK2 mBoostSelfATK3 mBoostTitan mHeal+5 mHealTitan*6 mHidden sATKBoostFire+2 sATKBoostNature+2 "
         "sATKBoostWater+2 sBattleroar+3 sCritChance sCritMultiplier sDestroyChance sEarthREC+3 sPurge+4 sVoodooMagic+4 MendCast "
         "GuardCast"},
        {{.Variation = "SpeedUp"}, {}, "cSkillboostTinyLynn"},
        {{.Variation = "SpikedVines"}, {},
         "cEarthDrainGargoyleVampire cEarthRemoveTapioHydra mElementalSpikedVines mSniperShot+3 mSpikedVines+6 sAreaSilence+4 "
         "sAtkDecreaseSingle+4 sCharmingKiss+3 sCorrupt+4 sReleaseHounds+4 sSkyLance+3 sSpikedVines+4"},
        {{.Variation = "SpinningBlades"}, {}, "sSpinningBlades*4"},
        {{.Variation = "SunAndMoon"}, {}, "cPerSingleAngelErinyes cPerSinglePriest2 cPerSingleSaryaLilith"},
        {{.Variation = "Sunburn"}, {}, "sSunburn+3"},
        {{.Variation = "SunBurn"}, {}, "sBurn2 sBurn3"},
        {{.Variation = "SuppressionFire"}, {}, "cRaneRosildaCombo"},
        {{.Variation = "Swap"}, {}, "sMagnumExperimentum*2"},
        {{.Variation = "Tsunami"}, {},
         "cWaterDEFFlipRainFlann mElementalTsunami mTsunami+3 sMaelstorm+4 sNaviSkill*3 sPlayTime+3 sSnowBall+4 sTsunami+5"},
        {{.Variation = "VictoryCharge"}, {}, "cVictoryChargeSkadiFreyr"},
        {{}, {}, "sPoisonfume+3"},
        {{.Variation = "SkillHit"}, {{"StatusEffect", {.Delay = 0.5f, .Variation = "StatusHealLong"}}}, "sBeastriderShambles*2"},
        {{.Variation = "SkillHitSelf"}, {{"StatusEffect", {.Delay = 0.5f, .Variation = "StatusHealLong"}}},
         "sHeal+6 sHealBoost+4 sHealPurge+4 sRegenerate*5 sRegenPurge*6 sShambles*2"},
        {{.Delay = 0.2f, .Variation = "SpikedVines"}, {{"MonsterAtkWeapon", {}}}, "sSniperShot+4"},
        {{.Delay = 0.15f, .Variation = "HookSlash"}, {{"MonsterAtkWeapon", {.Pitch = 2}}, {"MonsterAtkWeapon", {.Delay = 0.2f, .Pitch = 2}}},
         "sBear*3"},
        {{.Volume = 0.5f, .Variation = "SkillHitSelf"}, {}, "mDivineShield"},
        {{.Variation = "DeepLearning"}, {{"SkillImpact", {.Volume = 0.6f, .Delay = 0.2f, .Variation = "Swap"}}},
         "cBelluaShamblesCombo sMoss*2"},
        {{.Variation = "SilverBullet"}, {{"SkillImpact", {.Delay = 0.2f, .Variation = "Blizzard"}}}, "sIceSpike+4"},
        {{.Variation = "Lightning"}, {{"StatusEffect", {.Volume = 0.7f, .Variation = "DivineShield"}}}, "sShieldOfFaith*2"},
        {{.Volume = 0.6f, .Variation = "SkillHit"}, {{"StatusEffect", {.Delay = 0.3f, .Variation = "StatusShieldBreak"}}},
         "cDEFFlipCXRAsai"},
        {{.Variation = "SkillHit"}, {{"StatusEffect", {.Delay = 0.3f, .Variation = "StatusShieldBreak"}}}, "mLowArmor mLowArmorAAS"},
    };
    return cues;
}

// Adds the names that one word of the table stands for, all pointing at the same cue. A word
// without a mark is itself the name.
void AddSkills(std::map<std::string, const SkillCue*>& skills, const std::string& text, const SkillCue& cue) {
    auto mark = text.find_first_of("+*");
    if (mark == std::string::npos) {
        skills[text] = &cue;
        return;
    }
    auto name = text.substr(0, mark);
    // What follows the mark is the last number, not a count of further names; std::stoi throws if
    // no number is there.
    int last = std::stoi(text.substr(mark + 1));
    // With + the first name goes without a number, with * it has one: sDelay+3 gives sDelay,
    // sDelay2 and sDelay3, while sBellua*2 gives sBellua1 and sBellua2. Skills that exist both
    // bare and with a 1 need two words, as in "mBoost mBoost*5".
    for (int i = 1; i <= last; i++) skills[i == 1 && text[mark] == '+' ? name : name + std::to_string(i)] = &cue;
}

// Wants the exact name, capitals included, and gives nullptr if no row has it. The pointer leads
// into the table, so the caller doesn't own it.
const SkillCue* Find(const std::string& skill) {
    static const auto skills = [] {
        std::map<std::string, const SkillCue*> all;
        for (auto& cue : Cues())
            for (auto& text : Split(cue.Skills, ' ')) AddSkills(all, std::string(text), cue);
        return all;
    }();
    auto found = skills.find(skill);
    return found == skills.end() ? nullptr : found->second;
}

}

// Goes from the narrow to the wide: the hero's own ability for an id with the prefix, then the id
// itself, then the effect. If none of them leads to a cue, it logs a warning and plays nothing,
// and what is known of the last long healing stays as it was.
void SkillSounds::PlaySkillImpactSound(const Engine::AbilityData& ability) {
    auto& id = ability.Id.StringValue();
    if (id.starts_with("m_"))                                               // of a hero who defends his fort: heard as his own
        if (auto* own = rules.Conf.abilities.Find(Engine::AbilityDataId(id.substr(2)))) return PlaySkillImpactSound(*own);
    auto* cue = Find(id);
    if (!cue) cue = Find(ability.EffectId);
    if (!cue) return ClientLog.Warning("Missing sfx trigger for skill '{0}'", id);
    auto& audio = world.The<Platform::Audio>();
    for (auto& [group, options] : cue->Before) {
        auto sound = audio.Play(group, options);
        // Only the long healing is remembered, since its end is asked for later; the other sounds
        // are begun and let go. A second long healing takes the place of the first.
        if (options.Variation != longHealing) continue;
        longHeal = sound;
        wasHealing = true;
    }
    // For sPoisonfume, whose row names no options, this plays the group with the default ones.
    audio.Play("SkillImpact", cue->Impact);
}

// Without wasHealing, a healing that was never begun could pass for one that is over. Once set it
// stays set, so after the end of a long healing the answer remains true until another is playing.
bool SkillSounds::LongHealHasEnded() const { return wasHealing && !longHeal.IsPlaying(); }

void SkillSounds::FadeBlows(float volume, float seconds) {
    // SkillImpact, StatusEffect and GuildBoss aren't in this list, so no fade is asked for them.
    for (auto* group : {"HeroAtkWeapon", "heroAtkSpell", "HeroAtkCounter", "MonsterDamage"}) world.The<Platform::Audio>().Fade(group, volume, seconds);
}

// --- titans ---------------------------------------------------------------------------------------------------------------

static bool IsTitan(const std::string& monster) {
    // Six levels and seven pairs make 42 ids, such as chaos_titan_lv10_WL. The whole id has to
    // match, so a titan of another level or pair stays silent until it is added here.
    static constexpr int levels[] = {1, 10, 20, 30, 40, 50};
    static constexpr const char* elements[] = {"DF", "WL", "FE", "EW", "DW", "LD", "FL"};
    for (int level : levels)
        for (auto* pair : elements)
            if (monster == Format("chaos_titan_lv{0}_{1}", level, pair)) return true;
    return false;
}

void SkillSounds::PlayTitan(const Engine::BattleMonsterId& monster, const std::string& variation, float delay) {
    // The id of a monster in battle first has to be turned into its data, because the titans are
    // told by their id in the config.
    if (IsTitan(rules.GetMonsterData(monster).Id.StringValue())) world.The<Platform::Audio>().Play("GuildBoss", {.Delay = delay, .Variation = variation});
}

}
