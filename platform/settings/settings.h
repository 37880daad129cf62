#pragma once

#include "platform/export.h"

#include <QString>
#include <QStringList>

struct Setting {
    QString section;
    QString key;
    QString text;
};

/// The user's own store of one application: section, key, text. Letter case of section and key does not count.
class PLATFORM_EXPORT Settings {
public:
    explicit Settings(const QString &application);

    QString text(const QString &section, const QString &key, const QString &missing = {}) const;

    /// The number the stored text begins with; a comma counts as its point.
    double number(const QString &section, const QString &key, double missing) const;

    // These write the store once, or throw and leave it as it was: PermissionDenied when it cannot be written.

    void setText(const QString &section, const QString &key, const QString &text);
    void setTexts(const QList<Setting> &settings);

    /// Keys that the section does not have are passed by.
    void remove(const QString &section, const QStringList &keys);

private:
    QString m_file;
};

/// A password or key by its name, from the user's store, else from the installed key file. Never shown, logged or
/// handed to a script. Empty when missing: whoever needs it then refuses to go on.
PLATFORM_EXPORT QString secret(const QString &name);
