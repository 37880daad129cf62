#!/usr/bin/env python3
"""Writes the regular tables of the reference data from the lists below.

Run it after a change here, then ./test.sh in the project's folder. README.md
says which tables are made here and which are edited by hand.
"""
from pathlib import Path

HERE = Path(__file__).resolve().parent
NULL = None


def write(table, columns, rows):
    lines = ["\t".join(columns)]
    for row in rows:
        lines.append("\t".join(r"\N" if v is NULL else str(v) for v in row))
    (HERE / (table + ".tsv")).write_text("\n".join(lines) + "\n", encoding="utf-8", newline="\n")


def numbers(text):
    """'1-3 7' gives {1, 2, 3, 7}."""
    found = set()
    for part in text.split():
        first, _, last = part.partition("-")
        found.update(range(int(first), int(last or first) + 1))
    return found


# --- Releases -----------------------------------------------------------------

# Target releases with their highest package number. From 26.00 on the later
# family counts from 3: 26.00 is its release 3.0, 27.50 its release 4.5.
TARGETS = {
    "24.00": 339, "25.00": 355, "25.40": 375, "26.00": 389, "27.00": 405, "27.50": 405,
    "28.00": 418, "29.00": 418, "30.00": 420,
}

# Releases offered in the release lists, with their highest package number.
PACKAGE_LISTS = {
    "15.00": 139, "16.00": 149, "17.00": 159, "18.00": 179, "19.00": 199, "20.00": 219,
    "21.00": 249, "22.00": 289, "23.00": 309, "24.00": 339, "25.00": 355, "25.40": 375,
}

# --- Switches -----------------------------------------------------------------

# Module codes by kind of structure: CORE, CORENET, NETWORK, IPECOP, FIB_WM,
# FIB_FM, CAR_WM, CAR_FM, MG_EXPSION, MG_EXPDER, MG_CABINET.
IPE = ["QBIPE100", "QBFBW100", "QBFBF100", "QBCRW100", "QBCRF100"]
STRUCTURES = {
    "core+network": ["QBCOR100", "X", "QBNET100", *IPE, "X", "X", "X"],
    "corenet+network": ["X", "QBCNT100", "QBNET100", *IPE, "X", "X", "X"],
    "corenet": ["X", "QBCNT200", "X", *IPE, "X", "X", "X"],
    "cabinet": ["X"] * 11,
    "call server": ["QBCS0100"] + ["X"] * 7 + ["QBMG0100", "QBMG0110", "QBMC0100"],
    "small core": ["QBCS0200"] + ["X"] * 7 + ["QBMG0200", "QBMG0210", "X"],
    "small": ["X"] * 8 + ["QBMG0200", "QBMG0210", "X"],
}

# Types of the older family: name in the order system, highest release (major) it runs.
OLDER_TYPES = {
    "Z1 - 3/3A": ("KQ-Z3", 26), "RX-4 LV": ("KQ-R4LV", 25), "RX-4 LVE": ("KQ-R4LVE", 25),
    "Z1 - 5": ("KQ-Z5", 26), "RX-4 MV": ("KQ-R4MV", 25), "Z1 - 6": ("KQ-Z6", 99),
    "RX-4 GV": ("KQ-R4GV", 25), "Z1 - 7": ("KQ-Z7", 99), "RX-4 PV": ("KQ-R4PV", 25),
    "Z1 - 8": ("KQ-Z8", 99), "Z1 - 8C": ("KQ-Z8C", 99),
    "Vela 2": ("KQ-V2", 26), "Vela 2E": ("KQ-V2E", 26), "Z1 - 2C": ("KQ-Z2C", 99),
    "Z1 - 2C Cabinet": ("KQ-Z2CCAB", 99), "Z1 - 2C Chassis": ("KQ-Z2CCHA", 99),
}
# Types of the later family: name in the order system, lowest release.
LATER_TYPES = {
    "QN 6000E": ("KQ-QNE", 26), "QN 6000S": ("KQ-QNS", 26),
    "BG3500B": ("KQ-BG35B", 24), "BG3500TS": ("KQ-BG35TS", 26),
}

