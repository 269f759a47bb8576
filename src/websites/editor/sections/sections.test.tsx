/*
 * Exercises the path from a stored section through the editor's values to the change that is
 * saved, then the question checks and the brief for a written text. Sections are parsed from
 * server-style records, edited by a callback and compared with the exact patch. No component is
 * drawn and no request is sent.
 */
import { expect, test } from "vitest";
import { buildSectionWriteBrief } from "../../fields/write-request";
import type { FormQuestion } from "../../page/form-questions";
import { parse } from "@/kernel/api/record";
import { SiteBlock } from "../../sites/site-records";
import { readBlockValues, toBlockChange, type BlockValues } from "./block-values";
import { validateFormQuestions } from "./form-question-checks";

/**
 * Records are given with the server's snake_case names, and parse turns them into the SiteBlock
 * that the code under test reads.
 */
const section = (block_type: string, content: object, settings = {}) =>
  parse(SiteBlock, { id: 1, block_type, content, settings, lock_version: 4 });

/**
 * The clone matters because some edits work in place, such as images.reverse(). Without it an edit
 * could reach the block's own content, and with it the snapshot that toBlockChange compares
 * against.
 */
function saved(block: SiteBlock, edit: (values: BlockValues) => void) {
  const values = structuredClone(readBlockValues(block));
  edit(values);
  return toBlockChange(block.blockType, values);
}

test("only what was edited is saved, and no older key shadows it", () => {
  const text = section("text", { heading: "Hello", body: "<p>Old</p>" });
  // Markup with nothing but a space in it counts as empty and is saved as null.
  expect(saved(text, ({ fields }) => (fields.body = "<p> </p>")).changes).toEqual({ content: { body: null } });
  expect(saved(text, () => {}).changes).toEqual({});

  const photos = [{ url: "/a.jpg", credit: "Mara" }, { note: "no address" }, "/b.jpg"];
  const gallery = saved(section("gallery", { photos }), ({ images }) => images.reverse());
  // The bare address stays a string, the photo with a credit gains an empty caption, and the entry
  // without an address can't be edited but is kept at the end.
  const images = ["/b.jpg", { url: "/a.jpg", credit: "Mara", caption: "" }, { note: "no address" }];
  expect(gallery.changes).toEqual({ content: { images, photos: null } });
  // The base holds the list in its stored order and shape, from before the reversal.
  expect(gallery.rowListBases).toEqual({ images: { rows: photos, aliases: ["photos"] } });

  // The rows are stored under an older spelling. Saving moves them to opening_hours and sets both
  // older keys to null.
  const hours = section("venue_info", { openingHours: [{ label: "Monday", hours: "12 to 6" }] });
  const { changes } = saved(hours, (values) => (values.rows = [{ label: "Monday", hours: "12 to 8" }]));
  const opening_hours = [{ label: "Monday", hours: "12 to 8" }];
  expect(changes).toEqual({ content: { opening_hours, hours: null, openingHours: null } });
});

test("a form's mailing list moves out of the settings once it is changed", () => {
  const form = section("contact_form", {}, { mailing_list_slug: "news" });
  expect(readBlockValues(form).fields.mailing_list).toBe("news");
  expect(saved(form, ({ fields }) => (fields.mailing_list = "gigs"))).toMatchObject({
    changes: { content: { mailing_list: "gigs" } },
    removeSettingKeys: ["mailing_list_slug"],
  });
  // Editing another field leaves the setting in place, since the list is still read from it.
  expect(saved(form, ({ fields }) => (fields.heading = "Write"))).not.toHaveProperty("removeSettingKeys");
});

/**
 * Valid as it stands for a contact form, so each case below spells out only what matters to it.
 */
const ask = (own: Partial<FormQuestion>): FormQuestion => ({
  key: "q",
  label: "Name",
  type: "text",
  required: false,
  placeholder: "",
  choices: [],
  ...own,
});
const email = ask({ type: "email", required: true });

// The first case has two problems and expects only the label's. The lengths of 201 and 101 and the
// count of 31 each lie one above their limit. An RSVP form needs an email question that is also
// required, yet passes with no questions at all.
test.each<[string, FormQuestion[], object]>([
  ["contact_form", [ask({ label: " ", placeholder: "x".repeat(201) })], { problems: { 0: "label" }, valid: false }],
  ["contact_form", [ask({}), ask({ type: "select" })], { problems: { 1: "choices" }, valid: false }],
  ["contact_form", [ask({ type: "select", choices: ["x".repeat(101)] })], { problems: { 0: "choiceLength" } }],
  ["contact_form", Array.from({ length: 31 }, () => ask({})), { tooMany: true, valid: false }],
  ["contact_form", [ask({})], { needsEmail: false, valid: true }],
  ["rsvp_form", [ask({ type: "email" })], { needsEmail: true, valid: false }],
  ["rsvp_form", [ask({}), email], { valid: true }],
  ["rsvp_form", [], { valid: true }],
])("the questions of a %s are checked: %#", (blockType, questions, verdict) => {
  expect(validateFormQuestions(blockType, questions)).toMatchObject(verdict);
});

test("Orin learns what a text is for", () => {
  // The blank text is dropped, "From £900 " is trimmed, and the underscore of the block type
  // becomes a space.
  expect(buildSectionWriteBrief("pricing_table", "Heading", "Private hire", [" ", "From £900 "])).toEqual({
    action: "section",
    brief: `Write the "Heading" text for a "pricing table" section of an events website.
The section is on the page "Private hire".
Other text in this section:
From £900`,
  });
});
