#pragma once

#include "platform/database/database.h"
#include "platform/settings/settings.h"
#include "scripting/shareddata.h"
#include "tests/support/installeddata.h"

/// The rules database as the build makes it.
class InstalledRules {
public:
    void giveTo(clsSharedData &data) const
    {
        data.sDatabaseName = m_file;
        data.sDatabasePass = m_password;
    }

    /// The answers to a query for one column.
    QStringList column(const QString &sql, const QVariantList &values = {}) const
    {
        QStringList answers;
        for (const Row &row : Database(m_file, m_password).query(sql, values))
            answers += row.value(0).toString();
        return answers;
    }

private:
    InstalledData m_installed;
    QString m_file = m_installed.paths.glbScriptsDbPath;
    QString m_password = secret(QStringLiteral("DatabasePassword"));
};
