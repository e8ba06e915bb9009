#include "platform/content/plan.h"

#include "core/log.h"
#include "platform/ui/button.h"

#include <algorithm>

namespace Qor::Platform {

// --- what attributes mean -------------------------------------------------------------------------------------------------

static std::vector<float> ReadNumbers(std::string_view text, std::initializer_list<size_t> counts) {
    std::vector<float> numbers;
    ReadText(text, numbers);
    if (!std::ranges::count(counts, numbers.size())) throw std::invalid_argument(Format("'{0}' has too many or too few numbers.", text));
    return numbers;
}

static float ReadNumber(std::string_view text) { return ReadNumbers(text, {1})[0]; }

// Left top right bottom, or sides and top-and-bottom, or all alike.
static Edges ReadEdges(std::string_view text) {
    auto n = ReadNumbers(text, {1, 2, 4});
    if (n.size() == 4) return {n[0], n[1], n[2], n[3]};
    return {n.front(), n.back(), n.front(), n.back()};
}

static Length ReadLength(std::string_view text) {
    if (text == "auto") return {};
    if (text.ends_with('%')) return Length::Percent(ReadNumber(text.substr(0, text.size() - 1)));
    return ReadNumber(text);
}

static Dock ReadDock(std::string_view text) {
    Dock dock = Dock::None;
    for (auto& word : Words(text)) {
        if (word[0] < 'a' || word[0] > 'z') throw std::invalid_argument(Format("'{0}' is no side.", word));
        word[0] = char(word[0] - 32);
        dock |= ParseMember<Dock>(word);
    }
    return dock;
}

template<class T>
static T Read(std::string_view text) {
    T value{};
    ReadText(text, value);
    return value;
}

struct Attribute {
    std::string_view Name;
    void (*Read)(PlannedPart& part, std::string_view value);
    std::vector<std::string_view> On;                                       // kinds; none: all
    bool IsOn(std::string_view kind) const { return On.empty() || std::ranges::count(On, kind); }
};

static const std::vector<Attribute>& Attributes() {
    using P = PlannedPart&;
    using V = std::string_view;
    static const std::vector<Attribute> attributes{
        {"active", [](P part, V value) { part.Active = Read<bool>(value); }, {}},
        {"layer", [](P part, V value) { part.Layer = ParseMember<Layer>(value); }, {}},
        {"alpha", [](P part, V value) { part.Alpha = ReadNumber(value); }, {}},
        {"mask", [](P part, V value) { part.Masks = Read<bool>(value); }, {}},
        {"w", [](P part, V value) { part.Place.W = ReadLength(value); }, {}},
        {"h", [](P part, V value) { part.Place.H = ReadLength(value); }, {}},
        {"grow", [](P part, V value) { part.Place.Grow = ReadNumber(value); }, {}},
        {"dock", [](P part, V value) { part.Place.Dock = ReadDock(value); }, {}},
        {"inset", [](P part, V value) { part.Place.Inset = ReadEdges(value); }, {}},
        {"back",
         [](P part, V value) {
             auto colors = Read<std::vector<Color>>(value);
             if (colors.empty() || colors.size() > 2) throw std::invalid_argument(Format("'{0}' is not one or two colours.", value));
             part.Panel.push_back([top = colors.front(), bottom = colors.back()](Panel& panel) { panel.Top = top, panel.Bottom = bottom; });
         },
         {}},
        {"border",
         [](P part, V value) {
             auto words = Words(value);
             if (words.empty() || words.size() > 2) throw std::invalid_argument(Format("'{0}' is not a colour and a width.", value));
             auto width = words.size() == 2 ? std::optional(ReadNumber(words[1])) : std::nullopt;
             part.Panel.push_back([color = Color::Parse(words[0]), width](Panel& panel) {
                 panel.Border = color, panel.BorderWidth = width.value_or(panel.BorderWidth);
             });
         },
         {}},
        {"radius",
         [](P part, V value) { part.Panel.push_back([radius = ReadNumber(value)](Panel& panel) { panel.Radius = radius; }); },
         {}},
        {"shadow", [](P part, V value) { part.Panel.push_back([reach = ReadNumber(value)](Panel& panel) { panel.Shadow = reach; }); }, {}},
        {"pad",
         [](P part, V value) { part.Container.push_back([pad = ReadEdges(value)](Container& c) { c.SetPadding(pad); }); },
         {"row", "col", "grid"}},
        {"gap",
         [](P part, V value) { part.Container.push_back([gap = Read<Vec2>(value)](Container& c) { c.SetSpacing(gap); }); },
         {"row", "col", "grid"}},
        {"align",
         [](P part, V value) { part.Container.push_back([align = ReadDock(value)](Container& c) { c.SetAlign(align); }); },
         {"row", "col", "grid"}},
        {"cols",
         [](P part, V value) { part.Container.push_back([count = Read<int32_t>(value)](Container& c) { c.SetColumns(count); }); },
         {"grid"}},
        {"align",
         [](P part, V value) {
             Dock align = ReadDock(value);
             if (!HasAny(align, Dock::Left | Dock::Center | Dock::Right)) align |= Dock::Left;
             if (!HasAny(align, Dock::Top | Dock::Middle | Dock::Bottom)) align |= Dock::Middle;
             part.Style.Align = align;
         },
         {"text"}},
        {"text", [](P part, V value) { part.Text = value; }, {"text"}},
        {"lines", [](P part, V value) { part.Style.Lines = Read<int32_t>(value); }, {"text"}},
        {"font", [](P part, V value) { part.Style.Font = Read<Font>(value); }, {"text"}},
        {"outline", [](P part, V value) { part.Outline = Read<bool>(value); }, {"text"}},
        {"color", [](P part, V value) { part.Color = Color::Parse(value); }, {"text", "image"}},
        {"sprite", [](P part, V value) { part.Sprite = value; }, {"image"}},
    };
    return attributes;
}

// --- reading a draft ------------------------------------------------------------------------------------------------------

Plan::Plan(const Types& types, ContentErrors& errors, const Draft& draft) : types(types), errors(errors) {
    std::function<size_t(const Draft&)> count = [&](const Draft& own) {
        size_t sum = 1;
        for (auto& child : own.Children) sum += count(child);
        return sum;
    };
    parts.reserve(count(draft));                                            // objects keep pointers to their parts
    Add(draft, 0, {});
}

void Plan::Add(const Draft& draft, size_t parent, Inherited inherited) {
    size_t own = parts.size();
    auto& part = parts.emplace_back(PlannedPart{.Plan = this, .Parent = parent, .End = 0, .Name = draft.Name, .Kind = draft.Kind});
    if (draft.Name.find('.') != draft.Name.npos && !keys.insert(draft.Name).second)
        errors.Add(draft.At, Format("the name \"{0}\" is taken in this template", draft.Name));
    AddComponents(part, draft);
    for (auto& clip : draft.Clips) AddClip(part, clip);
    AddSettings(part, draft, inherited);
    for (auto& child : draft.Children) Add(child, own, inherited);
    part.End = parts.size();
}

// Fonts and colours of other elements pass down to the texts that have none but those of every text.
void Plan::AddSettings(PlannedPart& part, const Draft& draft, Inherited& inherited) {
    const std::pair<std::string_view, const Setting**> passed[] = {
        {"font", &inherited.Font}, {"color", &inherited.Color}, {"outline", &inherited.Outline}};
    for (auto& setting : draft.Settings) {
        auto above = std::ranges::find(passed, setting.Name, &std::pair<std::string_view, const Setting**>::first);
        bool isOwn = above == std::end(passed) || draft.Kind == "text" || (draft.Kind == "image" && setting.Name == "color");
        if (isOwn)
            AddSetting(part, setting);
        else
            *above->second = &setting;
    }
    if (draft.Kind != "text") return;
    for (auto [name, above] : passed)
        if (auto* own = draft.Find(name); *above && (!own || own->Source == Setting::From::BareElement)) AddSetting(part, **above);
}

void Plan::AddSetting(PlannedPart& part, const Setting& setting) {
    auto fault = [&](std::string_view text) { errors.Add(setting.At, Format("<{0}> {1}", setting.Element, text)); };
    try {
        if (setting.Name == "show") return AddShow(part, setting);
        if (setting.Name == "text" && setting.Value.starts_with('@')) return AddTextKey(part, setting.Value.substr(1));
        if (setting.Name == "click") {
            auto* button = types.Find(typeid(Button));
            bool isButton = button && std::ranges::any_of(part.Components, [&](auto& own) { return own.Type->DerivesFrom(*button); });
            if (!isButton) return fault("is no button and takes no clicks");
            return part.Clicks.push_back(types.ReadCall(setting.Value));
        }
        for (auto& attribute : Attributes())
            if (attribute.Name == setting.Name && attribute.IsOn(part.Kind)) return attribute.Read(part, setting.Value);
    } catch (const std::exception& error) {
        return fault(Format("{0}=\"{1}\": {2}", setting.Name, setting.Value, error.what()));
    }
    bool onOthers = std::ranges::count(Attributes(), setting.Name, &Attribute::Name) > 0;
    if (setting.Source != Setting::From::Element && onOthers) return;       // styles may say more than an element can use
    std::vector<std::string_view> known{"name", "style", "each", "show", "size", "font", "color", "outline", "text", "click"};
    for (auto& attribute : Attributes())
        if (attribute.IsOn(part.Kind)) known.push_back(attribute.Name);
    fault(Format("has no \"{0}\"{1}", setting.Name, MaybeMeant(setting.Name, known)));
}

// The text comes from the table of the player's language. Until that is there, the last word of the key stands in.
void Plan::AddTextKey(PlannedPart& part, const std::string& key) {
    part.Text = key.substr(key.rfind('.') + 1);                             // npos + 1 is 0
    if (auto* type = types.Find("LocalizationField"))
        part.Components.push_back({type, {type->FindField("localizationKey")->Read(key)}, {}});
}

void Plan::AddShow(PlannedPart& part, const Setting& setting) {
    Animator::Condition condition(setting.Value);
    size_t own = size_t(&part - parts.data());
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
    auto add = [&](auto& self, const ComponentType& type, const std::vector<Setting>& fields, Line line) -> void {
        for (auto* own = &type; own; own = own->Base)
            for (auto& name : own->Needed) {
                auto* needed = types.Find(name);
                auto has = [&](auto& other) { return other.Type->DerivesFrom(*needed); };
                if (!needed)
                    errors.Add(line, Format("<{0}> needs <{1}>, which does not exist", type.Name, name));
                else if (!std::ranges::any_of(part.Components, has) && !std::ranges::any_of(draft.Components, has))
                    self(self, *needed, {}, line);
            }
        auto& component = part.Components.emplace_back(PlannedPart::OwnComponent{&type, {}, {}});
        for (auto& field : fields) {
            auto* known = type.FindField(field.Name);
            if (!known)
                errors.Add(field.At, Format("<{0}> has no \"{1}\"{2}", type.Name, field.Name, MaybeMeant(field.Name, type.FieldNames())));
            else if (known->IsReference)
                component.Links.push_back({{Words(field.Value), field.At, {}}, known});
            else {
                try {
                    component.Fields.push_back(known->Read(field.Value));
                } catch (const std::exception& error) {
                    errors.Add(field.At, Format("<{0}> {1}=\"{2}\": {3}", type.Name, field.Name, field.Value, error.what()));
                }
            }
        }
    };
    for (auto& component : draft.Components) add(add, *component.Type, component.Fields, component.At);
    auto* animator = types.Find(typeid(Animator));
    auto isAnimator = [&](auto& component) { return animator && component.Type->DerivesFrom(*animator); };
    if (!draft.Clips.empty() && animator && !std::ranges::any_of(part.Components, isAnimator)) add(add, *animator, {}, draft.At);
    part.HasAnimator = std::ranges::any_of(part.Components, isAnimator);
}

void Plan::AddClip(PlannedPart& part, const DraftClip& draft) {
    auto clip = std::make_shared<Clip>();
    PlannedPart::Reference target{{}, draft.At, {}};
    auto attempt = [&](const Setting& setting, auto read) {
        try {
            read(setting.Value);
        } catch (const std::exception& error) {
            errors.Add(setting.At, Format("<{0}> {1}=\"{2}\": {3}", setting.Element, setting.Name, setting.Value, error.what()));
        }
    };
    for (auto& setting : draft.Settings)                                    // curves depend on it
        if (setting.Name == "len") attempt(setting, [&](std::string_view value) { clip->Length = ReadNumber(value); });
    for (auto& setting : draft.Settings) {
        attempt(setting, [&](std::string_view value) {
            if (setting.Name == "len") return;
            if (setting.Name == "on")
                clip->On = Words(value);
            else if (setting.Name == "part")
                target.Names = {std::string(value)};
            else if (setting.Name == "loop")
                clip->Loop = Read<bool>(value);
            else
                clip->Tracks.push_back(ReadTrack(setting.Name, ClipCurve(value, clip->Length)));
        });
    }
    if (clip->On.empty()) errors.Add(draft.At, "a clip has no trigger: on=\"...\"");
    if (clip->Loop && clip->Length <= 0) errors.Add(draft.At, "a clip that loops has no length"), clip->Loop = false;
    for (auto& call : draft.Calls) {
        Clip::Call own{clip->Length, {}};
        bool made = false;
        for (auto& setting : call.Settings)
            attempt(setting, [&](std::string_view value) {
                if (setting.Name == "to")
                    own.Make = types.ReadCall(value), made = true;
                else if (setting.Name != "at")
                    throw std::invalid_argument("a call has only \"at\" and \"to\"");
                else if (float second = ReadNumber(value); second > clip->Length)
                    throw std::invalid_argument("the clip ends before");
                else
                    own.Second = second;
            });
        if (made)
            clip->Calls.push_back(std::move(own));
        else if (call.Settings.empty())
            errors.Add(call.At, "a call names nothing: to=\"...\"");
    }
    std::ranges::stable_sort(clip->Calls, {}, &Clip::Call::Second);
    part.Clips.push_back({std::move(clip), std::move(target)});
}

// x, y, scale, alpha and turn, or a number of a component on the part: "RollingNumber.RefreshNumber".
Clip::Track Plan::ReadTrack(const std::string& name, ClipCurve curve) const {
    if (auto pose = PoseSetter(name)) return {name, std::move(curve), std::move(pose)};
    size_t dot = name.find('.');
    auto* type = dot == name.npos ? nullptr : types.Find(std::string_view(name).substr(0, dot));
    auto* own = type ? type->FindCurve(std::string_view(name).substr(dot + 1)) : nullptr;
    if (!own)
        throw std::invalid_argument(
            Format("there is no such curve{0}", MaybeMeant(name, {"x", "y", "scale", "alpha", "turn", "on", "len", "part", "loop"})));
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
        auto& above = i == first ? workshop : *site.At(parts[i].Parent);
        site.Objects.push_back(&above.AddChild(parts[i].Name));
        Dress(parts[i], *site.Objects.back());
    }
    for (size_t i = first; i < parts[first].End; i++) Connect(parts[i], *site.At(i), site);
    found = true;
    auto& root = *site.Objects.front();
    if (&parent != &workshop) root.SetParent(parent);
    return root;
}

