#pragma once

#include "client/screens/client_base.h"
#include "engine/foundation/ids.h"
#include "platform/scene/routines.h"

namespace Qor::Client {

// A new player's first screens: the story, the name, the first hero.
class Intro : public ClientBase {
public:
    explicit Intro(MetaClient& client);
    ~Intro() override;

    void TrimAndValidateNameString(std::string& name) const;                // removes what the font lacks, then trims
    // the server's verdict
    void HandleCheckPlayerName(const std::string& name, bool isValid, bool isEmpty, const std::string& reason);
    void HandleChangeDefaultName(const std::string& name);                  // proposes the outside account's name
    void AllowPlayerName();                                                 // after a refusal another name may be sent
    Platform::Running PlayInitialHeroSelection();                           // ends with the choice's clip
    void ResetInitialHeroList();                                            // scrolls the first heroes back to the start
private:
    struct Parts;
    struct NameParts;
    struct HeroParts;
    void PlayMusic();
    void ShowPage(size_t index);
    void NextPage();
    void FillHeroes();
    void ShowHero(int32_t index);
    const std::unique_ptr<Parts> parts;
    const std::unique_ptr<NameParts> name;
    const std::unique_ptr<HeroParts> firstHero;
    size_t page = 0;
    double mayGoOnAt = 0;
    Engine::HeroDataId chosen;
};

}