# One line for each generic:
#  size, CPU, CPU part number, loop limit, package that names the type,
#  older family: type shown ("" = settled while loading), further type names, structure
#  later family: type shown, structure
GENERICS = {
    10: (2, "N/A", "QBCA10AA", 32, 294, ("", ["Z1 - 3/3A", "RX-4 LV", "RX-4 LVE"], "corenet"), None),
    11: (2, "N/A", "QBCA11AA", "X", 295, ("", ["Z1 - 5", "Z1 - 6", "RX-4 GV"], "corenet+network"), None),
    12: (2, "N/A", "QBCA12AA", 160, 297, ("", ["Z1 - 7", "RX-4 PV"], "corenet+network"), None),
    13: (2, "N/A", "QBCA13AA", 16, 295, ("", ["Z1 - 5", "RX-4 MV"], "corenet"), None),
    14: (1, "N/A", "QBCA14AA", 40, 293, ("Vela 2", ["Vela 2E"], "cabinet"), None),
    15: (2, "TOLK", "QBCA15AA", 32, 294, ("Z1 - 3/3A", [], "corenet"), None),
    20: (2, "68030", "QBCA20AA", 160, 297, ("Z1 - 7", [], "corenet+network"), None),
    21: (1, "N/A", "QBCA21AA", 40, 293, ("Z1 - 2C", ["Z1 - 2C Cabinet", "Z1 - 2C Chassis"], "cabinet"),
         ("QN 6000S", "small")),
    25: (2, "68030", "QBCA25AA", "X", 296, ("Z1 - 6", [], "corenet+network"), None),
    27: (2, "TOLKI", "QBCA27AA", "X", 298, ("Z1 - 8", ["Z1 - 8C"], "core+network"), None),
    28: (2, "TOLKV", "QBCA28AA", "X", 298, ("Z1 - 8", ["Z1 - 8C"], "core+network"), ("QN 6000E", "call server")),
    35: (2, "HX40", "QBCA35AA", "X", 298, ("Z1 - 8", ["Z1 - 8C"], "core+network"), ("QN 6000E", "call server")),
    40: (2, "HX50", "QBCA40AA", "X", 387, None, ("QN 6000E", "call server")),
    41: (2, "HX60", "QBCA41AA", "X", 387, None, ("QN 6000E", "call server")),
    42: (1, "N/A", "QBCA42AA", 40, 386, None, ("QN 6000S", "small")),
    43: (1, "N/A", "QBCA43AA", 40, 386, None, ("QN 6000S", "small core")),
}
LARGEST_MODEL = "Z1 - 8"


def type_names(system_type):
    """Shown names for release below 26, 26, above 26; then the order names."""
    if system_type in OLDER_TYPES:
        order_name, last = OLDER_TYPES[system_type]
        runs = [True, last >= 26, last > 26]
    else:
        order_name, first = LATER_TYPES[system_type]
        runs = [first < 26, True, True]
    return [system_type if r else "N/A" for r in runs] + [order_name if r else "N/A" for r in runs]