void Plan::Dress(const PlannedPart& part, Object& object) {
    object.Lines = &part;
    object.OwnLayer = part.Layer;
    object.SetPlace(part.Place);
    for (auto& component : part.Components) {
        auto& own = object.Attach(component.Type->Make());
        for (auto& set : component.Fields) set(own);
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
        text.Color = part.Color.value_or(text.Color);
        text.Outline = part.Outline;
    } else if (part.Kind == "image") {
        auto& image = object.GetOrAdd<Image>();
        image.Sprite = part.Sprite;
        image.Color = part.Color.value_or(image.Color);
    }
    if (part.Masks) object.GetOrAdd<Mask>();
    if (part.Alpha) object.GetOrAdd<VisibilityGroup>().Alpha = *part.Alpha;
    if (!part.Clicks.empty()) object.Get<Button>()->Calls = part.Clicks;
    if (!part.Active) object.SetActive(false);
}

// The nearest object of that name counts, but nothing outside of the template.
void Plan::Find(PlannedPart::Reference& reference, Object& from, const Site& site) {
    for (auto& name : reference.Names) {
        auto target = from.Nearest(name);
        auto own = std::ranges::find(site.Objects, target.Get());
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
    std::erase(targets, nullptr);
    return targets;
}

void Plan::Connect(PlannedPart& part, Object& object, const Site& site) {
    for (auto& component : part.Components)
        for (auto& link : component.Links) {
            if (!found) Find(link, object, site);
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
        if (targets.size() != clip.Part.Names.size()) continue;
        auto& target = targets.empty() ? object : *targets[0];
        for (auto& track : clip.Clip->Tracks)
            if (track.Of && !track.Of->On(target))
                errors.Add(clip.Part.At, Format("<clip> {0}: '{1}' has no {2}.", track.Name, target.Name, track.Of->Name));
        object.Get<Animator>()->Add(clip.Clip, target);
    }
    if (part.Show) {
        auto* above = site.At(part.ShownBy);
        auto animator = above ? above->Get<Animator>() : site.Parent.InParents<Animator>(true);
        if (animator) animator->ShowWhile(*part.Show, object);
    }
}

}
