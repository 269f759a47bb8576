/*
 * Tests the life of links through real requests: what a link opens, what a closed one answers, and
 * which changes to people or addresses end it. The first two tests share a small API with a single
 * note-taking route, made by withNotes. The others sign in to the full API, change something as
 * the event team would, and then open the link again to read the status, where 200 means that it
 * works and 410 that it has ended or was stopped. Several steps move the world's clock or correct
 * the same row twice, so their order matters.
 */
import { expect, test } from "vitest";
import { readAttributes } from "../answers.ts";
import { datesOf } from "../artists/programme.ts";
import { DAY } from "../clock.ts";
import { lastMessageTo } from "../outside/messages.ts";
import { departmentMembers } from "../people/departments.ts";
import { placesOf } from "../people/shift-places.ts";
import { shifts } from "../people/shifts.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { createApi } from "../server.ts";
import { traders } from "../site/traders.ts";
import { signIn } from "../test-client.ts";
import { fromApiTime } from "../times.ts";
import { World } from "../world.ts";
import { links, makeLink, openLink, stopLink } from "./links.ts";

/**
 * Each call makes a new world with its own link and notes, so nothing carries over between tests.
 */
function withNotes() {
  const world = new World();
  const notes: string[] = [];
  const app = createApi(world, ({ app: api }) =>
    api.post("/api/links/approver/:token/notes", async (c) => {
      // A closed or unknown link throws here, before the body is read, so a refused request leaves
      // no note.
      openLink(c, "approver");
      const sent = await readAttributes<{ text: string }>(c);
      // Array push returns the new length, so the first note answers 1. A second run would answer
      // 2, which is how the test tells a replayed answer from a repeated write.
      return c.json({ data: oncePerRequestKey(c, world, () => notes.push(sent.text), sent) });
    }),
  );
  const link = makeLink(world, {
    kind: "approver",
    eventId: "101",
    subjectId: "1",
    person: "Nora Vance",
    endsAt: new Date(world.now().getTime() + DAY),
  });
  // The token can be replaced to try an address that no link has.
  async function add(text: string, key: string, token = link.token) {
    const body = JSON.stringify({ text, request_key: key });
    const answer = await app.request(`/api/links/approver/${token}/notes`, { method: "POST", body });
    const { data, errors } = await answer.json();
    // A refusal gives the meta of its first error and a success its data, so a test can compare
    // either with one expectation.
    return errors?.[0].meta ?? data;
  }
  return { world, link, notes, add, app };
}

test("a write through a link is carried out once per key, and a used key takes no other content", async () => {
  const { notes, add, world, link } = withNotes();
  expect(await add("One", "a")).toBe(1);
  expect(await add("One", "a")).toBe(1);
  expect(await add("Two", "a")).toMatchObject({ error: "request_key_reused" });
  expect(notes).toEqual(["One"]);
  expect(links(world).find(link.id)?.openedAt).not.toBeNull();
});

test("a closed link says why, and whom to ask", async () => {
  const { add, world, link, app } = withNotes();
  // Links are found by their whole id, so the first 20 characters of the token match none, and the
  // answer is 404 and not 410.
  expect(await add("One", "a", link.token.slice(0, 20))).toMatchObject({ error: "not_found", status: 404 });
  // The link ends exactly one DAY after it was made, and an ending equal to the present already
  // counts as expired.
  world.clock.advance(DAY);
  const data = { organiser: { name: "Lantern Hall" }, event: { name: expect.any(String) } };
  expect(await add("One", "a")).toMatchObject({ error: "link_expired", data });
  // The link is now both past its end and stopped. The stop is looked at first, so the code
  // changes from link_expired to link_revoked.
  stopLink(world, link);
  expect(await add("One", "a")).toMatchObject({ error: "link_revoked", data });
  // The outside page keeps listing a link after it has closed.
  expect(await (await app.request("/_outside/links")).text()).toContain("Nora Vance");
});

test.each([
  { list: "sales-vendors", of: "1", field: "email", send: "sales-vendors/1/send-page" },
  { list: "organisations", of: "1", field: "contact_email", send: "organisations/1/link/send" },
  { list: "crew", of: "7", field: "email", send: "shifts/summaries" },
  { list: "advances/1/contacts", of: "1", field: "email", send: "advances/1/contacts/1/request" },
])("a link to one of $list belongs to the address that it was sent to", async ({ list, of, field, send }) => {
  const { world, get, post, patch } = signIn();
  // The day of the first shift of crew member 7, the same person as in the crew case above, whose
  // summaries are sent for a day.
  const day = shifts(world)
    .find(placesOf(world, { person_kind: "crew", person_id: 7 })[0]!.shift_id)!
    .starts_at.slice(0, 10);
  // Corrects the address first and sends afterwards, so the message found for that address carries
  // the link that this send brought.
  async function sentTo(address: string) {
    await patch(`event/101/${list}/${of}`, { [field]: address });
    await post(`event/101/${send}`, { day, section_ids: [1], subject: "", message: "" });
    return lastMessageTo(world, address)?.link?.path;
  }
  // The awaits run from left to right. The second call corrects the address that the first link
  // went to, which ends that link before the new one is sent.
  const [first, second] = [await sentTo("ines@dal.example"), await sentTo("ines@dahl.example")];
  const open = async (path?: string) => (await get(`links${path}`)).status;
  expect([await open(first), await open(second)]).toEqual([410, 200]);
});

