#include "platform/components/components.h"

#include "platform/windows/windows.h"

#include <QHash>

namespace {

using Registry = QHash<QString, std::function<Component *()>>;

Registry &registry()
{
    static Registry classes;
    return classes;
}

}

void ReleaseComponent::operator()(Component *component) const
{
    // First the signals: the closing window would still report to a host that has let go.
    component->disconnect();
    component->closeWindow();
    deleteWhenIdle(component);
}

void registerComponent(const QString &id, const std::function<Component *()> &make)
{
    registry().insert(id, make);
}

void unregisterComponent(const QString &id)
{
    registry().remove(id);
}

Component *makeComponent(const QString &id)
{
    const auto make = registry().value(id);
    return make ? make() : nullptr;
}
