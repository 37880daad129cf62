# Lists the fields of the records in the headers that it is given, by which facts.h reads them:
#     void visitFields(auto &record, auto &&visit) with record a tDongle: visit("sDongleId1", record.sDongleId1); ...
# A field stands on a line of its own, four blanks deep.

FNR == 1 { printf "#include \"%s\"\n", FILENAME; }

/^(struct|class) [A-Za-z]+/ { name = $2; bases = ""; open = 0; }
name && !open {
    bases = bases " " $0;
    if (!/\{$/) next;
    open = 1;
    body = body "template <class Record, class Visit>\n    requires std::same_as<std::remove_const_t<Record>, " name ">\n" \
        "void visitFields(Record &record, Visit &&visit)\n{\n";
    sub(/^[^:]*:?/, "", bases);
    count = split(bases, words, /[ ,{]+/);
    for (i = 1; i <= count; ++i)
        if (words[i] ~ /^[A-Z]/ && words[i] != "QObject")
            body = body "    visitFields<" (0 ? "" : "") words[i] ">(record, visit);\n";
    next;
}
