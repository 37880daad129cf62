# Writes a header that lists the fields of each record in the headers that it is given, so that tests can read and print
# them by name. A field stands on a line of its own, four blanks deep.

BEGIN { print "#pragma once\n\ntemplate <class Record> struct Fields;\n" }

{ sub(/ *\/\/.*/, "") }

FNR == 1 { print "#include \"" FILENAME "\"" }

/^(struct|class) [A-Za-z]+/ { record = $2; head = "" }

record != "" && head !~ /\{/ {
    head = head " " $0
    if (head !~ /\{/) next
    list = "\ntemplate <> struct Fields<" record "> {\n    static void visit(auto &record, auto &&visitor)\n    {\n"
    bases = head ~ /:/ ? head : ""
    gsub(/.*:|public |QObject|[,{};]/, " ", bases)
    count = split(bases, names, " ")
    for (i = 1; i <= count; ++i) list = list "        Fields<" names[i] ">::visit(record, visitor);\n"
}

record != "" && /(^| )};$/ {
    list = list "    }\n};\n"
    lists = count ? lists list : list lists # a record stands behind those that it is made of
    record = ""
}

record != "" {
    sub(/( = |\{).*;$/, ";")
    if (/^    [A-Za-z][^()]* [&*]?[A-Za-z0-9_]+;$/) {
        name = $NF
        gsub(/[&*;]/, "", name)
        list = list "        visitor(\"" name "\", record." name ");\n"
    }
}

END { printf "%s", lists }
