/*
 * Reads a draft once into a flat array of parts, then builds as many copies of the objects as
 * asked for. The constructor walks the draft depth first and turns its components, clips and
 * settings into values, setters and names of other objects; what does not read is reported and
 * left out. Build makes and dresses the objects of a range of parts, and connects them in a second
 * pass, when all of them exist. Names are looked up during the first build and kept as positions,
 * which later copies reuse. Built objects point back into the parts, so the plan has to outlive
 * them.
 */
#include "platform/content/plan.h"

#include "platform/content/attributes.h"
#include "platform/ui/button.h"

#include <algorithm>

namespace Qor::Platform {

// Of drafts or plans alike.
template<class Components>
static bool HasComponent(const Components& components, const ComponentType& type) {
    return std::ranges::any_of(components, [&](auto& own) { return own.Type->DerivesFrom(type); });
}

// --- reading a draft ------------------------------------------------------------------------------------------------------

Plan::Plan(const Types& types, ContentErrors& errors, const Draft& draft) : types(types), errors(errors) {
    // A std::function, because the lambda calls itself. A root with two children, one of which has
    // a child of its own, gives 1 + 1 + (1 + 1) = 4.
    std::function<size_t(const Draft&)> count = [&](const Draft& own) {
        size_t sum = 1;
        for (auto& child : own.Children) sum += count(child);
        return sum;
    };
    // Add also holds a reference to its part while the children are appended, and AddShow works
    // out an index from such a reference. Both need an array that does not move, so the count must
    // cover every part that Add makes.
    parts.reserve(count(draft));                                            // objects keep pointers to their parts
    Add(draft, 0, {});
}

// Parts lie in the order of the files, parents before children, so a part and all below it are the
// range from its index up to End. With a root 0, its child 1, a grandchild 2 and a second child 3,
// part 1 ends at 3 and the root at 4. What is inherited comes by value, so that a child cannot
// change what its siblings get.
void Plan::Add(const Draft& draft, size_t parent, Inherited inherited) {
    size_t own = parts.size();
    auto& part = parts.emplace_back(PlannedPart{.Plan = this, .Parent = parent, .End = 0, .Name = draft.Name, .Kind = draft.Kind});
    // Only names with a dot have to be unique; others may repeat. A part with a taken name is
    // reported but stays in the plan.
    if (draft.Name.find('.') != draft.Name.npos && !keys.insert(draft.Name).second)
        errors.Add(draft.At, Format("the name \"{0}\" is taken in this template", draft.Name));
    // Components go before settings, as a click looks for a button among them, and before the
    // children, whose "show" looks for an animator further up.
    AddComponents(part, draft);
    for (auto& clip : draft.Clips) AddClip(part, clip);
    AddSettings(part, draft, inherited);
    for (auto& child : draft.Children) Add(child, own, inherited);
    part.End = parts.size();
}

// Fonts and colours of other elements pass down to the texts that have none but those of every text.
void Plan::AddSettings(PlannedPart& part, const Draft& draft, Inherited& inherited) {
    // These point to settings inside the draft, which therefore has to stay unchanged while the
    // constructor runs.
    const std::pair<std::string_view, const Setting**> passed[] = {
        {"font", &inherited.Font}, {"color", &inherited.Color}, {"outline", &inherited.Outline}};
    for (auto& setting : draft.Settings) {
        auto above = std::ranges::find(passed, setting.Name, &std::pair<std::string_view, const Setting**>::first);
        // On an image "color" is its own and goes no further; on a box it is kept for the texts
        // below.
        bool isOwn = above == std::end(passed) || draft.Kind == "text" || (draft.Kind == "image" && setting.Name == "color");
        if (isOwn)
            AddSetting(part, setting);
        else
            *above->second = &setting;
    }
    if (draft.Kind != "text") return;
    // Runs after the text's own settings, so that what is inherited follows the defaults of the
    // bare element. Under a box with a colour, a text that has only the default gets that of the
    // box, while one with a colour from a style or its own tag keeps it.
    for (auto [name, above] : passed)
        if (auto* own = draft.Find(name); *above && (!own || own->Source == Setting::From::BareElement)) AddSetting(part, **above);
}

// What does not read is reported and skipped.
template<class Read>
void Plan::Attempt(const Setting& setting, Read read) {
    // Nothing is rolled back: what the reader changed before it threw stays in the part or clip.
    try {
        read(setting.Value);
    } catch (const std::exception& error) {
        errors.Add(setting.At, Format("<{0}> {1}=\"{2}\": {3}", setting.Element, setting.Name, setting.Value, error.what()));
    }
}

void Plan::AddSetting(PlannedPart& part, const Setting& setting) {
    auto fits = [&](const Attribute& attribute) { return attribute.Name == setting.Name && attribute.IsOn(part.Kind); };
    // Name and kind both have to match, so a name may be known for one kind of element and not for
    // another.
    auto attribute = std::ranges::find_if(Attributes(), fits);
    if (setting.Name == "show") return Attempt(setting, [&](std::string_view value) { AddShow(part, value); });
    if (setting.Name == "click") return Attempt(setting, [&](std::string_view value) { AddClick(part, value); });
    // Has to come before the table of attributes, which would otherwise get the "@" as part of a
    // plain text.
    if (setting.Name == "text" && setting.Value.starts_with('@'))
        return Attempt(setting, [&](std::string_view value) { AddTextKey(part, std::string(value.substr(1))); });
    if (attribute != Attributes().end()) return Attempt(setting, [&](std::string_view value) { attribute->Read(part, value); });

    // A name that some other kind of element takes is passed over when it comes from a style or
    // the bare element, but reported when the tag itself has it. A name that no kind takes is
    // reported wherever it comes from.
    bool onOthers = std::ranges::count(Attributes(), setting.Name, &Attribute::Name) > 0;
    if (setting.Source != Setting::From::Element && onOthers) return;       // styles may say more than an element can use
    std::vector<std::string_view> known{"name", "style", "each", "show", "size", "font", "color", "outline", "text", "click"};
    for (auto& other : Attributes())
        if (other.IsOn(part.Kind)) known.push_back(other.Name);
    errors.Add(setting.At, Format("<{0}> has no \"{1}\"{2}", setting.Element, setting.Name, MaybeMeant(setting.Name, known)));
}

void Plan::AddClick(PlannedPart& part, std::string_view call) {
    // Relies on AddComponents having run for this part. Dress counts on this check too: it uses
    // the button without testing for it.
    auto* button = types.Find(typeid(Button));
    if (!button || !HasComponent(part.Components, *button)) throw std::invalid_argument("this is no button");
    part.Clicks.push_back(types.ReadCall(call));
}

// The text comes from the table of the player's language. Until that is there, the last word of the key stands in.
void Plan::AddTextKey(PlannedPart& part, const std::string& key) {
    // "shop.buy" has its last dot at 4 and gives "buy"; a key without dots is shown whole, and one
    // that ends in a dot is refused.
    part.Text = key.substr(key.rfind('.') + 1);                             // npos + 1 is 0
    if (part.Text.empty()) throw std::invalid_argument("nothing follows the last dot");
    // A type of this name must have the field "localizationKey". Without the type, the last word
    // remains the text.
    if (auto* type = types.Find("LocalizationField"))
        part.Components.push_back({type, {{type->FindField("localizationKey")->Read(key), {}}}, {}});
}

void Plan::AddShow(PlannedPart& part, std::string_view text) {
    Condition condition(text);
    // The index follows from the address, so the part has to be the element in the array and not a
    // copy.
    size_t own = size_t(&part - parts.data());
    // Looks at each part above up to the root, and takes the nearest with an animator; the part's
    // own does not count. From part 5 with parent 3 under the root, it tries 3, then 0. For the
    // root the loop does not run, and the condition is refused.
    for (size_t above = own; above > 0;) {
        above = parts[above].Parent;
        if (!parts[above].HasAnimator) continue;
        part.Show = condition;
        part.ShownBy = above;
        return;
    }
    throw std::invalid_argument("there is no animator above");
}

void Plan::AddComponents(PlannedPart& part, const Draft& draft) {
    for (auto& component : draft.Components) AddComponent(part, draft, *component.Type, component.Fields, component.At);
    auto* animator = types.Find(typeid(Animator));
    // Clips need an animator to play them. This waits until the components of the files are in, so
    // that one of those is used rather than a second one added.
    if (!draft.Clips.empty() && !HasComponent(part.Components, *animator)) AddComponent(part, draft, *animator, {}, draft.At);
    part.HasAnimator = HasComponent(part.Components, *animator);
}

void Plan::AddComponent(PlannedPart& part, const Draft& draft, const ComponentType& type, const std::vector<Setting>& fields, Line line) {
    // What the type and its bases need is added first, with its own needs before it. A needed
    // component that the draft lists itself is left to its turn there, or it would be added twice
    // and the first time without its fields.
    for (auto* own = &type; own; own = own->Base)
        for (auto& name : own->Needed) {
            auto* needed = types.Find(name);
            if (!needed) errors.Add(line, Format("<{0}> needs <{1}>, which does not exist", type.Name, name));
            else if (!HasComponent(part.Components, *needed) && !HasComponent(draft.Components, *needed)) AddComponent(part, draft, *needed, {}, line);
        }
    // Taken only after the recursion above, which may grow the vector and move its elements.
    auto& component = part.Components.emplace_back(PlannedPart::OwnComponent{&type, {}, {}});
    for (auto& field : fields) {
        auto* known = type.FindField(field.Name);
        if (!known) errors.Add(field.At, Format("<{0}> has no \"{1}\"{2}", type.Name, field.Name, MaybeMeant(field.Name, type.FieldNames())));
        else if (known->IsReference) component.Links.push_back({{Words(field.Value), field.At, {}}, known});
        else Attempt(field, [&](std::string_view value) { component.Fields.push_back({known->Read(value), field.At}); });
    }
}

static void AddTriggers(Clip& clip, std::string_view text) {
    clip.On = Words(text);
    // One condition for each trigger, in the same order as On.
    for (auto& word : clip.On) clip.While.emplace_back(word);
    if (clip.On.empty()) throw std::invalid_argument("a clip has no trigger");
}

void Plan::AddClip(PlannedPart& part, const DraftClip& draft) {
    // Shared, since the animators of all copies are given this one clip.
    auto clip = std::make_shared<Clip>();
    // Stays without names unless "part" is given; Connect then takes the object that has the clip.
    PlannedPart::Reference target{{}, draft.At, {}};
    for (auto& setting : draft.Settings)                                    // the others depend on it
        if (setting.Name == "len") Attempt(setting, [&](std::string_view value) { clip->Length = ReadNumber(value); });
    for (auto& setting : draft.Settings) {
        if (setting.Name == "on") Attempt(setting, [&](std::string_view value) { AddTriggers(*clip, value); });
        else if (setting.Name == "part") target.Names = {setting.Value};
        else if (setting.Name == "loop") Attempt(setting, [&](std::string_view value) { clip->Loop = Read<bool>(value); });
        else if (setting.Name != "len")
            Attempt(setting, [&](std::string_view value) { clip->Tracks.push_back(ReadTrack(setting.Name, ClipCurve(value, clip->Length))); });
    }
    // Reports only a missing "on"; an empty one has been reported by AddTriggers.
    if (std::ranges::count(draft.Settings, "on", &Setting::Name) == 0) errors.Add(draft.At, "a clip has no trigger: on=\"...\"");
    if (clip->Loop && clip->Length <= 0) errors.Add(draft.At, "a clip that loops has no length"), clip->Loop = false;
    for (auto& call : draft.Calls) AddCall(*clip, call);
    // Stable, so that calls of the same second keep the order of the file.
    std::ranges::stable_sort(clip->Calls, {}, &Clip::Call::Second);
    part.Clips.push_back({std::move(clip), std::move(target)});
}

// A call without a second comes at the end.
void Plan::AddCall(Clip& clip, const DraftClip::Call& draft) {
    // Needs the length to be read already. With a length of 2, "at" of 3 is reported and the call
    // stays at 2.
    float second = clip.Length;
    std::optional<BoundCall> made;
    for (auto& setting : draft.Settings)
        Attempt(setting, [&](std::string_view value) {
            if (setting.Name == "to") made = types.ReadCall(value);
            else if (setting.Name != "at") throw std::invalid_argument("a call has only \"at\" and \"to\"");
            else if (ReadNumber(value) > clip.Length) throw std::invalid_argument("the clip ends before");
            else second = ReadNumber(value);
        });
    if (made) clip.Calls.push_back({second, std::move(*made)});
    else if (draft.Settings.empty()) errors.Add(draft.At, "a call names nothing: to=\"...\"");
}

// x, y, scale, alpha and turn, or a number of a component on the part: "RollingNumber.RefreshNumber".
Clip::Track Plan::ReadTrack(const std::string& name, ClipCurve curve) const {
    if (auto pose = PoseSetter(name)) return {name, std::move(curve), std::move(pose)};
    // In "RollingNumber.RefreshNumber" the dot is at 13: the type is what comes before it, the
    // curve what starts at 14. Without a dot there is no type, and the name is refused.
    size_t dot = name.find('.');
    auto* type = dot == name.npos ? nullptr : types.Find(std::string_view(name).substr(0, dot));
    auto* own = type ? type->FindCurve(std::string_view(name).substr(dot + 1)) : nullptr;
    if (!own)
        throw std::invalid_argument(
            Format("there is no such curve{0}", MaybeMeant(name, {"x", "y", "scale", "alpha", "turn", "on", "len", "part", "loop"})));
    // Looks the component up at each use, as one clip serves many objects; an object without it is
    // passed over. The type also goes into the track, for Connect to check the target.
    auto put = [type, own](Object& part, float value) {
        if (auto* component = type->On(part)) own->Set(*component, value);
    };
    return {name, std::move(curve), put, type};
}

// --- building -------------------------------------------------------------------------------------------------------------

Object& Plan::Build(size_t first, Object& parent) {
    auto& workshop = parent.World().Workshop;
    Site site{first, {}, parent};
    site.Objects.reserve(parts[first].End - first);
    for (size_t i = first; i < parts[first].End; i++) {
        // The parent of the first part may lie outside of the range, so that object starts in the
        // workshop. For the others the parent comes earlier in the array and has been made.
        auto& above = i == first ? workshop : *site.At(parts[i].Parent);
        site.Objects.push_back(&above.AddChild(parts[i].Name));
        Dress(parts[i], *site.Objects.back());
    }
    // A pass of its own, because a link may name an object that comes later.
    for (size_t i = first; i < parts[first].End; i++) Connect(parts[i], *site.At(i), site);
    // Later builds must not search again: Find appends to Targets, and the counts would no longer
    // match the names.
    found = true;
    auto& root = *site.Objects.front();
    // The copy joins its parent only now, dressed and connected.
    if (&parent != &workshop) root.SetParent(parent);
    return root;
}

void Plan::Dress(const PlannedPart& part, Object& object) {
    object.Lines = &part;
    object.OwnLayer = part.Layer;
    object.SetPlace(part.Place);
    // Attached before the rest, so that the GetOrAdd calls below find what the files have given
    // instead of adding another.
    for (auto& component : part.Components) {
        auto& own = object.Attach(component.Type->Make());
        for (auto& field : component.Fields) {
            // A value that reads well can still be refused by the component. Then just this field
            // is skipped, and ContentErrors keeps the report once however many copies are built.
            try {
                field.Set(own);
            } catch (const std::exception& error) { errors.Add(field.At, Format("<{0}> {1}", component.Type->Name, error.what())); }
        }
    }
    if (!part.Panel.empty())
        for (auto& panel = object.GetOrAdd<Panel>(); auto& set : part.Panel) set(panel);
    if (part.Kind == "row" || part.Kind == "col" || part.Kind == "grid") {
        auto& container = object.GetOrAdd<Container>();                     // a component from the files may be one
        container.Kind = part.Kind == "row" ? ContainerKind::Row : part.Kind == "col" ? ContainerKind::Column : ContainerKind::Grid;
        for (auto& set : part.Container) set(container);
    } else if (part.Kind == "text") {
        auto& text = object.GetOrAdd<Platform::Text>();
        text.SetStyle(part.Style);
        text.SetText(part.Text);
        // Without a colour in the plan, the component keeps the one it starts with.
        text.Color = part.Color.value_or(text.Color);
        text.Outline = part.Outline;
    } else if (part.Kind == "image") {
        auto& image = object.GetOrAdd<Image>();
        image.Sprite = part.Sprite;
        image.Color = part.Color.value_or(image.Color);
        image.SetFill(part.Fill);
        image.Shine = part.Shine;
    }
    if (part.Masks) object.GetOrAdd<Mask>().Fade = part.Fade;
    // Tests whether there is a value, so an alpha of 0 is set too. Gray shares the same group.
    if (part.Alpha) object.GetOrAdd<VisibilityGroup>().Alpha = *part.Alpha;
    if (part.Gray) object.GetOrAdd<VisibilityGroup>().Gray = true;
    if (!part.Clicks.empty()) object.Get<Button>()->Calls = part.Clicks;
    if (!part.Active) object.SetActive(false);
}

// The nearest object of that name counts, but nothing outside of the template.
void Plan::Find(PlannedPart::Reference& reference, Object& from, const Site& site) {
    for (auto& name : reference.Names) {
        auto target = from.Nearest(name);
        auto own = std::ranges::find(site.Objects, target.Get());
        // Stores positions and not pointers, so that the result also serves the copies built
        // later.
        if (target && own != site.Objects.end())
            reference.Targets.push_back(size_t(own - site.Objects.begin()));
        else
            errors.Add(reference.At, Format("there is no object \"{0}\"", name));
    }
}

// Of a copy of some part, what lies outside is looked for where the copy goes.
std::vector<Object*> Plan::Resolve(const PlannedPart::Reference& reference, const Site& site) const {
    std::vector<Object*> targets;
    for (size_t target : reference.Targets) {
        auto* object = site.At(target);
        targets.push_back(object ? object : site.Parent.Nearest(parts[target].Name).Get());
    }
    // Leaves out what was not found, so the result can be shorter than the list of names.
    std::erase(targets, nullptr);
    return targets;
}

void Plan::Connect(PlannedPart& part, Object& object, const Site& site) {
    for (auto& component : part.Components)
        for (auto& link : component.Links) {
            if (!found) Find(link, object, site);
            // One missing name leaves the whole reference unset, in this copy and in later ones.
            if (link.Targets.size() != link.Names.size()) continue;         // reported
            try {
                link.Field->Point(*component.Type->On(object), Resolve(link, site));
            } catch (const std::exception& error) {
                errors.Add(link.At, Format("<{0}> {1}: {2}", component.Type->Name, link.Field->Name, error.what()));
            }
        }
    for (auto& clip : part.Clips) {
        if (!found) Find(clip.Part, object, site);
        auto targets = Resolve(clip.Part, site);
        // A clip whose named part is not found is not added.
        if (targets.size() != clip.Part.Names.size()) continue;
        auto& target = targets.empty() ? object : *targets[0];
        // Only reports: the clip is still added, and its other tracks work.
        for (auto& track : clip.Clip->Tracks)
            if (track.Of && !track.Of->On(target))
                errors.Add(clip.Part.At, Format("<clip> {0}: '{1}' has no {2}.", track.Name, target.Name, track.Of->Name));
        // The animator is that of the part with the clip, even when the clip moves another object;
        // AddComponents has seen to it that there is one.
        object.Get<Animator>()->Add(clip.Clip, target);
    }
    if (part.Show) {
        // When only a lower part is built, the animator may lie outside of the copy and is looked
        // for above the place where the copy goes. If there is none, the object gets no condition.
        auto* above = site.At(part.ShownBy);
        auto animator = above ? above->Get<Animator>() : site.Parent.InParents<Animator>(true);
        if (animator) animator->ShowWhile(*part.Show, object);
    }
}

}
