#pragma once

#include "app/common/state/connectionstate.h"

#include <QStringList>

// The address book: a header line, then a line for each entry. An entry is known by its kind of line and its name
// without the blanks around it. Every change writes a whole new file, which only its owner may read.

inline constexpr QStringView BookmarkFileName = u"ZVBookmark61.CFG";

struct tBookmark {
    QString sName;
    tConnection connection;
    tSerialSettings serial; // of modem and direct lines
    bool hasLostPasswords = false; // they were stored with another key, and are empty now
};

/// Passwords as the file holds them. Both fail without a key from 128 to 255: nothing is ever stored in the clear.
QString XorScrambleText(const QString &text, const QString &key);
QString XorUnscrambleText(const QString &text, const QString &key);

/// Why the file cannot hold an entry, as the user reads it; empty when it can.
QString faultOfBookmark(const tBookmark &entry);

/// The names of one kind, sorted. Fails when the file is missing, empty or damaged.
QStringList bookmarkNames(const QString &file, int kind);

/// The first entry of that name, with its passwords in the clear. ReadPastEnd when there is none.
tBookmark readBookmark(const QString &file, int kind, const QString &name);

/// Notes which key the entries' passwords were stored with, as far as that is new to this user. The file cannot tell,
/// so without a note they pass for those of the key in use.
void noteBookmarkKeys(const QString &file);

bool BookmarkFileHasRloginEntry(const QString &file);

/// Adds an entry at the end. Those of its kind with one of the given names go in the same step.
void AppendBookmarkEntry(const QString &file, const tBookmark &entry, const QStringList &replacedNames = {});

/// Removes every entry of that name and kind, or tells the user that there is none.
void removeFromBookmarkFile(const QString &file, const QString &name, int kind);

/// Makes an address book without entries, from the template if there is one.
void resetBookmarkFile(const QString &file, const QString &templateFile);

/// Tells the user that the file is missing or damaged and resets it. What it held stays in a dated copy beside it.
/// False: that failed, and the file is as it was.
bool RecoverBookmarkFile(const QString &file, const QString &templateFile);

/// Takes over the entries of an address book of version 5.3, unless the new one has some of its own. False: the old
/// file is empty.
bool ConvertOldBookmarkFile(const QString &oldFile, const QString &newFile);

/// Whether the folder holds an address book. If not, the user is told why.
bool IsAddressBookAvailable(const QString &folder);
