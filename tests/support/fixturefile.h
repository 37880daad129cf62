/*
 * Keeps given bytes in a file inside a temporary folder that is removed with the object, so a test
 * can pass on a real path.
 */
#pragma once

#include <QFile>
#include <QTemporaryDir>

/// A file with given bytes that lives as long as the test.
class FixtureFile {
public:
    explicit FixtureFile(const QByteArray &content) { write(content); }

    QString path() const { return m_folder.filePath(QStringLiteral("site.tmp")); }

    // Replaces the earlier content completely, as opening for writing alone truncates the file.
    void write(const QByteArray &content) const
    {
        QFile file(path());
        if (!file.open(QIODevice::WriteOnly) || file.write(content) != content.size())
            qFatal("The fixture cannot be written");
    }

    // Also empty if the file cannot be opened.
    QByteArray content() const
    {
        QFile file(path());
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }

private:
    QTemporaryDir m_folder;
};
