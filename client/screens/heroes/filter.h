#pragma once

#include "client/fwd.h"
#include "platform/scene/component.h"
#include "platform/scene/signal.h"

namespace Qor::Client {

// A panel of toggles that decides what a list shows.
class Filter : public Platform::Component {
public:
    Platform::Signal<> onChange;
    Platform::Signal<Filter&> onChangeFilter;
    void SelectDefaults();
    void ResetFilter();                                                     // cleared
    void LoadFilters();                                                     // as stored
    virtual void SaveFilters();
    virtual void LoadFilterData();
    virtual void ResetFilterData();
    virtual void RefreshInternal();
    virtual bool NoFilter() const;
};

}
