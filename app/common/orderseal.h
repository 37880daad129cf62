#pragma once

#include <QString>

/// Seals a finished order file in the form the order desk reads: one more line with the sum of all its bytes, then
/// every character, line ends included, XORed with the secret "OrderFileKey" and written as UTF-16. The file is
/// replaced in one step or, on a failure, stays as it was.
void sealOrderFile(const QString &path);
