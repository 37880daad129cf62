#pragma once

#include "platform/export.h"

#include <QString>

/// The user's own store of one application: section, key, text. Letter case of section and key does not count.
class PLATFORM_EXPORT Settings {
public:
    explicit Settings(const QString &application);

    QString text(const QString &section, const QString &key, const QString &missing = {}) const;

    /// The number the stored text begins with; a comma counts as its point.
    double number(const QString &section, const QString &key, double missing) const;

    /// Throws PermissionDenied when the store cannot be written.
    void setText(const QString &section, const QString &key, const QString &value);

    /// The same. Does nothing when there is no such key.
    void remove(const QString &section, const QString &key);

private:
    QString m_file;
};

/// A password or key by its name, from the user's store, else from the installed key file. Never shown, logged or
/// handed to a script. Empty when missing: whoever needs it then refuses to go on.
PLATFORM_EXPORT QString secret(const QString &name);
