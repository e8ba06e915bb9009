#pragma once

#include "platform/content/animator.h"
#include "platform/content/draft.h"
#include "platform/ui/graphic.h"
#include "platform/ui/text.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Qor::Platform {

class Plan;

// Everything that the lines of one object say, read and checked.
struct PlannedPart {
    Platform::Plan* Plan;
    size_t Parent, End;                                                     // the parts from here to End lie below it
    std::string Name;
    std::string_view Kind;
    bool Active = true, Masks = false, Gray = false, HasAnimator = false;
    std::optional<Platform::Layer> Layer;
    std::optional<float> Alpha;
    float Fade = 0, Fill = 1;
    Platform::Place Place;
    std::vector<std::function<void(Platform::Panel&)>> Panel;
    std::vector<std::function<void(Platform::Container&)>> Container;
    std::string Text, Sprite;
    TextStyle Style;
    std::optional<Platform::Color> Color;
    bool Outline = false, Shine = false;
    std::vector<BoundCall> Clicks;

    // References are names in the files; where they lead is found when the template is made for the first time.
    struct Reference {
        Strings Names;
        Line At;
        std::vector<size_t> Targets;
    };
    struct OwnComponent {
        const ComponentType* Type;
        struct Field {
            ComponentType::Apply Set;
            Line At;
        };
        std::vector<Field> Fields;
        struct Link : Reference {
            const ComponentType::Field* Field;
        };
        std::vector<Link> Links;
    };
    struct OwnClip {
        std::shared_ptr<const Platform::Clip> Clip;
        Reference Part;
    };
    std::vector<OwnComponent> Components;
    std::vector<OwnClip> Clips;
    std::optional<Condition> Show;
    size_t ShownBy = 0;                                                     // the part with the animator
};

// A template from which copies are made.
class Plan {
public:
    Plan(const Types& types, ContentErrors& errors, const Draft& draft);
    Plan(const Plan&) = delete;
    Object& Make(Object& parent) { return Build(0, parent); }
    Object& Copy(const PlannedPart& part, Object& parent) { return Build(size_t(&part - parts.data()), parent); }
private:
    struct Inherited {
        const Setting *Font = nullptr, *Color = nullptr, *Outline = nullptr;
    };
    void Add(const Draft& draft, size_t parent, Inherited inherited);
    void AddSettings(PlannedPart& part, const Draft& draft, Inherited& inherited);
    void AddSetting(PlannedPart& part, const Setting& setting);
    void AddShow(PlannedPart& part, std::string_view text);
    void AddClick(PlannedPart& part, std::string_view call);
    void AddTextKey(PlannedPart& part, const std::string& key);
    void AddComponents(PlannedPart& part, const Draft& draft);
    void AddComponent(PlannedPart& part, const Draft& draft, const ComponentType& type, const std::vector<Setting>& fields, Line line);
    void AddClip(PlannedPart& part, const DraftClip& clip);
    void AddCall(Clip& clip, const DraftClip::Call& call);
    Clip::Track ReadTrack(const std::string& name, ClipCurve curve) const;
    template<class Read>
    void Attempt(const Setting& setting, Read read);

    Object& Build(size_t first, Object& parent);
    void Dress(const PlannedPart& part, Object& object);
    // The objects of a part of the plan, and those outside of it that its lines name.
    struct Site {
        size_t First;
        std::vector<Object*> Objects;
        Object& Parent;
        Object* At(size_t index) const { return index >= First && index < First + Objects.size() ? Objects[index - First] : nullptr; }
    };
    void Find(PlannedPart::Reference& reference, Object& from, const Site& site);
    std::vector<Object*> Resolve(const PlannedPart::Reference& reference, const Site& site) const;
    void Connect(PlannedPart& part, Object& object, const Site& site);

    const Types& types;
    ContentErrors& errors;
    std::vector<PlannedPart> parts;                                         // parents before children
    std::set<std::string> keys;                                             // names with dots
    bool found = false;                                                     // where the references lead
};

}
