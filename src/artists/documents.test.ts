/*
 * Checks the rules by which documents are named, sorted, refused and shown. The cases run from
 * guesses made on a bare file name, through grouping files by artist and turning a rider's facts
 * into items, to what each role may read or open. The tests call the functions directly on plain
 * values, without rendering or a server, and share no state, so their order doesn't matter.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { rolePermissions } from "@/workspace/role-permissions";
import { clusterFilesByArtist, inferArtistName } from "./documents/artist-files";
import { fileRefusal } from "./chosen-file";
import { inferDocumentKind, isPassport, moduleOfKind } from "./document-kinds";
import { asSeenWith, documents } from "./documents";
import { requirementsFromDataPoints } from "./documents/requirement-items";

// The order of the rules matters: the first name holds both "contract" and "rider", and contract
// is tried first. Words also come before extensions, so "budget.xlsx" is a budget and
// "figures.xlsx" a spreadsheet. "coin-list" is insurance because it contains "coi". The module
// counts only for a PDF whose name matches no rule, and catering has no kind of its own there.
test.each([
  ["Tour_Contract_Rider.pdf", undefined, "contract"],
  ["budget.xlsx", undefined, "budget"],
  ["figures.xlsx", undefined, "spreadsheet"],
  ["deck.PPTX", undefined, "presentation"],
  ["site-plot.png", undefined, "stage_plot"],
  ["floor plan.pdf", undefined, "floor_plan"],
  ["coin-list.pdf", undefined, "insurance"],
  ["notes.pdf", "finance", "invoice"],
  ["notes.pdf", "hospitality", "rider"],
  ["notes.pdf", "catering", "other"],
  ["notes.docx", "finance", "other"],
] as const)("%s in %s is a document of the kind %s", (name, module, kind) => {
  expect(inferDocumentKind(name, module)).toBe(kind);
});

// The NFD form splits "パ" and "ポ" into a letter and a mark, which match only because the name is
// normalized first. "Pass" and "Pas" alone must not count, or stage passes would be withheld like
// passports.
test.each([
  ["Pasaporte.pdf", true],
  ["PASSEPORT Ana.jpg", true],
  ["Скан паспорта.pdf", true],
  ["パスポート.pdf".normalize("NFD"), true],
  ["Backstage pass.pdf", false],
  ["Pas til scenen.pdf", false],
])("%s is a passport: %s", (name, expected) => {
  expect(isPassport({ name })).toBe(expected);
});

test("a kind that no part of the work takes stays unfiled", () => {
  expect([moduleOfKind("invoice"), moduleOfKind("press_release"), moduleOfKind(null)]).toEqual([
    "finance",
    undefined,
    undefined,
  ]);
});

// A name of only two letters is trusted less, at 0.4. Where the name tells of no artist, the whole
// name without its extension comes back at 0.2.
test.each([
  ["Orchid_and_Iron_Contract_v2.pdf", "Orchid and Iron", 0.92],
  ["Selkie-rider.docx", "Selkie", 0.85],
  ["XO rider.pdf", "XO", 0.4],
  ["contract final.pdf", "contract final", 0.2],
  ["___.pdf", "___", 0.2],
])("%s is about %s, with confidence %d", (file, name, confidence) => {
  expect(inferArtistName(file)).toMatchObject({ name, confidence });
});

test("files are sorted by artist, however the name is spelt", () => {
  // The two spellings differ in case, in underscores and in "&" against "and", yet must share a
  // group.
  const names = ["Orchid & Iron contract.pdf", "rider.pdf", "ORCHID_AND_IRON_rider.pdf", "Selkie.pdf"];
  const { clusters, unassigned } = clusterFilesByArtist(names.map((name) => ({ name })));
  // The group keeps the spelling of its first file. The indexes are places in the list passed in,
  // which is how the upload dialog finds its files again.
  expect(clusters).toEqual([
    { inferredName: "Orchid & Iron", fileIndexes: [0, 2] },
    { inferredName: "Selkie", fileIndexes: [3] },
  ]);
  expect(unassigned).toMatchObject([{ fileIndex: 1, inferredName: "rider" }]);
});

test("what a rider asks for goes to those who provide it, once where it names no number", () => {
  // One point for each case: a number that is kept, a quantity sent as text that becomes 1, and a
  // blank item that is dropped. The match below also compares the length of the list, so a third
  // item would fail it.
  const points = [
    { item: "towels", category: "catering", quantity: 4 },
    { item: "DI box", category: "bar", quantity: "2" },
    { item: " " },
  ].map((entityValue) => ({ entityType: "requirement", entityValue }));
  expect(requirementsFromDataPoints(points, { type: "artist", artistId: 1 }, "9")).toMatchObject([
    { module: "catering", name: "towels", quantity: 4, sourceDocumentId: "9" },
    { module: "technical", name: "DI box", quantity: 1, notes: null },
  ]);
});

// The limit is inclusive: 25 × 1024² is 26,214,400 bytes, and one byte more is refused. With an
// empty type the extension decides, in upper or lower case.
test.each([
  [{ name: "rider.PDF", type: "", size: 25 * 1024 ** 2 }, undefined],
  [{ name: "rider.pdf", type: "", size: 25 * 1024 ** 2 + 1 }, "file_too_big"],
  [{ name: "photo.heic", type: "image/heic", size: 1 }, undefined],
  [{ name: "rider.exe", type: "", size: 1 }, "file_type"],
  [undefined, "no_file"],
])("the chosen file %o is refused for %s", (file, reason) => expect(fileRefusal(file)).toBe(reason));

test.each([
  ["crew", "contract", undefined, [null, null]],
  ["crew", "other", "finance", [null, null]],
  ["crew", "contract", "technical", [null, "/a.pdf"]],
  ["crew", "rider", undefined, [null, "/a.pdf"]],
  ["readonly", "contract", undefined, ["Fee: 650", "/a.pdf"]],
] as const)("the role %s sees of a %s filed under %s: %j", (role, kind, module, seen) => {
  const sent = { id: 1, ai_document_type: kind, ai_summary: "Fee: 650", download_url: "/a.pdf" };
  // The module is set after parsing and replaces the one derived from the kind, even with
  // undefined. The rows without a module thus test the fallback to the kind.
  const document = { ...parse(documents.of, sent), module };
  const { analysis, downloadUrl } = asSeenWith(rolePermissions(role), document);
  expect([analysis.summary, downloadUrl]).toEqual(seen);
});

test.each([
  ["crew", [null, null]],
  ["artist_rep", [null, null]],
  ["finance", ["/a.pdf", "/a.png"]],
  ["readonly", ["/a.pdf", "/a.png"]],
] as const)("the role %s gets the addresses %j of a passport", (role, seen) => {
  // The document has no kind, so it isn't financial. Its title alone makes it a passport, and the
  // addresses then depend on the right to see extracted data.
  const sent = { id: 1, title: "Passport scan.pdf", download_url: "/a.pdf", preview_url: "/a.png" };
  const { downloadUrl, previewUrl } = asSeenWith(rolePermissions(role), parse(documents.of, sent));
  expect([downloadUrl, previewUrl]).toEqual(seen);
});