def switches():
    generic, definition, structure, ld22, features = [], [], [], [], []

    def defined(version, model, size, flags, system_type, modules):
        kind = (model - 1) * 2 + size
        definition.append([version, model, size, kind, *flags, *type_names(system_type)])
        row = [version, system_type, *STRUCTURES[modules]]
        if row not in structure:
            structure.append(row)

    for version, (size, cpu, part, loops, package, older, later) in GENERICS.items():
        generic.append([version, cpu, part, loops])
        if older:
            shown, names, modules = older
            ld22.append([version, shown or names[0], NULL, "%s CPU" % shown if cpu == "N/A" and shown else cpu])
            if shown:
                for server in (0, 1):
                    defined(version, 1, size, [server, 0, 0], shown, modules)
                    if size == 1 and later:
                        defined(version, 1, size, [server, 1, 0], "BG3500B", "small")
                    else:
                        defined(version, 1, size, [server, 1, 0], shown, modules)
            for name in names:
                defined(version, 1, size, [NULL] * 3, name, modules)
        if later:
            shown, modules = later
            for server in (0, 1):
                for branch in (0, 1):
                    for no_service in ((0, 1) if size == 1 else (0,)):
                        name = shown
                        if size == 1 and branch:
                            name = "BG3500B"
                        elif no_service:
                            name = "BG3500TS"
                        defined(version, 2, size, [server, branch, no_service], name, modules)
        own = [298, 299, 365] if package == 298 else [package]
        for release in TARGETS:
            features.append([version, release, "".join("%d;" % n for n in own)])

    write("ZVMain80/GENERIC", ["VERSION", "CPU", "PART_NUM", "MAXLOOPS"], generic)
    write("ZVMain80/GENERIC_4_Z1_8", ["GENERIC_4_Z1_8"],
          [[v] for v, g in GENERICS.items() if g[5] and g[5][0] == LARGEST_MODEL])
    write("ZVMain80/VERSIONLD22", ["VERSION", "SYSTEM", "OPTION", "CPU"], ld22)
    write("ZVMain80/SYSTEM_DEF",
          ["VERSION", "MODEL", "SYSTEM_SIZE", "SUB_TYPE", "SIGN_SERVER", "BO_FEAT", "ServiceISMIsNull",
           "DISPLAY_SW0", "DISPLAY_SW3", "DISPLAY_SW4",
           "ZVI_SYS_NAME_SW0", "ZVI_SYS_NAME_SW3", "ZVI_SYS_NAME_SW4"], definition)
    write("ZVMain80/PABX_STRUCTURE",
          ["VERSION", "SYSTEM", "CORE", "CORENET", "NETWORK", "IPECOP", "FIB_WM", "FIB_FM", "CAR_WM", "CAR_FM",
           "MG_EXPSION", "MG_EXPDER", "MG_CABINET"], structure)
    write("ZVMain80/SYSTEM_FEATURES", ["VERSION", "RELEASE", "FEATURES"], features)


# --- Packages -----------------------------------------------------------------

LAST_PACKAGE = 420
NAMED = {
    0: "BASIC", 1: "OPTF", 68: "ATVN", 69: "ACDR", 106: "SLP", 122: "COMDT", 131: "SUPP", 240: "WIRE",
    332: "CNUMB", 333: "CNAME", 364: "NMCE", 365: "FNF", 370: "MSMN", 390: "SBO", 404: "GRPRIM", 405: "GRSEC",
    410: "HIGHAV",
}

# Level groups: packages, levels that carry them below release 26 and from 26 on.
# Levels 3 and 4 (5 and 6) form one branch below 26; 3 and 4 are the branches from 26 on.
GROUPS = [
    (numbers("0-99 120-159 293-299 330-339 365 386-387"), "1234567", "12345"),
    (numbers("100-119 160-199 340-355 366-375"), "234567", "2345"),
    (numbers("200-229"), "347", "35"),
    (numbers("230-249 376-385"), "47", "35"),
    (numbers("250-279 356-364"), "567", "45"),
    (numbers("280-292 388-420"), "67", "45"),
    (numbers("300-329"), "7", "5"),
]
LEVEL_NAMES = {
    False: ["Basic", "Standard", "Contact Centre", "Contact Centre Plus", "Networking", "Networking Plus", "Complete"],
    True: ["Basic", "Standard", "Contact Centre", "Networking", "Complete"],
}

# Chosen one by one, whatever the service level; the sites add to them.
OPTIONAL = numbers("18 126 248 285 292")
DEFENCE = numbers("68 69 106")              # software of defence networks
UK_ONLY = 190
SUPPLEMENTARY = 131                         # optional in region NA, in every level elsewhere
RETIRED = {47: "26.00", 83: "26.00", 152: "27.00", 203: "28.00", 261: "30.00"}
LARGE_ONLY = numbers("320-324")
NOT_IN_REGION = {
    "NA": numbers("314"), "CALA": numbers("312"), "EUROPE": numbers("310 311"), "U.K. - JW": numbers("310 311"),
    "JAPAN": numbers("313"), "ASIA-PAC.": numbers("313"), "DSN-NA": numbers("314"), "DSN-INTER": numbers("310 311"),
}


def package_name(number):
    return NAMED.get(number, "PK%03d" % number)


def is_later(release):
    return release >= "26"


