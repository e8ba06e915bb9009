/*
 * Writes down the calls that the rules make to the metrics interface, so that a test can compare
 * them as plain text in the order they came. Calls about currency go through Add, which also keeps
 * their Econ, while the others format their own line. Lines pile up until Take is called, so a
 * test takes them once before the action it is interested in.
 */
#pragma once

#include "core/format.h"
#include "engine/game/metrics.h"

#include <string>
#include <utility>
#include <vector>

// What the rules told the reports, a line each: "+5 gold = 15", "-2 energy = 8", "rune 0 1". Taking the lines empties the list.
class RecordedMetrics : public Qor::Engine::IMetricsTracker {
public:
    std::vector<std::string> Take() { return std::exchange(lines, {}); }

    void TrackEconSource(const Qor::Engine::Currency& currency, int32_t amount, int32_t newBalance,
                         const Qor::Engine::Econ& econ) override {
        Add("+{0} {1} = {2}", amount, currency, newBalance, econ);
    }
    void TrackEconSink(const Qor::Engine::Currency& currency, int32_t amount, int32_t newBalance, const Qor::Engine::Econ& econ) override {
        Add("-{0} {1} = {2}", amount, currency, newBalance, econ);
    }
    void TrackProgressionCore(Qor::Engine::TrackingSource, const std::string&, const Qor::Engine::Advancement& step) override {
        // The step within the level comes first, then the level itself, each followed by its new
        // balance.
        lines.push_back(Qor::Format("level {0} {1} {2} {3}", step.Minor, step.MinorBalance, step.Major, step.MajorBalance));
    }
    void TrackProgressionCard(Qor::Engine::TrackingSource, const std::string&, const Qor::Engine::HeroDataId& kind,
                              const Qor::Engine::Advancement& step, const Qor::Engine::HeroId&, int32_t, int32_t stars) override {
        lines.push_back(Qor::Format("card {0} {1} {2} {3}", kind, step.MinorBalance, step.MajorBalance, stars));
    }
    void TrackProgressionRune(Qor::Engine::TrackingSource, const std::string&, const Qor::Engine::Rune&, int32_t advancement,
                              int32_t balance) override {
        lines.push_back(Qor::Format("rune {0} {1}", advancement, balance));
    }
    void TrackActivity(const std::string& action, const std::string& target) override {
        lines.push_back(Qor::Format("{0} {1}", action, target));
    }

    // Belongs to the latest currency call only, as each one overwrites it. Take leaves it alone.
    Qor::Engine::Econ LastEcon;
private:
    void Add(std::string_view format, int32_t amount, const Qor::Engine::Currency& currency, int32_t newBalance,
             const Qor::Engine::Econ& econ) {
        std::string name = currency.Name;
        // The paid part is named only if there is one: 20 gold with 5 of them paid and a new
        // balance of 35 give "+20 gold (5 paid) = 35".
        if (currency.PaidAmount > 0) name += Qor::Format(" ({0} paid)", currency.PaidAmount);
        lines.push_back(Qor::Format(format, amount, name, newBalance));
        LastEcon = econ;
    }
    std::vector<std::string> lines;
};
