#pragma once

#include <QString>

/// Adds the values of all bytes of a file to a sum. Fails with Overflow beyond 32 bits.
void FileByteSum(qint32 &sum, const QString &path);

/// Every character XORed with the key; twice gives the text back.
QString XorText(QString text, char16_t key);

/// Rewrites a text file as UTF-16 with its characters XORed with the key: as a whole, line ends included, or line by
/// line. The file is replaced in one step or, on a failure, stays as it was.
void XorFile(const QString &path, char16_t key, bool wholeFile);

/// Seals a finished order file in the form the order desk reads: one more line with the sum of all its bytes, then the
/// whole file XORed with the secret "OrderFileKey". After a failure the file is no order and must not be kept.
void sealOrderFile(const QString &path);