def levels(number, release, last, system, country):
    """The service levels that carry a package, as digits."""
    if number > last or number in OPTIONAL or number in NOT_IN_REGION[country]:
        return ""
    if number in DEFENCE or (number == UK_ONLY and country != "U.K. - JW"):
        return ""
    if number == SUPPLEMENTARY and country in ("NA", "DSN-NA"):
        return ""
    if number in LARGE_ONLY and system == "VEL2":
        return ""
    for group, below, above in GROUPS:
        if number in group:
            return above if is_later(release) else below
    return ""


def packages():
    rows = []
    for release, last in TARGETS.items():
        # The package grid of the "major.00" releases below 26 has 400 cells.
        end = 399 if release in ("24.00", "25.00") else LAST_PACKAGE
        for system in ("VEL2", "LARGE"):
            for country in NOT_IN_REGION:
                for number in range(end + 1):
                    retired = release >= RETIRED.get(number, "99")
                    carried = "" if retired else levels(number, release, last, system, country)
                    rows.append([release, system, country, number, package_name(number), "RETIRED" if retired else ""]
                                + ["YES" if str(k) in carried else "" for k in range(1, 8)])
    write("ZVMain80/FEATURES_SETS",
          ["RELEASE", "TYPE", "COUNTRY", "PKG_NO", "MNE", "STATUS"] + ["LEVEL%d" % k for k in range(1, 8)], rows)

    rows = []
    for release in TARGETS:
        names = LEVEL_NAMES[is_later(release)]
        carries = [{g for g, (_, below, above) in enumerate(GROUPS) if str(k + 1) in (above if is_later(release) else below)}
                   for k in range(len(names))]
        for k, name in enumerate(names):
            # The level itself, those above it, then the others as downgrades.
            above = [j for j in range(len(names)) if j != k and carries[j] > carries[k]]
            others = [j for j in reversed(range(len(names))) if j != k and j not in above]
            rows.append([release, k + 1, name, "".join("%d;" % (j + 1) for j in [k, *above, *others])])
    write("ZVMain80/FEAT_LEVEL", ["RELEASE", "SERVICE", "SERVICE_NAME", "CHILDREN"], rows)

    sites = [line.split("\t")[:2] for line in
             (HERE / "ZVMain80/CTRY_SITE.tsv").read_text(encoding="utf-8").splitlines()[1:]]
    rows = []
    for release in TARGETS:
        for system in ("VEL2", "LARGE"):
            for site, region in sites + [["DSN-NA", "DSN-NA"], ["DSN-INTER", "DSN-INTER"]]:
                optional = set(OPTIONAL)
                exception = set() if region == "U.K. - JW" else {UK_ONLY}
                if region in ("NA", "DSN-NA"):
                    optional.add(SUPPLEMENTARY)
                if region.startswith("DSN"):
                    optional |= DEFENCE
                else:
                    exception |= DEFENCE
                rows.append([release, system, site] + ["".join("%d;" % n for n in sorted(s)) for s in (optional, exception)])
    write("ZVMain80/PKG_OPTION_EXCEPTION", ["RELEASE", "TYPE", "SITE", "OPTION_PKG", "EXCEPTION_PKG"], rows)

    # Software stream 08 prints names only; its releases end at 17.
    rows = [[package_name(n), n] for n in range(PACKAGE_LISTS["17.00"] + 1)]
    write("ZVMain80/MULTI_MNE_PKG_X08", ["PKG_MNE", "PKG_NUMBER"], rows + [["COM DT", 122], ["SUPP2", 131]])


def release_lists():
    columns = {"RLS" + r.replace(".", "_"): [package_name(n) for n in range(last + 1)] + ["END"]
               for r, last in PACKAGE_LISTS.items()}
    length = max(map(len, columns.values()))
    rows = list(zip(*[names + [NULL] * (length - len(names)) for names in columns.values()]))
    schema = ["-- Package lists of the releases, file ZvRelease.mdb (not encrypted).",
              "-- Made by build.py. Row n (from 0) is package n; a list ends at END."]
    for table in ("ALL_RELEASES", "ALL_RELEASES_BK"):
        write("ZvRelease/" + table, list(columns), rows)
        schema += ["", "CREATE TABLE %s (" % table, ",\n".join('  "%s"  TEXT' % c for c in columns), ");"]
    (HERE / "ZvRelease/schema.sql").write_text("\n".join(schema) + "\n", encoding="utf-8", newline="\n")

    for name, packages_ in columns.items():
        text("Releases/" + name[3:] + ".txt", packages_)
    for major in (15, 16):
        # Package, memory words, data records.
        text("capacity.%d" % major, ["%d %d %d" % (n, 200 + 37 * n % 1900, n * (major - 12) % 48)
                                     for n in range(PACKAGE_LISTS["%d.00" % major] + 1)])


