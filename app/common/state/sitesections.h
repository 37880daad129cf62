#pragma once

/// Which sections the LOG file lacks.
struct SiteSections {
    bool glbElnkMissing = false;
    bool glbMispPortsMissing = false; // the port prints of the later family: most counts per gateway are then skipped
    bool glbGeoRedMissing = false;
    bool glbCequInCfn = false; // common equipment is printed inside CFN
    bool glbCequMissing = false; // missing or empty
    bool glbSupMissing = false;
    bool glbXpeMissing = false;
    bool glbSupOrXpeMissing = false;
    bool glbCinvIncomplete = false; // no processor line
    bool glbCntSetsMissing = false; // no SETS row
};
