/*
 * Builds and swaps the sample screens and reaches their parts by name. AddSamples has to run
 * first, because it creates Canvas/Screens and Canvas/Dialogs, which Show and Ask look up. Show
 * clears both places before it fills them, while Ask adds a dialog whose buttons start Leave among
 * the world's coroutines and then pass their name to the answer.
 */
#include "tools/samples/samples.h"

#include "platform/content/animator.h"
#include "platform/content/content.h"
#include "platform/storage/files.h"
#include "platform/ui/button.h"
#include "platform/ui/screen.h"
#include "platform/ui/text.h"

namespace Qor::Samples {

using namespace Platform;

void AddSamples(World& world) {
    RegisterMenuSamples(world.Types);
    RegisterBattleSample(world.Types);
    world.The<Content>().AddFile("samples.xml", ReadFile("tools/samples/samples.xml").value_or(""));
    auto present = world.Root.Find("Canvas");
    auto& canvas = present ? *present : world.Root.AddChild("Canvas");
    canvas.GetOrAdd<Canvas>();
    canvas.AddChild("Screens").SetPlace({.Dock = Dock::Fill});
    canvas.AddChild("Dialogs").SetPlace({.Dock = Dock::Fill});
}

void Show(World& world, std::string_view sample) {
    auto &screens = At(world.Root, "Canvas/Screens"), &dialogs = At(world.Root, "Canvas/Dialogs");
    for (auto* place : {&screens, &dialogs})
        for (auto& old : place->Children()) old->Destroy();
    world.The<Content>().Make("Samples/" + std::string(sample), screens).SetActive(true);
    world.The<Content>().Make("Samples/Curtain", dialogs);
}

static Routine Leave(Ref<Object> dialog) {
    dialog->Get<Animator>()->SetTrigger("Hide");
    co_yield WaitSeconds(0.15f);
    // Show may have destroyed the dialog during the 0.15 seconds, so the reference is tested
    // again.
    if (dialog) dialog->Destroy();
}

void Ask(World& world, std::string_view dialog, const std::string& title, const std::string& description,
         std::function<void(const std::string&)> answer) {
    auto& made = world.The<Content>().Make("Notifications/" + std::string(dialog), At(world.Root, "Canvas/Dialogs"));
    Write(made, "Title", title);
    Write(made, "Description", description);
    for (auto& text : made.AllInChildren<Text>(true)) {                     // keys of the language table stand in for its texts
        std::string own = text->GetText();
        // In ASCII the small letters lie 32 above the capitals: 'c', 99, becomes 'C', 67. Title
        // and description are already written and pass through this as well.
        if (!own.empty() && own[0] >= 'a' && own[0] <= 'z') own[0] -= 32;
        text->SetText(own);
    }
    for (auto& button : made.AllInChildren<Button>(true))
        button->OnClick.Add(*button, [&world, &made, answer, name = button->Owner().Name] {
            world.Coroutines.Start("Leave", Leave(made));
            // The default answer is empty, and calling an empty std::function would throw
            // std::bad_function_call.
            if (answer) answer(name);
        });
}

Object& At(const Object& root, std::string_view name) {
    if (auto found = root.Search(name)) return *found;
    // A missing part throws here, so Write, Paint and OnTouch do not go on without an object.
    throw std::invalid_argument(Format("There is no '{0}'.", name));
}

void Write(const Object& root, std::string_view name, const std::string& text) { At(root, name).Get<Text>()->SetText(text); }
void Paint(const Object& root, std::string_view name, const std::string& sprite) { At(root, name).Get<Image>()->Sprite = sprite; }

void OnTouch(const Object& root, std::string_view name, Living& owner, std::function<void()> call) {
    At(root, name).Get<Button>()->OnClick.Add(owner, std::move(call));
}

}
