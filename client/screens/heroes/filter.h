#pragma once

#include "client/fwd.h"
#include "platform/scene/component.h"
#include "platform/scene/object.h"
#include "platform/scene/signal.h"

namespace Qor::Client {

// A panel that decides what a list shows. What it does to a list is the list's affair: it only tells that something has changed.
class Filter : public Platform::Component {
public:
    Platform::Ref<Platform::Button> ResetButton;
    Platform::Signal<> onChange;
    Platform::Signal<Filter&> onChangeFilter;                               // after it
    virtual bool NoFilter() const = 0;                                      // everything passes
    virtual void SelectDefaults() { ResetFilter(); }
    void ResetFilter();                                                     // everything passes, and that is kept
    void LoadFilters();                                                     // as kept; every login begins without a filter
    void OnEnable() override;
    void OnDisable() override { Owner().SetActive(false); }                 // left with its page, it is closed when that is shown again
protected:
    virtual void ResetFilterData() = 0;
    virtual void LoadFilterData() = 0;                                      // what this player has chosen, or as after a reset
    virtual void SaveFilters() = 0;
    virtual void RefreshInternal() = 0;                                     // the panel's widgets show the settings, and don't tell of it
    void OnFilterDataChange();                                              // after every change of a setting
    Client::MetaClient& Meta() const;                                       // keeps the settings
private:
    void Refresh();
    void Tell();
    bool filterInitialized = false;
};

}
