/*
 * Checks the rules behind the assistant's panel without rendering a component: how answers are
 * read, which links are allowed, how log entries become rows and labels, what approval cards say
 * and when a preview still holds. The texts come from the real English locale, so a changed
 * translation can fail a test here. Small builders make entries with fixed ids, which lets a tool
 * call and an approval belong together.
 */
import i18next from "i18next";
import { expect, test, vi } from "vitest";
import agent from "../../../locales/en-GB/agent.json";
import type { AgentLogEntry, EntryOf } from "../conversation/log-entry";
import { answerLinkKind, blocksOf, splitAnswerSections, untoldPlace } from "./answer/markdown";
import { approvalActionTitle, approvalInputRows, approvalReasonText, approvalWarnings } from "./cards/approval-texts";
import { spokenApproval } from "./cards/approval-texts";
import { quickPromptsForPath } from "./composer/quick-prompts";
import { runStatusLine, selectorLabel, usageLine } from "./log/log-labels";
import { priorWriteCallsOf, withClusters } from "./log/log-rows";
import { PreviewChangedError, previewSourceOf } from "./previews/ad-previews";

// Vitest moves this call above the imports, so the modules under test get the replacement. With
// loopback addresses ruled out, the plain http case at the end has to be refused.
vi.mock("../conversation/page-context", () => ({ addressRules: () => ({ allowsLoopback: false }) }));
// The label functions use the global i18next instance, so it must be ready before the first test
// runs. Escaping is off to compare plain text.
await i18next.init({ lng: "en-GB", resources: { "en-GB": { agent } }, interpolation: { escapeValue: false } });

/**
 * Calls share the toolId "t" unless told otherwise. The approvals built further down carry the
 * same one, which is what ties a card to its call.
 */
const tool = (given: Partial<EntryOf<"tool">> = {}): EntryOf<"tool"> => ({
  id: "1",
  kind: "tool",
  toolId: "t",
  toolName: "list_events",
  input: null,
  status: "ok",
  ...given,
});

// Seven hashes, or a mark with no space after it, make a plain line. Rows with pipes are a table
// just when a delimiter row follows the first one, and an indented item belongs to the list above
// it.
test.each([
  ["###### a\n####### b\n#c", "heading line line"],
  ["- a\n  * b\n-c", "list line"],
  ["| a |\n| b |", "line line"],
  ["- a\n| a | b |\n|---|:-:|\n| 1 | 2 |\nend", "list table line"],
])("%j is read as %s", (text, kinds) => {
  expect(blocksOf(text).map(({ kind }) => kind)).toEqual(kinds.split(" "));
});

// The last two look like paths but lead to another host: a browser fills in the scheme after "//",
// and reads a backslash there as a slash.
test.each([
  ["/event/1/orders?tab=x", "in-app"],
  ["https://venue.example/", "external"],
  ["javascript:alert`1`", "refused"],
  ["data:text/html,x", "refused"],
  ["//evil.example", "refused"],
  ["/\\evil.example", "refused"],
])("a link to %s is %s", (address, kind) => expect(answerLinkKind(address)).toBe(kind));

// The result is the place the words leave untold, or undefined if they name it. In the first case
// the real host is the tail of the name shown, so a mere search for it in the words would miss the
// difference. In the fourth, what stands before the @ is a user name and not the host.
test.each([
  ["www.kestrune.com", "https://strune.com/?d=1", "strune.com"],
  ["strune.com", "https://strune.com/?d=1", undefined],
  ["https://strune.com/tickets", "https://strune.com/tickets", undefined],
  ["kestrune.com", "https://kestrune.com@strune.com", "strune.com"],
  ["ann@mail.example", "mailto:bob@mail.example", "bob@mail.example"],
])("the link %s to %s also names %s", (words, address, place) => expect(untoldPlace(words, address)).toBe(place));

// The heading inside the fence stays in the body of "One", as does the level-three heading after
// it. A section with nothing below its heading has an empty body.
test("only level-two headings outside a fence start a section", () => {
  expect(splitAnswerSections("Hi\n## One \n```\n## no\n```\n### no\n## Two")).toEqual({
    preamble: "Hi",
    sections: [
      { heading: "One", body: "```\n## no\n```\n### no" },
      { heading: "Two", body: "" },
    ],
  });
});

// The query does not count, and a segment must match whole: "ordersx" is not "orders" and falls to
// other prompts.
test.each([
  ["/event/12/orders?tab=x", "recentOrders"],
  ["/event/12/ordersx", "howDidItGo"],
  ["/brand/7/customers", "findCustomerBrand"],
  ["/brand/7/events", "createEventBrand"],
  ["/events/new", "createFromFlyerWizard"],
])("the quick prompts of %s begin with %s", (path, key) => expect(quickPromptsForPath(path)[0]?.key).toBe(key));