def text(name, lines):
    """Config files end every line with CR LF: the program takes no lone LF as a line end."""
    (HERE / "Config" / name).write_bytes("".join(line + "\r\n" for line in lines).encode("cp1252"))


# --- Cards --------------------------------------------------------------------

# Part code; description; card type and ports (as a port card); mnemonic and
# slots taken (as a peripheral card). "-" where it does not apply.
CARDS = """
QBDL01AA | Digital line card              | DIGITAL 16  | DLC 1
QBDL16AA | Digital line card, series 16   | DIGITAL 16  | DLC16 1
QBAL01AA | Analogue line card             | ANALOG 16   | ALC 1
QBAL16AA | Analogue line card, series 16  | ANALOG 16   | ALC16 1
QBWL01AA | DECT line card                 | DECT 32     | DECT 2
QBWL02AA | CT2 line card                  | CT2 16      | CT2 2
QBMT01AA | Message gateway card           | MGATE 24    | MGATE 1
QBVQ01AA | VQT ISDN trunk card            | VQTTRUNK 30 | VQT 1
QBMG01AA | Media gateway card             | VQTTRUNK 24 | MGCD 1
QBVX01AA | Announcement platform card     | -           | VOXAN 1
QBIP32AA | IP line card                   | -           | IPL 1
QBUT01AA | Universal trunk card           | -           | XUT 1
QBXW02AA | Wide trunk card                | -           | WTC 2
QBDB96AA | DSP board                      | -           | DSPB 1
QBNA01AA | Network access card            | -           | NAC 1
QBNA02AA | Network access card, slot 9    | -           | NAC9 1
QBTR01AA | Analogue trunk card            | -           | TRK01 1
QBTR02AA | Tie trunk card                 | -           | TRK02 1
QBTR03AA | Paging trunk card              | -           | TRK03 1
QBTR04AA | Recorded announcement card     | -           | TRK04 1
QBTR05AA | Music trunk card               | -           | TRK05 1
QBTR06AA | Direct dialling trunk card     | -           | TRK06 1
QBTR07AA | Emergency trunk card           | -           | TRK07 1
QBTR08AA | Tone receiver card             | -           | TRK08 1
QBTR09AA | Conference card                | -           | TRK09 1
QBTR10AA | Clock controller card          | -           | TRK10 1
QBTR11AA | Basic rate trunk card          | -           | TRK11 1
QBTR12AA | Signalling converter card      | -           | TRK12 1
QBTR13AA | Radio trunk card               | -           | TRK13 1
QBTR14AA | Long line trunk card           | -           | TRK14 1
QBDL48xx | Digital line card, 48 ports    | -           | -
QBDM01AA | Voice mail card                | -           | -
QBDM02AA | Voice mail card, enhanced      | -           | -
QBMR99AA | Unidentified gateway card      | -           | -
QBSS01AA | SSC processor card             | -           | -
QBMS01AA | MSC processor card             | -           | -
QBCP01AA | Call processor card            | -           | -
QBCP15AA | Call processor card, series 15 | -           | -
QBCP16AA | System utility, series 16      | -           | -
QBCO01AA | Core processor                 | -           | -
QBSU01AA | System utility card            | -           | -
QBCD01AA | Core disk unit                 | -           | -
QBCS01AA | Call server processor card     | -           | -
QBUC01AA | Disk and CD unit               | -           | -
QBSL01AA | Superloop network card         | -           | -
QBXN01AA | Superloop network card, series 1 | -         | -
QBPC04AA | Peripheral controller, 4 loops | -           | -
QBPC02AA | Peripheral controller, 2 loops | -           | -
QBXP01AA | Peripheral controller, series 1 | -          | -
QBXC01AA | Network and peripheral controller | -        | -
QBCT01AA | Conference and tone card       | -           | -
QBMI01AA | MISP card                      | -           | -
QBPA01AA | PRI trunk card, single         | -           | -
QBPA02AA | PRI trunk card, dual           | -           | -
QBPB01AA | PRI2 trunk card, single        | -           | -
QBPB02AA | PRI2 trunk card, dual          | -           | -
QBDA01AA | DTI trunk card                 | -           | -
QBDE01AA | DTI2 trunk card                | -           | -
QBSD01AA | Serial data link card          | -           | -
QBSD02AA | Serial data link card, 4 ports | -           | -
QBDC01AA | D-channel board, type A        | -           | -
QBDC01AB | D-channel board, type B        | -           | -
QBTM01AA | Trunk and D-channel card       | -           | -
QBFR01AA | Fibre ring card                | -           | -
QBGC01AA | Gateway controller             | -           | -
QBGC02AA | Gateway controller, extended   | -           | -
QBGC90AA | Gateway controller, first series | -         | -
QBGU01AA | Gateway utility card           | -           | -
QBPS01AA | Gateway power supply           | -           | -
QBPS02AA | Gateway power supply, spare    | -           | -
QBMX01AA | Extended gateway card          | -           | -
QBTK01AA | Server card                    | -           | -
QBTK01AA-SS | Server card, signalling server | -         | -
QBCS01AA-CS | Call server in a gateway    | -           | -
"""

