#pragma once

#include "platform/error/error.h"
#include "platform/export.h"

#include <functional>
#include <memory>
#include <QObject>
#include <QString>

/// Base of every class that is created by its identifier.
class PLATFORM_EXPORT Component : public QObject {
    Q_OBJECT
public:
    /// Closes the component's window as its own code does.
    virtual void closeWindow() { }
};

/// Lets go of a component: its signals end at once, its window closes, and it is deleted later. So a host may let go
/// inside the component's own event.
struct PLATFORM_EXPORT ReleaseComponent {
    void operator()(Component *component) const;
};

template <class T> using ComponentPtr = std::unique_ptr<T, ReleaseComponent>;

PLATFORM_EXPORT void registerComponent(const QString &id, const std::function<Component *()> &make);

/// For tests of a missing registration.
PLATFORM_EXPORT void unregisterComponent(const QString &id);

/// A new object of the class with this identifier, or nullptr.
PLATFORM_EXPORT Component *makeComponent(const QString &id);

/// Throws CannotCreateObject for an unknown identifier or another class.
template <class T> ComponentPtr<T> createComponent(const QString &id)
{
    ComponentPtr<Component> made(makeComponent(id));
    auto *wanted = dynamic_cast<T *>(made.get());
    if (!wanted)
        throw Error(Error::CannotCreateObject);
    made.release();
    return ComponentPtr<T>(wanted);
}
