#include "app/common/referencedata.h"

#include "platform/settings/settings.h"

using namespace Qt::StringLiterals;

Database referenceDatabase(const QString &path)
{
    return {path, secret(u"DatabasePassword"_s)};
}

Database savedSurvey(const QString &path)
{
    return {path, secret(u"SurveyPassword"_s)};
}
