/*
 * Checks how records of differing shapes are read into one form of event, and how an event's
 * public address is built. Fields may stand on the record, in its attributes or in its
 * relationships, so the cases settle which place wins.
 */
import { expect, test } from "vitest";
import { buildPublicEventUrl, normalizeEventResource } from "./event";

test("a bare resource is a draft without a name, an owner or a role", () => {
  const event = normalizeEventResource({ id: 7 });
  expect(event).toEqual({ id: "7", status: "draft", displayName: "", owner: { id: "", displayName: "" } });
});

// The related record is flattened on the way: its id 10 becomes the string "10", and displayName
// moves up out of its attributes.
test("relationships win over attributes of the same name", () => {
  const event = normalizeEventResource({
    id: "7",
    attributes: { owner: { id: "1", displayName: "Old" } },
    relationships: { owner: { data: { id: 10, attributes: { displayName: "Lantern Hall" } } } },
  });
  expect(event.owner).toEqual({ id: "10", displayName: "Lantern Hall" });
});

const owner = { id: "10", displayName: "Lantern Hall" };
const nobody = { id: "", displayName: "" };

// Here displayName comes before name, a null one is passed over, and display_name also beats name.
// In the last row the status in attributes wins over the one on the record.
test.each([
  [
    { id: 7, type: "event", displayName: "Gig", status: "published", owner },
    { displayName: "Gig", owner },
  ],
  [
    { id: 7, display_name: "Gig", name: "Other", status: "published" },
    { displayName: "Gig", owner: nobody },
  ],
  [
    { id: 7, name: "Gig", attributes: { status: "published" } },
    { displayName: "Gig", owner: nobody },
  ],
  [
    { id: 7, displayName: null, name: "Gig", status: "published" },
    { displayName: "Gig", owner: nobody },
  ],
  [
    { id: 7, status: "draft", attributes: { status: "published", owner } },
    { displayName: "", owner },
  ],
])("an event's fields may stand on the record itself: %j", (sent, read) => {
  const event = normalizeEventResource(sent);
  expect(event).toMatchObject({ id: "7", status: "published", ...read });
  expect(event).not.toHaveProperty("type");
});

// An unpublished event's address carries the key as pk. A consumerSite replaces the whole address;
// it gets https when it names no scheme, and keeps http when it has it.
test.each([
  [{ slug: "gig" }, true, "https://www.kestrune.example/event/gig"],
  [{ slug: "gig" }, false, "https://www.kestrune.example/event/gig?pk=key"],
  [{ slug: "gig", consumerSite: "gig.example" }, false, "https://gig.example?pk=key"],
  [{ attributes: { consumerSite: "http://gig.example" } }, true, "http://gig.example"],
])("the public address of %o, published: %s", (item, isPublished, address) => {
  expect(buildPublicEventUrl(item, "event", isPublished, "key")).toBe(address);
});
