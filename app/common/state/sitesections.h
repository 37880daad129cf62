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

    static void members(auto &self, auto &&visit)
    {
        visit("glbElnkMissing", self.glbElnkMissing);
        visit("glbMispPortsMissing", self.glbMispPortsMissing);
        visit("glbGeoRedMissing", self.glbGeoRedMissing);
        visit("glbCequInCfn", self.glbCequInCfn);
        visit("glbCequMissing", self.glbCequMissing);
        visit("glbSupMissing", self.glbSupMissing);
        visit("glbXpeMissing", self.glbXpeMissing);
        visit("glbSupOrXpeMissing", self.glbSupOrXpeMissing);
        visit("glbCinvIncomplete", self.glbCinvIncomplete);
        visit("glbCntSetsMissing", self.glbCntSetsMissing);
    }
};
