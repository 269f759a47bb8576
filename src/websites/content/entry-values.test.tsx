/*
 * Checks the way from a stored entry to the editor's values and back to what is sent. Entries and
 * lists are parsed from small records by the same schemas that the app uses. Most tests edit the
 * values through one helper and compare the whole result, where an empty object means that nothing
 * would be sent.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { SiteCollection, SiteCollectionItem } from "../sites/site-records";
import { readEntryValues, toEntryChanges, type EntryValues } from "./entry-values";

const list = (collection_type: string) => parse(SiteCollection, { id: 1, name: "List", collection_type });
const entry = (own: object) => parse(SiteCollectionItem, { id: 7, title: "Ada", status: "published", ...own });

/** What is sent after the user has edited the entry, or a new one. */
function sent(type: string, item: object | undefined, edit: (values: EntryValues) => void) {
  // The edit gets a deep copy, so it may assign into nested values without touching what was read.
  const values = structuredClone(readEntryValues(list(type), item && entry(item)));
  edit(values);
  return toEntryChanges(list(type), values);
}

test("an entry's pictures are read from whatever form they have", () => {
  const photosOf = (fields: object) => readEntryValues(list("artists"), entry({ fields })).photos;
  // The first two have no address and are dropped. The third is kept, with its address trimmed and
  // its caption, a number, read as empty.
  const photos = ["", { caption: "No address" }, { url: " /a.jpg ", caption: 5 }];
  expect(photosOf({ photos })).toMatchObject([{ url: "/a.jpg", caption: "" }]);
  // Without photos the cover becomes the only picture, unless it is empty.
  expect(photosOf({ photos: [], cover: "/b.jpg" })).toMatchObject([{ url: "/b.jpg" }]);
  expect(photosOf({ photos: [], cover: "" })).toEqual([]);
});

test("only what was edited is sent", () => {
  const fields = { tier: "support", photos: ["/a.jpg", { note: "no address" }], cover: "/a.jpg" };
  expect(sent("artists", { fields }, () => {})).toEqual({});
  // The new billing replaces the older tier, which is cleared because this entry has it.
  expect(sent("artists", { fields }, (values) => (values.fields.billing = "headliner"))).toEqual({
    fields: { billing: "headliner", tier: null },
  });
  // The object without an address was never shown as a picture, so removing the pictures keeps it.
  // In the next case nothing is left, and photos becomes null.
  expect(sent("artists", { fields }, (values) => (values.photos = []))).toEqual({
    fields: { photos: [{ note: "no address" }], cover: null },
  });
  expect(sent("artists", { fields: { cover: "/a.jpg" } }, (values) => (values.photos = []))).toEqual({
    fields: { photos: null, cover: null },
  });
  // Showing an old excerpt as HTML is no edit, so nothing is sent.
  expect(sent("faqs", { excerpt: "Yes & no" }, ({ text }) => expect(text).toBe("<p>Yes &amp; no</p>"))).toEqual({});
  expect(sent("external_events", {}, (values) => (values.fields.starts_at = "2027-02-01T20:00:00"))).toEqual({
    fields: { starts_at: "2027-02-01 20:00:00" },
  });
  // The excerpt has to be emptied too, or the old answer would be read from it again.
  expect(sent("faqs", { excerpt: "Yes" }, (values) => (values.text = "<p></p>"))).toEqual({
    excerpt: "",
    body: { html: null },
  });
});

test("details with own names are added, renamed and removed", () => {
  const fields = { website: "https://a.example", Colour: "red", Size: "M" };
  // The first detail is Colour, as website isn't read as one. A rename clears the old name and
  // sets the new one, while Size is unchanged and stays out.
  expect(sent("custom", { fields }, (values) => (values.details[0] = { name: "Hue", value: "blue" }))).toEqual({
    fields: { Colour: null, Hue: "blue" },
  });
});

test("a new entry is sent whole, its time in UTC", () => {
  // Without a zone this is local time. The expected value is worked out from it in the same way,
  // so the test holds in any time zone.
  const publishAt = "2027-05-01T18:30:00";
  expect(sent("team", undefined, (values) => Object.assign(values, { title: " Ada ", publishAt }))).toEqual({
    title: "Ada",
    excerpt: "",
    slug: "",
    status: "published",
    publish_at: new Date(publishAt).toISOString().slice(0, 19).replace("T", " "),
  });
});
