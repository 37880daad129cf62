# Writes a header that lists the fields of each record in the headers that it is given, so that tests can read and print
# them by name. A field stands on a line of its own, four blanks deep.

BEGIN { print "#pragma once\n\ntemplate <class Record> struct Fields;\n" }

{ sub(/ *\/\/.*/, "") }

FNR == 1 { print "#include \"" FILENAME "\"" }

/^(struct|class) [A-Za-z]+/ { record = $2; head = "" }

record != "" && head !~ /\{$/ {
    head = head " " $0
    if (head !~ /\{$/) next
    lists = lists "\ntemplate <> struct Fields<" record "> {\n    static void visit(auto &record, auto &&visitor)\n    {\n"
    bases = head ~ /:/ ? head : ""
    gsub(/.*:|public |QObject|[,{]/, " ", bases)
    count = split(bases, names, " ")
    for (i = 1; i <= count; ++i) lists = lists "        Fields<" names[i] ">::visit(record, visitor);\n"
    next
}

record != "" && /^};/ { lists = lists "    }\n};\n"; record = "" }

record != "" {
    sub(/( = |\{).*;$/, ";")
    if (/^    [A-Za-z][^()]* [&*]?[A-Za-z0-9_]+;$/) {
        name = $NF
        gsub(/[&*;]/, "", name)
        lists = lists "        visitor(\"" name "\", record." name ");\n"
    }
}

END { printf "%s", lists }