# Card text of a slot; 0 for core and network modules, 1 for the others; codes offered in its place.
CHOICES = """
SUPL       0 QBSL01AA QBXN01AA
SUPC       0 QBSL01AA QBXN01AA
SUPF       0 QBSL01AA QBXN01AA QBXC01AA
MISP       0 QBMI01AA
XCT        0 QBCT01AA
TDS        0 QBCT01AA
CONF       0 QBCT01AA
QBCT01     0 QBCT01AA
DTI        0 QBDA01AA
DTI2       0 QBDE01AA
PRI        0 QBPA01AA QBPA02AA
PRI2       0 QBPB01AA QBPB02AA
PR30       0 QBPB01AA QBPB02AA
PRIMSDL    0 QBPA01AA QBPA02AA
PRI2MSDL   0 QBPB01AA QBPB02AA
PR30MSDL   0 QBPB01AA QBPB02AA
ENET       0 QBXN01AA
REM        0 QBXN01AA
DDCS       0 QBDA01AA
JDMI       0 QBDA01AA
PCM        0 QBDE01AA
D2LI       0 QBDE01AA
QBSD01AA   0 QBSD01AA QBSD02AA
UNEQUIPPED 0 QBSL01AA QBMI01AA QBCT01AA QBDA01AA QBPA01AA QBPB01AA QBSD01AA
W_F_Anal   1 QBAL01AA QBAL16AA
W_F_Digi   1 QBDL01AA QBDL16AA
SDI/DCH    1 QBSD01AA
DMAIL      1 QBDM01AA QBDM02AA
"""


def cards():
    ports, described = [], []
    peripheral = [["VOCALA", "VOCALANE", 2, "VOCALANE"]]
    for line in CARDS.strip().splitlines():
        code, name, port, ipe = [cell.strip() for cell in line.split("|")]
        described.append([code, name])
        if port != "-":
            kind, count = port.split()
            ports.append([code[:6], count, kind])
        if ipe != "-":
            mnemonic, slots = ipe.split()
            peripheral.append([code[:6], mnemonic, slots, name])
    write("ZVMain80/UNUSED_PORT_CARDS", ["CARD_MNE", "PORT_CAPACITY", "CARD_TYPE"], ports)
    write("ZVMain80/IPE_CARDS", ["CARD_ID", "MNEMONIC", "SLOT_USED", "CARD_NAME"], peripheral)
    write("ZVQBEngCode/IPE_CARD_DESCRIPTION", ["ENG_CODE", "DESCRIPTION"], described)
    choices = [line.split() for line in CHOICES.strip().splitlines()]
    write("ZVMain80/CROSSREF_MNE_ENGCODE", ["ZV_MNE", "IPE_shelf", "Eng_Code"],
          [[c[0], c[1], "".join(code + ";" for code in c[2:])] for c in choices])