// Tokens written to the cache bring no share by themselves. Once 3600 are read, the share is 3600
// of 1200 + 3600 + 1200, or 60%.
test("usage and selectors are put in words", () => {
  const usage = { input_tokens: 1200, output_tokens: 300, cache_creation_input_tokens: 1200 };
  expect(usageLine(usage)).toBe("1,200 in + 300 out");
  expect(usageLine({ ...usage, cache_read_input_tokens: 3600 })).toBe("1,200 in + 300 out - 60% cached");
  expect(["#save", 'form [name="email"]', "x".repeat(50)].map(selectorLabel)).toEqual([
    "the element save",
    "the field email",
    `${"x".repeat(40)}…`,
  ]);
});

test("the status is that of the newest entry that tells, and three calls in a row are one row", () => {
  const done: AgentLogEntry = { id: "2", kind: "done", reason: "end_turn" };
  // In the second log the "done" entry is skipped and the running call behind it tells the status.
  // In the third the call has finished, so the general wording is left.
  expect([[], [tool({ status: "running" }), done], [tool()]].map(runStatusLine)).toEqual([
    "Orin is working…",
    "List events",
    "Working…",
  ]);
  // The "done" entry parts the calls into two and three. Two stay as rows of their own and three
  // become one array, so four rows come out.
  expect(withClusters([tool(), tool(), done, tool(), tool(), tool()]).map(Array.isArray)).toEqual([
    false,
    false,
    false,
    true,
  ]);
  // An unclear call gets its own row and also breaks the run: four calls in a row become two, one
  // and one, too few for a cluster.
  const unclear = tool({ status: "error", isUnclear: true });
  expect(withClusters([tool(), tool(), unclear, tool()]).some(Array.isArray)).toBe(false);
});

// The refunds tool has its switch named after what it turns off, the click shows the filled fields
// but neither selector nor hit label, and a tool without special treatment has its input names put
// in words.
test.each([
  ["update_event_dashboard_refunds", { event_id: 101, enabled: false }, "Event: 101, Refunds: off"],
  ["page_click", { selector: "#add", _hit_label: "Add", _fields: { Name: "Zoë", VIP: true } }, "Name: Zoë, VIP: on"],
  ["create_event", { venue_name: "Old Chapel" }, "Venue name: Old Chapel"],
])("the card for %s says what it does", (toolName, input, words) => {
  expect(
    approvalInputRows(toolName, input)
      .map(({ key, display }) => `${key}: ${display}`)
      .join(", "),
  ).toBe(words);
});

const approval = (status: EntryOf<"approval">["status"]): EntryOf<"approval"> => ({
  id: status,
  kind: "approval",
  toolId: "t",
  toolName: "create_transfer",
  input: {},
  reason: "",
  status,
});

// The call has failed in all three cases, so the approval's status alone decides. While it is
// pending or denied the card tells everything and the call is dropped; once it is approved both
// are shown.
test.each([
  ["pending", ["approval"]],
  ["denied", ["approval"]],
  ["approved", ["tool", "approval"]],
] as const)("a call whose approval is %s is shown as %j", (status, rows) => {
  const log = [tool({ status: "error", error: "The user did not approve this." }), approval(status)];
  expect(withClusters(log).map((row) => !Array.isArray(row) && row.kind)).toEqual(rows);
});

// A run that ended with "error" may have done its work, so the approval still counts after a new
// prompt. An "end_turn" after it leaves nothing to count.
test("an approval counts as given before until a run has ended well", () => {
  const ended = (reason: string): AgentLogEntry => ({ id: reason, kind: "done", reason });
  const retried = [approval("approved"), ended("error"), { id: "3", kind: "user_prompt", text: "Pay" } as const];
  expect(priorWriteCallsOf(retried)).toHaveLength(1);
  expect(priorWriteCallsOf([approval("approved"), ended("end_turn")])).toEqual([]);
});

