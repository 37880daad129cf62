#pragma once

#include <QMap>
#include <QString>

// A file of settings, in UTF-8. Users edit it by hand, too:
//
//     ; a comment
//     [section]
//     key=text
//     other=" a text that needs quotation marks is written as in JSON\r"
//
// QSettings cannot keep it: on a full disk it puts a part of the new file in the old one's place, and reports success.

/// Texts by section and key, both in lower case.
using IniSections = QMap<QString, QMap<QString, QString>>;

/// Passes over the lines that it does not understand.
IniSections readIni(const QByteArray &content);

QByteArray iniContent(const IniSections &sections);
