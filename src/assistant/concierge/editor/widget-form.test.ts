/*
 * Pins down how a widget travels between its stored shape, the form and the request body, and what
 * validation reports. The cases start from one valid new brand widget and change a few fields, so
 * each expectation shows the effect of those fields alone. The merge cases use three copies of the
 * topics: as saved when editing began, as stored now, and as the user left them.
 */
import { describe, expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { flatMessages } from "@/kernel/form/form-values";
import "@/kernel/form/list-values";
import { ConciergeWidget } from "../../concierge-widgets";
import {
  conciergeChangesToPayload,
  conciergeEditsToPayload,
  conciergeFormToPayload,
  conciergeWidgetToForm,
} from "./widget-form";
import { LIMITS, newWidgetForm } from "./widget-form";
import { parseKnowledgeBase, validateConciergeWidget, type ConciergeWidgetFormValues } from "./widget-form";

/**
 * Drops the part before the first dot, so "validation.fullUrl" is expected as "fullUrl".
 * "common:required" has no dot and stays whole.
 */
const t = (key: string) => key.replace(/^\w+\./, "");
/**
 * A new form has a blank name, which validation refuses; with a name filled in, it passes.
 */
const valid = { ...newWidgetForm({ kind: "brand", brandId: "10" }, t), name: "Site" };
const topic = (category: string, size: number) => ({ category, content: "x".repeat(size) });

// Blank text gives no topics, prose keeps its outer spaces, and a broken list counts as prose. In
// a proper list, entries that aren't objects are dropped and a missing category becomes blank.
test.each([
  [" \n", []],
  [" Free parking ", [{ category: "generalNotes", content: " Free parking " }]],
  ["[broken", [{ category: "generalNotes", content: "[broken" }]],
  ['["a", 1, null, {"content": "Yes"}]', [{ category: "", content: "Yes" }]],
])("the stored knowledge %j", (stored, topics) => expect(parseKnowledgeBase(stored, t)).toEqual(topics));

test("a widget that is opened and saved stays as it was", () => {
  // The wildcard stands last because the payload writes it there. The unknown theme key must come
  // through the form untouched.
  const stored = {
    allowed_origins: ["https://a.example", "https://b.example", "*"],
    knowledge_base: JSON.stringify([topic("Parking", 3)]),
    theme_config: { primary_color: "#123456", unknown_here: 3 },
  };
  const values = conciergeWidgetToForm(parse(ConciergeWidget, { id: 1, ...stored }), t);
  // toMatchObject lets the body have more than was stored, such as the default colours that the
  // form fills in.
  expect(conciergeFormToPayload(values)).toMatchObject({
    ...stored,
    confirm_wildcard_origin: true,
    include_brandwide_external_sources: true,
  });
});

test("a save names only what was changed, and confirms that any site may load the widget only with its sites", () => {
  // The wildcard is on in both copies, so the confirmation can't be found by comparing them; it
  // has to follow from the change to the sites.
  const saved = { ...valid, allowWildcardOrigin: true };
  expect(conciergeChangesToPayload(saved, { ...saved, name: "Box office" })).toEqual({ name: "Box office" });
  expect(conciergeChangesToPayload(saved, { ...saved, primaryOrigin: "https://a.example" })).toEqual({
    allowed_origins: ["https://a.example", "*"],
    confirm_wildcard_origin: true,
  });
});

describe("two people's topics", () => {
  const about = (topics: Record<string, string>) => ({
    ...valid,
    knowledgeItems: Object.entries(topics).map(([category, content]) => ({ category, content })),
  });
  const saved = about({ Bar: "Open", Parking: "Free" });

  test("are all kept", () => {
    // The colleague has removed Bar and added Hotels. The user changed only Parking, so Bar stays
    // removed, Hotels stays, and Parking takes the user's text.
    const now = about({ Parking: "Free", Hotels: "Two" });
    const body = conciergeEditsToPayload(now, saved, about({ Bar: "Open", Parking: "Five pounds" }));
    expect(body).toEqual({
      knowledge_base: JSON.stringify(about({ Parking: "Five pounds", Hotels: "Two" }).knowledgeItems),
    });
  });

  // In the renaming case the user has no topic called Parking any more, which counts as a change
  // to it and meets the colleague's "Full". In the last case neither Dogs was in the saved copy.
  test.each([
    ["changed", about({ Bar: "Open", Parking: "Full" }), about({ Bar: "Open", Parking: "Five pounds" })],
    ["changed and renamed", about({ Bar: "Open", Parking: "Full" }), about({ Bar: "Open", Cars: "Free" })],
    [
      "added",
      about({ Bar: "Open", Parking: "Free", Dogs: "Yes" }),
      about({ Bar: "Open", Parking: "Free", Dogs: "No" }),
    ],
  ])("ask where both have %s the same", (_, now, values) => {
    expect(() => conciergeEditsToPayload(now, saved, values)).toThrow("Somebody else has changed this");
  });
});

test("the body leaves out blanks, and what the scope has no use for", () => {
  // The brand id from `valid` and the event id given here both have to become null for the
  // platform.
  const body = conciergeFormToPayload({ ...valid, scope: "platform", eventId: "101", suggestedMessages: [" Hi ", ""] });
  expect(body).toMatchObject({
    manufacturer_id: null,
    event_id: null,
    suggested_messages: ["Hi"],
    allowed_origins: [],
  });
  // The key must be missing altogether, not false, when the wildcard is off.
  expect(body).not.toHaveProperty("confirm_wildcard_origin");
});

// The numbers sit just past the limits: 251 emoji of 4 bytes make 1004 against 1000. The topic of
// 16 KB and one byte passes while the other is blank, and fails once that one holds a single
// character. A content of exactly 64 KB fails because the JSON around it adds 31 bytes.
test.each<[string, Partial<ConciergeWidgetFormValues>, object]>([
  ["a blank name", { name: "   " }, { name: "common:required" }],
  ["no event", { scope: "event" }, { eventId: "pickEvent" }],
  ["an odd site", { additionalOrigins: ["", "ftp://a.example"] }, { "additionalOrigins.1": "fullUrl" }],
  ["emoji, by their bytes", { welcomeMessage: "🎉".repeat(251) }, { welcomeMessage: "welcomeBytes" }],
  ["one long topic", { knowledgeItems: [topic("A", LIMITS.topicBytes + 1), topic("B", 0)] }, {}],
  [
    "a long topic among others",
    { knowledgeItems: [topic("A", LIMITS.topicBytes + 1), topic("B", 1)] },
    { "knowledgeItems.0.content": "topicContentTooLong" },
  ],
  [
    "too much knowledge",
    { knowledgeItems: [topic("A", LIMITS.knowledgeBytes)] },
    { knowledgeItems: "knowledgeBaseTooLong" },
  ],
  [
    "a topic's own fault first",
    { knowledgeItems: [topic("", LIMITS.knowledgeBytes)] },
    { "knowledgeItems.0.category": "addTopicName" },
  ],
  [
    "a colour's name and a bare radius",
    { themeConfig: { ...valid.themeConfig, text_color: "red", border_radius: "12" } },
    { "themeConfig.text_color": "hexColor", "themeConfig.border_radius": "borderRadius" },
  ],
])("checks %s", (_, values, problems) => {
  // Flattens nested problems into dotted paths, so a list entry is named by its index; the blank
  // site at index 0 is accepted and keeps its place.
  expect(flatMessages(validateConciergeWidget({ ...valid, ...values }, t))).toEqual(problems);
});