# --- Licence limits -----------------------------------------------------------

# Default quantity (large, small); limit by system type: LARGE, VELA2C, BG3500B,
# BG3500TS; release from which there is no limit of its own ("" = always one).
LICENCES = """
ACD AGENTS                   | 32767 2500 | 20000 1000  400 1000 |
ANALOGUE TELEPHONES          | 32767 2500 | 30000 1500  700 1500 |
DIGITAL TELEPHONES           | 32767 2500 | 30000 1500  700 1500 |
WIRELESS TELEPHONES          |  1024 1024 | 15000 1000  400 1000 |
DECT USERS                   |  1024 1024 | 15000 1000  400 1000 |
RAN CON                      |     0    0 |  2000   64   32   64 |
MUS CON                      |     0    0 |  2000   64   32   64 |
VQT ISDN TRUNKS              |     0    0 |  3840  192   96  192 |
INTERNET TELEPHONES          |     0    0 | 30000 1000  400 1000 |
IP USERS                     |     0    0 | 30000 1000  400 1000 |
BRAND                        |     0    0 |     9    9    9    9 |
CLASS TELEPHONES             | 32767 2500 | 30000 1500  700 1500 |
LTID                         |     0    0 | 32000 2500 1000 2500 |
TMDI_                        |     0    0 |   255   16    8   16 |
SURVIVABILITY                |     0    0 |   255    4    1    4 |
AST                          |     0    0 | 30000 2500  700 2500 | 28.00
TNS                          | 32500 2500 | 32500 2500 1000 2500 |
WIRELESS VISITORS            |     0    0 | 15000 1000  400 1000 |
DECT VISITOR USER            |     0    0 | 15000 1000  400 1000 |
PCA                          |     0    0 | 30000 1000  400 1000 | 29.00
IP PEER H.323 TRUNKS         |     0    0 |  3840  192   96  192 |
H.323 ACCESS PORTS           |     0    0 |  3840  192   96  192 |
SIP ACCESS PORTS             |     0    0 |  3840  192   96  192 |
BASIC IP USERS               |     0    0 | 30000 1000  400 1000 |
ANALOGUE TELEPHONES TOTAL    | 32767 2500 | 32000 2500 1000 2500 |
DIGITAL TELEPHONES TOTAL     | 32767 2500 | 32000 2500 1000 2500 |
CLASS TELEPHONES TOTAL       | 32767 2500 | 32000 2500 1000 2500 |
SIP CONVERGED DESKTOPS       |     0    0 | 30000 1000  400 1000 | 29.00
SIP CTI TR87                 |     0    0 | 30000 1000  400 1000 | 29.00
TEMPORARY IP USERS           |     0    0 | 30000 1000  400 1000 |
MOBILE EXTENSIONS            |     0    0 | 30000 1000  400 1000 |
TELEPHONY SERVICES           |     0    0 | 30000 1000  400 1000 |
CONVERGED MOBILE USERS       |     0    0 | 30000 1000  400 1000 |
HALVEX SIP LINES             |     0    0 | 30000 1000  400 1000 |
THIRD PARTY SIP LINES        |     0    0 | 30000 1000  400 1000 |
TRADITIONAL TELEPHONES       |     0    0 | 32000 2500 1000 2500 |
TRADITIONAL TELEPHONES TOTAL |     0    0 | 32767 2500 1000 2500 |
"""


def licence_limits():
    rows = []
    for release in TARGETS:
        for line in LICENCES.strip().splitlines():
            name, default, limits, open_from = [cell.strip() for cell in line.split("|")]
            for k, (system, limit) in enumerate(zip(("LARGE", "VELA2C", "BG3500B", "BG3500TS"), limits.split())):
                rows.append([release, system, name.replace("_", " "),
                             "N/A" if open_from and release >= open_from else limit, default.split()[min(k, 1)]])
    write("ZVScripts80/ISM_DEFAULT",
          ["TARGET_RELEASE", "TARGET_SYSTEM_TYPE", "ISM_NAME", "MAX_LIMIT", "DFLT_VALUE"], rows)


if __name__ == "__main__":
    switches()
    packages()
    release_lists()
    cards()
    licence_limits()
