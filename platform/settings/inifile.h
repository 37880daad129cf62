#pragma once

#include <QList>
#include <QString>

/// The content of a file of settings, in UTF-8. Users edit it by hand, too:
///
///     ; a comment
///     [section] # another
///     key=text; and nothing else
///     other=" a text that needs quotation marks is written as in JSON\r"
///
/// Letter case of section and key does not count. Every line that need not change stays as it was written.
///
/// QSettings cannot keep it: on a full disk it puts a part of the new file in the old one's place, and reports success.
class IniFile {
public:
    explicit IniFile(const QByteArray &content);

    QString text(const QString &section, const QString &key, const QString &missing) const;
    void setText(const QString &section, const QString &key, const QString &text);
    void remove(const QString &section, const QString &key);

    QByteArray content() const;

private:
    struct Line {
        QByteArray written;
        QString name = {}; ///< "section\nkey", "section\n" for its heading; empty: no setting
        QString text = {};
    };

    QList<Line> m_lines;
};
