import { expect, test } from "vitest";
import { buildPublicEventUrl, normalizeEventResource } from "./event";

test("a bare resource is a draft without a name, an owner or a role", () => {
  const event = normalizeEventResource({ id: 7 });
  expect(event).toEqual({ id: "7", status: "draft", displayName: "", owner: { id: "", displayName: "" } });
});

test("relationships win over attributes of the same name", () => {
  const event = normalizeEventResource({
    id: "7",
    attributes: { owner: { id: "1", displayName: "Old" } },
    relationships: { owner: { data: { id: 10, attributes: { displayName: "Lantern Hall" } } } },
  });
  expect(event.owner).toEqual({ id: "10", displayName: "Lantern Hall" });
});

test.each([
  [{ slug: "gig" }, true, "https://www.kestrune.example/event/gig"],
  [{ slug: "gig" }, false, "https://www.kestrune.example/event/gig?pk=key"],
  [{ slug: "gig", consumerSite: "gig.example" }, false, "https://gig.example?pk=key"],
  [{ attributes: { consumerSite: "http://gig.example" } }, true, "http://gig.example"],
])("the public address of %o, published: %s", (item, isPublished, address) => {
  expect(buildPublicEventUrl(item, "event", isPublished, "key")).toBe(address);
});