test("an approval names its action, and reads a reason of either form", () => {
  expect(approvalActionTitle("update_event_dashboard_refunds", { event_id: 7, enabled: "true" })).toBe(
    "Turn off refunds for event 7",
  );
  // A tool without a title of its own gives undefined, not a made-up one.
  expect(approvalActionTitle("computer", {})).toBeUndefined();
  const reason = JSON.stringify({
    message: "Sure?",
    warnings: [{ code: "", message: "a" }, null, { code: "late", message: "b" }],
  });
  // A reason that does not parse as JSON is itself the text, and it carries no warnings.
  expect([reason, "{broken"].map(approvalReasonText)).toEqual(["Sure?", "{broken"]);
  // Of the three warnings the null and the one with a blank code are dropped, which leaves "late".
  expect([reason, "{broken"].map(approvalWarnings)).toEqual([[{ code: "late", message: "b" }], []]);
  expect(spokenApproval("publish_event", { event_id: 7 }, reason)).toBe("Publish event 7; Sure?; b");
  // The page's own words about the click are spoken after the action, less their final full stop.
  const click = { selector: "#it", _hit_label: "Delete", _about: "Delete event? It has three orders." };
  expect(spokenApproval("page_click", click, "")).toBe("Click Delete; Delete event? It has three orders");
  // Just the last four digits of an account number are spoken. This holds for a field the page
  // labels "Kontonummer" as well as for the tool's own account_number, where the space inside the
  // number makes no difference.
  const invoice = { _hit_label: "Send invoice", _fields: { Recipient: "Ada Crane", Kontonummer: "31926819" } };
  expect(spokenApproval("page_click", { selector: "#it", ...invoice }, "")).toBe(
    "Click Send invoice, Recipient: Ada Crane, Kontonummer: •••• 6819",
  );
  const payment = { payee_name: "Ada Crane", account_number: "3192 6819", amount: "250.00" };
  expect(spokenApproval("create_transfer", payment, "This moves money.")).toBe(
    "Make a payment, Recipient: Ada Crane, Account number: •••• 6819, Amount: 250.00; This moves money",
  );
  // The 39 repeats fill 195 characters, and the cut goes back to the last whole "word" instead of
  // ending inside the next one. The second text has its one space near the start, so it is cut
  // within the long run and not back at that space.
  const message = { body: `${"word ".repeat(39)}halved, and the rest` };
  expect(spokenApproval("send_email", message, "")).toMatch(/ word…; The rest is on the screen\. Read it there/);
  expect(spokenApproval("send_email", { body: `本文 ${"照明".repeat(150)}` }, "")).toMatch(/(照明){98}照…/);
});

/**
 * As long as a SHA-256 digest in hex. The visual and its assets share it, so the cases below start
 * from data that agrees.
 */
const digest = "a".repeat(64);
const visual = { visual_key: "v", source_sha256: digest };
const named = { experiment_id: 1, campaign_id: 2, concept_key: "c", ...visual };
const assets = ["story", "square", "feed_portrait"].map((format) => ({
  format,
  visual_key: "v",
  sha256: digest,
  preview_url: `https://cdn.example/${format}`,
}));
const concept = { key: "c", reusable_visuals: [visual], assets };
/**
 * Array.with returns a copy, so the shared assets stay as they are for the other cases.
 */
const withAsset = (change: object) => [{ ...concept, assets: assets.with(0, { ...assets[0]!, ...change }) }];

/**
 * Goes the way a card does: from the tool's data to a source, then through its read function with
 * a matching experiment and campaign. The formats come back in the order in which they were read.
 */
function readVisual(concepts: object[]) {
  const { read, identity } = previewSourceOf(tool({ data: { visual_preview: named } }))!;
  return read({ id: 1, campaign_id: 2, concepts }, identity).images.map(({ format }) => format);
}

test("a visual falls back to its saved assets, and an identity that could change the path has no preview", () => {
  // The concept's own assets come first, and the missing "story" is added from the saved ones.
  expect(readVisual([{ ...concept, assets: assets.slice(1), saved_assets: assets }])).toEqual([
    "square",
    "feed_portrait",
    "story",
  ]);
  // The id has to be refused before a path is built from it, so there is no source at all rather
  // than an error on reading.
  expect(previewSourceOf(tool({ data: { visual_preview: { ...named, experiment_id: "1/../2" } } }))).toBeUndefined();
});

// Each case spoils one thing in a concept that would otherwise be read. The error's class matters:
// some other exception would not pass. Changing the first asset to "square" doubles that format
// and also leaves "story" out.
test.each([
  ["two concepts of one key", [concept, concept]],
  ["another source", [{ ...concept, reusable_visuals: [{ ...visual, source_sha256: "b".repeat(64) }] }]],
  ["a format twice", withAsset({ format: "square" })],
  ["plain http", withAsset({ preview_url: "http://127.0.0.1/a" })],
  ["a user name", withAsset({ preview_url: "https://me@cdn.example/a" })],
])("a visual with %s has changed", (_, concepts) => expect(() => readVisual(concepts)).toThrow(PreviewChangedError));
