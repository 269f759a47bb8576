/*
 * Tests who a message reaches, what it says of them and which channels get to them. Most tests
 * build a World, change a few rows and ask recipientsOf or previewOf directly; those that sign in
 * make their changes through the API, because what saving does to stored messages and contacts is
 * what they are about. Rows are mostly made by copying a seeded one and replacing a few fields.
 * Expectations therefore often look at the end of a list, where new rows land, so that the seeded
 * people before them don't matter.
 */
import { expect, test } from "vitest";
import { shiftClock } from "../../../src/kernel/format/wall-clock.ts";
import { artists } from "../../artists/artists.ts";
import { programmingItems } from "../../artists/programme.ts";
import { MINUTE } from "../../clock.ts";
import { forms } from "../../events/forms/records.ts";
import { messagesOf } from "../../outside/messages.ts";
import { signIn } from "../../test-client.ts";
import { World } from "../../world.ts";
import { crew } from "../crew.ts";
import { shiftPlaces } from "../shift-places.ts";
import { shifts } from "../shifts.ts";
import { recipientsOf } from "./audience.ts";
import { messages, previewOf, send } from "./messages.ts";

test("an act's team reads the stage that the act plays on by now", () => {
  const world = new World();
  const [set] = programmingItems(world).all(({ participants }) => participants[0]?.talent_booking_id === 1);
  // Only the set is moved, not the booking, so the stage has to come from the programme at the
  // time of asking.
  programmingItems(world).change(set!.id, { venue_id: 2 });
  const [first] = recipientsOf(world, "101", { groups: [{ source: "collaborators" }] });
  expect(first!.merge).toMatchObject({ performer: "Orchid & Iron", stage: "Quay Room" });
});

test("whoever works several shifts reads of each, in the same order as their days", () => {
  const world = new World();
  for (const start of ["12 12:30", "12 18:00", "13 12:30"]) {
    const { id } = shifts(world).create({ ...shifts(world).find("3")!, starts_at: `2027-06-${start}:00` });
    // Copies of one place keep the same person, so all three shifts end up with one recipient. The
    // id is text in the shifts table and a number in shift_id, hence the Number().
    shiftPlaces(world).create({ ...shiftPlaces(world).all()[0]!, shift_id: Number(id), status: "invited" });
  }
  const told = (day?: string) => recipientsOf(world, "101", { groups: [{ source: "shifts", day }] })[0]!.merge;
  // Both shifts are on the same day, so the day is said once while the two times are joined.
  expect(told("2027-06-12")).toMatchObject({ shift_time: "12:30, 18:00", shift_day: "2027-06-12" });
  // Anchored at the end only, since seeded shifts of the same person may come earlier. The second
  // 12:30 has to stay, or the times would no longer line up with the three days below.
  expect(told().shift_time).toMatch(/12:30, 18:00, 12:30$/);
  expect(told().shift_day).toMatch(/2027-06-12, 2027-06-12, 2027-06-13$/);
});

test("a scheduled message still finds whoever chose a form's option that is replaced, and says it in its words", async () => {
  const { world, put } = signIn();
  const audience = { groups: [{ source: "forms", form_id: 1, question: "role", answers: ["bar", "gate"] }] };
  const row = messages(world).change("2", { audience })!;
  // Reads row.audience anew on each call, so it sees whatever saving the form does to the stored
  // message.
  const told = () => recipientsOf(world, "101", row.audience).map(({ merge }) => merge.answer);
  const before = told();
  // The audience holds the values "bar" and "gate", and the message says their labels.
  expect(new Set(before)).toEqual(new Set(["Bar", "Gate"]));
  // A clone, so that the world's own form stays as it was until the request changes it. The
  // version goes back with the fields.
  const { fields, version } = structuredClone(forms(world).find("1")!);
  const role = fields[0]!.attributes.fields.find(({ name }) => name === "role")!;
  role.options = role.options!.with(1, { name: "Kitchen", value: "option-4fzk" });
  expect((await put("event/101/form/1", { data: { attributes: { fields, version } } })).status).toBe(200);
  expect(told()).toEqual(before);
});

test("an act is written to before anybody has named its team", () => {
  const world = new World();
  const named = { display_name: "Tin Parade", primary_contact_email: "tin@parade.example" };
  artists(world).create({ ...artists(world).find("1")!, ...named });
  const reached = recipientsOf(world, "101", { groups: [{ source: "collaborators" }] });
  // The copied act has a new id and no advance of its own, so teamOf falls back on the booking's
  // contact. New rows are last, hence at(-1).
  expect(reached.at(-1)).toMatchObject({ email: "tin@parade.example", merge: { performer: "Tin Parade" } });
});

