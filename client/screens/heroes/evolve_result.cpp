/*
 * Plays a hero's change from the former form to the new one. Show fills the widgets, opens the
 * screen and starts Play, which runs the clip and then hands over to ShowNewForm. The handle of
 * that routine, change, is the state the rest goes by: while it is set, a touch or the back key
 * ends the clip early, and only afterwards does the back key or the button lead back to the stored
 * place.
 */
#include "client/screens/heroes/evolve_result.h"

#include "client/screens/meta_client.h"
#include "client/shell/client_handler.h"
#include "client/shell/menu_mix.h"
#include "client/shell/scene_tools.h"
#include "client/shell/ui_screen.h"
#include "client/ui/widgets/event_proxy.h"
#include "client/visuals/colors.h"
#include "client/visuals/hero_handler.h"
#include "client/visuals/hero_stars.h"
#include "engine/config/hero_data.h"
#include "engine/game/metagame.h"
#include "engine/player/hero.h"
#include "engine/rules/heroes/hero_engine.h"
#include "platform/audio/audio.h"
#include "platform/content/animator.h"
#include "platform/scene/view.h"
#include "platform/ui/button.h"
#include "platform/ui/text.h"

namespace Qor::Client {

using namespace Engine;
using namespace Platform;

constexpr char evolvingSound[] = "HeroEvolveStart";

struct EvolveResult::Parts : ViewOf<EvolveResult::Parts> {
    static inline const Strings Of{"Screens/HeroEvolveResult"};
    Link<Animator> Clips{*this, ""};
    Link<EventProxy> Touches{*this, ""};
    Link<Object> Stage{*this, "Background"}, Former{*this, "FormerPortrait"}, Figure{*this, "HeroPortrait"}, Stars{*this, "HeroStars"};
    Link<Text> Rarity{*this, "Rarity"}, Name{*this, "HeroName"}, Description{*this, "HeroDescription"};
    Link<Button> OKButton{*this, "OKButton"};
};

EvolveResult::EvolveResult(MetaClient& client) : ClientBase(client, ScreenType::HeroEvolveResult), parts(Bound<Parts>()) {
    OnBack(*parts->OKButton, 200, [this] { Exit(); });
    parts->Touches->PointerDown.Add(*this, [this](auto&) { Skip(); });
    screen->Disabled.Add(*this, [this] {
        DespawnChildren(*parts->Former);
        DespawnChildren(*parts->Figure);
    });
}
EvolveResult::~EvolveResult() = default;

void EvolveResult::Show(const HeroId& evolved, const HeroDataId& former, const ReturnPlace& from) {
    hero = evolved;
    place = from;
    // The hero already has the new form here, so the former one has to come as an id from the
    // caller.
    auto& own = metagame.HeroEngine->GetHero(hero);
    hub.HeroHandler->ShowFigure(*parts->Former, former);
    hub.HeroHandler->ShowOnStage(*parts->Stage, own.HeroDataId);
    parts->Rarity->SetText(Localized(Format("rarity.{0}", own.Rarity())));
    parts->Rarity->Color = GetHeroRarityColor(own.Rarity());
    parts->Name->SetText(own.Name());
    parts->Description->SetText(own.Description());
    RefreshStars(*parts->Stars, own.HeroData().Stars, metagame.HeroEngine->GetHeroMaxStars(own.HeroDataId));
    // ShowNewForm leaves this flag set, so it is cleared before the clip can play again.
    parts->Clips->SetBool("Evolved", false);
    screens.DisableWindows();
    screens.GoToScreen(ScreenType::HeroEvolveResult);
    world.The<Audio>().Playlist(MainMusic).FadeTo(0.1f, 2);
    change.Stop();
    change = world.Coroutines.Start("PlayEvolveResults", Play(), *this);
}

Routine EvolveResult::Play() {
    while (!parts->Clips->ActiveAndEnabled()) co_yield Nothing;
    auto& audio = world.The<Audio>();
    // Skip fades this sound down to 0, so its volume goes back to 1 first, or a later evolution
    // could be silent.
    audio.Fade(evolvingSound, 1, 0);
    audio.Play(evolvingSound);
    co_yield parts->Clips->Play("Evolve");
    ShowNewForm();
}

void EvolveResult::ShowNewForm() {
    parts->Clips->SetBool("Evolved", true);
    parts->Clips->SetTrigger(NameOf(metagame.HeroEngine->GetHero(hero).Rarity()));
}

void EvolveResult::Skip() {
    if (!change) return;
    // Stopped before ShowNewForm is called below, since Play would call it a second time.
    change.Stop();
    auto& audio = world.The<Audio>();
    if (audio.IsPlaying(evolvingSound)) {
        audio.Play("HeroEvolveResult");
        audio.Fade(evolvingSound, 0, 1);
    }
    ShowNewForm();
}

void EvolveResult::Exit() {
    if (change) return Skip();                                              // the back key knows nothing of hidden buttons
    // Brings the music back from the 0.1 that Show lowered it to.
    world.The<Audio>().Playlist(MainMusic).FadeTo(1, 3);
    ReturnTo(meta, place, hero);
}

}