test("a day sheet that was mailed to a lead ends when they leave or their address was wrong, unless another reads it", async () => {
  const { world, get, post, patch, delete: remove } = signIn();
  // Two leads of the event: the first has their address changed and is then removed, the second
  // later takes over the shared address.
  const [lead, other] = departmentMembers(world).all(({ eventId, is_lead }) => eventId === "101" && is_lead);
  const [day] = datesOf(world, "101");
  async function sheetSentTo(email: string) {
    await patch(`event/101/crew/${lead!.person_id}`, { email });
    await post("event/101/show-day/day-sheets/send", { day, department_ids: [lead!.department_id] });
    // The mailed path is that of the page, "/day-sheet/<token>", while the API answers under
    // "day-sheets/<token>", so the first slash goes and the word becomes plural.
    return lastMessageTo(world, email)!.link!.path.replace("/day-sheet", "day-sheets");
  }
  const open = async (path: string) => (await get(path)).status;
  // Sending to the second address corrects the first, so only the mistyped one has closed by the
  // next line.
  const [mistyped, shared] = [await sheetSentTo("aidan@crwe.example"), await sheetSentTo("office@crew.example")];
  expect([await open(mistyped), await open(shared)]).toEqual([410, 200]);
  // From here another lead has the office address too. The next correction therefore leaves the
  // shared link open, though it was mailed to the first lead.
  await patch(`event/101/crew/${other!.person_id}`, { email: "office@crew.example" });
  const own = await sheetSentTo("aidan@crew.example");
  expect([await open(shared), await open(own)]).toEqual([200, 200]);
  await remove(`event/101/crew/${lead!.person_id}`);
  expect([await open(shared), await open(own)]).toEqual([200, 410]);
});

test("a link that the team has passed on itself outlives a corrected address", async () => {
  const { get, post, patch } = signIn();
  // This link is returned in the answer. Links are ended after a correction by matching their path
  // against messages sent to the old address, and no message carries this one.
  const { url } = (await post("event/101/organisations/1/link")).data;
  await patch("event/101/organisations/1", { contact_email: "ines@dahl.example" });
  expect(await get(`links${url}`)).toMatchObject({ status: 200 });
});

// The subject of a my-shifts link has the kind of person before the id, as in "crew:1", while a
// volunteer's own page has the bare id, here "2".
test.each([
  { list: "crew", of: "1", field: "name", kind: "my-shifts", subjectId: "crew:1" },
  { list: "volunteers", of: "2", field: "full_name", kind: "my-shifts", subjectId: "volunteer:2" },
  { list: "volunteers", of: "2", field: "full_name", kind: "volunteer", subjectId: "2" },
  { list: "passes", of: "24", field: "person_name", kind: "my-shifts", subjectId: "pass:24" },
] as const)("a $kind link of somebody in $list ends once another person has their place", async (person) => {
  const { list, of, field, kind, subjectId } = person;
  const { world, get, patch } = signIn();
  const link = makeLink(world, { kind, eventId: "101", subjectId, person: "" });
  const statusAfter = async (changes: object) => {
    await patch(`event/101/${list}/${of}`, changes);
    return (await get(`links/${link.id}`)).status;
  };
  const { data: before } = await get(`event/101/${list}/${of}`);
  // Each of these changes one thing about the same person. They are applied one after another to
  // the same row, so the link has to outlive all three together as well.
  const corrected = [{ [field]: `${before[field]}-Hall` }, { phone: "+44 7700 900555" }, { email: "new@crew.example" }];
  // The changes are compared along with the status so that a failure shows which of them closed
  // the link.
  for (const changes of corrected) expect([changes, await statusAfter(changes)]).toEqual([changes, 200]);
  // Name, phone and email change in one request here, which counts as another person.
  expect(await statusAfter({ [field]: "Ines Duarte", phone: "+44 7700 900556", email: "ines@crew.example" })).toBe(410);
});

test("whoever was at the show still owes their pitch and their kit afterwards", async () => {
  const { world, get, post } = signIn();
  // No ending is given, so endsAt is null and the link doesn't expire when the clock passes the
  // event.
  const { token } = makeLink(world, { kind: "organisation", eventId: "101", subjectId: "1", person: "Laila Prosser" });
  Object.assign(traders(world).find("1")!, { application_id: 1 });
  const pages = { trader: "links/trader/demo", team: `links/organisation/${token}` };
  // Read once before the show and once after it. The second reading also gives the current
  // versions that the late requests send.
  async function read() {
    const [date] = (await get(pages.trader)).data.dates;
    const { sections } = (await get(pages.team)).data;
    const [order] = sections.find(({ key }: { key: string }) => key === "kit_orders").data.orders;
    return { date, order };
  }
  expect(await read()).toMatchObject({ date: { can_withdraw: true }, order: { can_cancel: true } });
  // The clock takes a duration, so the present is subtracted from the wanted moment, one DAY after
  // the event's end.
  world.clock.advance(fromApiTime(world.events.find("101")!.endDate) + DAY - +world.now());
  const { date, order } = await read();
  expect([date.can_withdraw, order.can_cancel]).toEqual([false, false]);
  // Both versions come from the latest reading, so a 409 here is due to the lateness and not to a
  // stale version.
  const late = [
    await post(`${pages.trader}/dates/${date.sales_vendor_id}/withdraw`, { expected_version: date.version }),
    await post(`${pages.team}/kit-orders/${order.id}/cancel`, { expected_version: order.version }),
  ];
  expect(late.map(({ status }) => status)).toEqual([409, 409]);
});
