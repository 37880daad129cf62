#pragma once

#include "platform/database/database.h"
#include "platform/files/files.h"
#include "platform/settings/settings.h"
#include "scripting/shareddata.h"

#include <QCoreApplication>
#include <QTemporaryDir>

/// The rules database as the build makes it.
class InstalledRules {
public:
    InstalledRules()
    {
        setFolders(QCoreApplication::applicationDirPath() + QStringLiteral("/../bin"), m_folder.path());
        m_file = installedFile(QStringLiteral("ZVFiles/ZVScripts80.mdb"));
        m_password = secret(QStringLiteral("DatabasePassword"));
    }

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
    QTemporaryDir m_folder;
    QString m_file;
    QString m_password;
};