test("whoever has taken over as an act's contact gets its messages, and whoever was taken off its team doesn't", async () => {
  const { world, patch, post, delete: remove } = signIn();
  const reached = () => recipientsOf(world, "101", { groups: [{ source: "collaborators" }] }).map(({ email }) => email);
  const [first, ...others] = reached();
  const agent = { primary_contact_name: "Eva Newman", primary_contact_email: "eva@newman.example" };
  await patch("event/101/talent-bookings/1", agent);
  // The new contact isn't among the act's named people, so she is added right behind them and
  // before the other acts' people.
  expect(reached()).toEqual([first, agent.primary_contact_email, ...others]);
  await post("event/101/advances/1/contacts", { name: "Eva", email: agent.primary_contact_email });
  await remove("event/101/advances/1/contacts/2");
  // The booking still names her at this point. She stays out because teamOf looks at the advance's
  // former contacts as well.
  expect(reached()).toEqual([first, ...others]);
});

test("an act that nobody knows how to reach counts among those who don't get a message", () => {
  const world = new World();
  const unreachable = { primary_contact_email: null, primary_contact_phone: null };
  artists(world).create({ ...artists(world).find("1")!, ...unreachable });
  const audience = { groups: [{ source: "collaborators" }] };
  const draft = {
    subject: "Your set",
    body: "Hello",
    sms_text: null,
    scheduled_for: null,
    sms_countries: [],
    audience,
    channels: ["email"],
  };
  // With neither an email nor a phone the act still yields a recipient. Dropping it earlier would
  // make this count 0, and the sender wouldn't learn of it.
  expect(previewOf(world, "101", draft).shown.no_contact_count).toBe(1);
});

test.each([
  ["United Kingdom", "+44 7700 900123", "+49 151 90100001"],
  ["Germany", "+49 151 90100001", "+44 7700 900123"],
  ["United States", "(614) 555-0155", "+44 7700 900123"],
])("at an event in %s, texts go to its own country's numbers, one for each person", (country, own, foreign) => {
  const world = new World();
  const event = world.events.find("101")!;
  world.events.change("101", { venue: { ...event.venue!, country } });
  // Three new crew members: one with a number of the event's country, one with a foreign number,
  // and one who wrote two numbers into the same field.
  for (const phone of [own, foreign, `${own} / 07700 900201`]) crew(world).create({ ...crew(world).find("1")!, phone });
  const draft = { subject: null, body: null, sms_text: "Gates at 7", sms_countries: [], scheduled_for: null };
  const { people } = previewOf(world, "101", {
    ...draft,
    audience: { groups: [{ source: "crew" }] },
    channels: ["sms"],
  }).shown;
  // The third gets no text although the first of the two numbers is a home one, because numberOf
  // gives nothing for two numbers.
  expect(people.slice(-3).map(({ sms }) => sms)).toEqual([true, false, false]);
});

test("an agent of two acts gets the same words once, and those that name each act for each", () => {
  const world = new World();
  const agent = { primary_contact_name: "Eva Newman", primary_contact_phone: "+44 7700 900123" };
  // The two addresses differ only in their capital letter and the phone is the same, so both acts
  // lead to one person by either channel. Each act's name is its address, which makes {performer}
  // differ between them.
  for (const email of ["eva@newman.example", "Eva@newman.example"])
    artists(world).create({
      ...artists(world).find("1")!,
      ...agent,
      display_name: email,
      primary_contact_email: email,
    });
  const letters = (body: string) => {
    const sender = { name: "Mara Lindqvist", email: "mara@lanternhall.example" };
    const audience = { groups: [{ source: "collaborators" }] };
    const draft = { eventId: "101", audience, channels: ["email", "sms"], subject: body, body, sms_text: body, sender };
    send(world, { ...draft, sms_countries: [], scheduled_for: null, audience_label: null });
    world.clock.advance(MINUTE);
    // This counts all that has been sent so far, so the second call includes what the first one
    // sent.
    return messagesOf(world).all(({ to, subject }) => /eva@newman|900123/i.test(to) && subject.startsWith("Curfew"));
  };
  // One email and one text, though two acts were chosen.
  expect(letters("Curfew is at 23:00")).toHaveLength(2);
  // The 2 from before, and now two emails and two texts, since the words differ by act.
  expect(letters("Curfew for {performer} is at 23:00")).toHaveLength(2 + 4);
});

test("a scheduled message to the people on a day's shifts still reaches them once the event has moved", async () => {
  const { world, patch } = signIn();
  const { startDate, endDate } = world.events.find("101")!;
  const day = startDate!.slice(0, 10);
  const audience = { groups: [{ source: "shifts", day }, { source: "crew" }] };
  const [sent, planned] = ["1", "2"].map((id) => messages(world).change(id, { audience, audience_label: day })!);
  // Only the shifts group is asked. The crew group reaches its people on any day and would hide a
  // day that no longer fits.
  const reached = () =>
    recipientsOf(world, "101", { groups: planned!.audience.groups!.slice(0, 1) }).map(({ key }) => key);
  const before = reached();
  // Two empty lists would be equal as well, so this makes sure that the comparison below says
  // something.
  expect(before.length).toBeGreaterThan(1);
  const [start, end] = [startDate!, endDate!].map((time) => shiftClock(time, { days: 1 }));
  await patch("events/101", { startDate: start, endDate: end });
  expect(reached()).toEqual(before);
  // Only the scheduled message loses the label with the old day; the one already sent keeps what
  // it said then.
  expect([planned!.audience_label, sent!.audience_label]).toEqual([null, day]);
});
