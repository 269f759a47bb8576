/*
 * Drives an event's proposals through the test client, and checks which of them are open and what
 * deciding on them does. Requests go through get, post, patch and delete, while the world is also
 * changed and read directly, to move the clock or look at the last e-mail. Most tests list the
 * proposals, change something elsewhere and list them again, because whether one is still wanted
 * is worked out at each listing. The expected versions go up by one with each decision on the same
 * proposal, so the order of calls matters.
 */
import { expect, test } from "vitest";
import { advances } from "../artists/advances.ts";
import { contracts } from "../artists/contracts.ts";
import { DAY, HOUR } from "../clock.ts";
import { lastMessageTo, SILENT_HOST } from "../outside/messages.ts";
import { USERS } from "../seed.ts";
import { signIn } from "../test-client.ts";
import { fromApiTime } from "../times.ts";
import { changeOffer, offerTo } from "../venue-operations/offers.ts";
import { onApproval, openProposals, proposeToTeam } from "./proposals.ts";

/**
 * The tests that enter a proposal of their own use event 103. The one about a stopped kind expects
 * an empty list at its end, so nothing else may be open for this event.
 */
const path = "event/103/today/proposals";

test("an email of unknown outcome goes again only where somebody says so", async () => {
  const { post, world } = signIn();
  // The send_email action compares the end of each address with SILENT_HOST, and that is what
  // makes the outcome uncertain.
  const to = `hire${SILENT_HOST}`;
  const payload = { to: [to], subject: "Data sheet", body_text: "Can you send it?" };
  const { id } = proposeToTeam(world, "103", { kind: "paper", title: "Ask", action: "send_email", payload })!;
  const approve = (sent: object) => post(`${path}/${id}/approve`, sent);
  // The message does go out here. The action sends first and then reports "send_uncertain", so the
  // proposal is failed although there is a message to find.
  expect((await approve({ expected_version: 1 })).data).toMatchObject({
    status: "failed",
    error_code: "send_uncertain",
  });
  const first = lastMessageTo(world, to);
  // Without confirm_resend, the action returns the stored error code before it sends. The proposal
  // fails again, which still takes it from version 2 to 3.
  await approve({ expected_version: 2 });
  // toBe compares identity, so a second message with the same words would be noticed.
  expect(lastMessageTo(world, to)).toBe(first);
  expect((await approve({ expected_version: 3, confirm_resend: true })).data.status).toBe("approved");
  expect(lastMessageTo(world, to)).not.toBe(first);
});

test("what was settled otherwise isn't asked for any more, and approving it then sends nothing", async () => {
  const { get, post, world } = signIn();
  const titles = async () =>
    (await get("event/101/today/proposals")).data.map(({ title }: { title: string }) => title) as string[];
  // This is the table's own row and not an answer from the API, so setting its status below
  // changes what the proposal's check sees.
  const contract = contracts(world).all(({ eventId, status }) => eventId === "101" && status === "sent")[0]!;
  const day = world.events.find("101")!.startDate!.slice(0, 10);
  world.events.change("101", { startDate: `${day} 20:30:00` });
  // The list is sorted by impact, so its first entry is one of the most pressing.
  const [reminder] = (await get("event/101/today/proposals")).data;
  expect(reminder.title).toContain("contract");
  contract.status = "voided";
  expect(await titles()).not.toContain(reminder.title);
  // Leaving the list doesn't write to the proposal, so it is still at version 1. Approving checks
  // again whether it is wanted and never reaches the sending.
  const { data } = await post(`event/101/today/proposals/${reminder.id}/approve`, { expected_version: 1 });
  expect(data).toMatchObject({ status: "failed", error_code: "plan_changed_since" });
  expect(lastMessageTo(world, reminder.payload.to[0])).toBeUndefined();

  // A failed proposal is listed without asking whether it is still wanted, so it outlasts even the
  // cancellation that clears the others.
  world.events.change("101", { flagCancelled: true });
  // What failed stands there until somebody takes it off.
  expect(await titles()).toEqual([reminder.title]);
});

test("after the show, nothing is urgent that was to prepare it, and what is left to do still is", async () => {
  const { get, world } = signIn();
  const end = fromApiTime(world.events.find("101")!.endDate);
  const asked = async () => {
    // The answer is thrown away. The request is made for what it does to the world before the
    // table is read directly.
    await get("event/101/today");
    return openProposals(world, "101").flatMap(({ kind, title }) => (kind === "late_task" ? title : []));
  };
  const waiting = async () => (await get("event/101/approvals/summary")).data.waiting_for_you;
  // The clock is moved by a duration, so the present is subtracted to arrive one hour before the
  // end.
  world.clock.advance(end - HOUR - +world.now());
  expect([(await asked()).length > 1, (await waiting()) > 0]).toEqual([true, true]);
  // Seven days from one hour before the end is six days and 23 hours after it.
  world.clock.advance(7 * DAY);
  const left = ["Send the invoices to the sponsors", "Thank the volunteers"];
  // Comparing whole arrays also checks that there are two titles, in this order.
  expect(await asked()).toEqual(left.map((task) => expect.stringContaining(task)));
  expect(await waiting()).toBe(0);
});

test("agents aren't asked for what they have answered, by email or on their act's page", async () => {
  const { get, patch, post, world } = signIn();
  const chased = async () =>
    (await get("event/101/today/proposals")).data
      .map(({ title }: { title: string }) => title)
      .filter((title: string) => /DJ Marigold|Tin Harbour/.test(title));
  expect(await chased()).toHaveLength(2);
  changeOffer(world, offerTo(world, "6")!, { reply_suggestion: { answer: "accepted", quote: "Yes" } });
  // This has to come before the advance of booking 5 is looked up and one of its sections filled
  // in.
  await post("event/101/advances/prepare");
  const advance = advances(world).all(({ talent_booking_id }) => talent_booking_id === 5)[0]!;
  const { id } = advance.sections.find(({ section_key }) => section_key === "arrival_departure")!;
  await patch(`event/101/advances/${advance.id}/sections/${id}`, { fields: { arrival: "Two vans at 15:00" } });
  expect(await chased()).toEqual([]);
});

test("nobody is told that their deposit is late once it is paid, wherever that was entered", async () => {
  const { get, post } = signIn();
  const isProposed = async () =>
    (await get("event/101/today/proposals")).data.some(({ kind }: { kind: string }) => kind === "late_payment");
  const payeesPath = "brand/10/banking/events/101/payees";
  const { suggestions } = (await get(payeesPath)).body;
  const deposit = suggestions.find(({ name }: { name: string }) => name === "The Saltmarsh Choir");
  const { item } = (await post(payeesPath, { ...deposit, request_id: "request_deposit" })).body;
  // Entering the payee isn't paying, so the reminder stands until the payment is marked.
  expect(await isProposed()).toBe(true);
  await post(`${payeesPath}/${item.payee_id}/mark-paid-elsewhere`, { expected_version: 1 });
  expect(await isProposed()).toBe(false);
});

test("a contract says that its agent was reminded, also where the assistant did so", async () => {
  const { get, post } = signIn();
  const [reminder] = (await get("event/101/today/proposals")).data;
  await post(`event/101/today/proposals/${reminder.id}/approve`, { expected_version: 1 });
  const { data } = await get("event/101/contracts");
  // Approving runs the proposal's settle step once the e-mail has gone out, and exactly one
  // contract may carry the mark.
  expect(data.filter((contract: { reminded_at: string | null }) => contract.reminded_at)).toHaveLength(1);
});

test("once the show is over, nobody is asked for what it needed", async () => {
  const { get, world } = signIn();
  world.clock.advance(10 * DAY);
  const { data } = await get("event/101/today/proposals");
  const titles = data.map(({ title }: { title: string }) => title);
  expect(titles).toContain("Thank the crew and return what was hired");
  expect(titles).not.toContain("Ask the fog machine hire for its safety data sheet");
  expect(titles.filter((title: string) => / drives /.test(title))).toEqual([]);
});

test("nobody is written to about an act that was removed, or for which somebody else speaks by now", async () => {
  const { delete: remove, get, patch } = signIn();
  const about = async (name: string) =>
    (await get("event/101/today/proposals")).data.filter(({ title }: { title: string }) => title.includes(name)).length;
  expect(await about("DJ Marigold")).toBe(1);
  // The proposal names the booking in its evidence, and one whose booking can't be found is no
  // longer wanted.
  await remove("event/101/talent-bookings/6");
  expect(await about("DJ Marigold")).toBe(0);
  expect(await about("Mira Solberg")).toBe(1);
  // Booking 4 still exists here, so it isn't a missing act that takes this proposal away, but the
  // changed contact.
  await patch("event/101/talent-bookings/4", { primary_contact_email: "nina@agents.example" });
  expect(await about("Mira Solberg")).toBe(0);
});

test("whoever switches off what the assistant can do isn't asked to approve it", async () => {
  const { get, patch, post } = signIn();
  const actions = async () =>
    new Set((await get("event/101/today/proposals")).data.map(({ action }: { action: string }) => action));
  expect(await actions()).toEqual(new Set(["send_email", "create_tasks"]));
  // The tool has the same name as the proposals' action. They are hidden and not deleted, which is
  // why switching it on again brings them back.
  await patch("brand/10/event/101/tools/send_email", { enabled: false });
  expect(await actions()).toEqual(new Set(["create_tasks"]));
  // The page then says that nobody has told the owner.
  const match = { found_id: 1, report_id: 1 };
  expect((await post("event/101/lost-property/matches/confirm", match)).data).toEqual({ email_drafted: false });
  await patch("brand/10/event/101/tools/send_email", { enabled: true });
  expect(await actions()).toEqual(new Set(["send_email", "create_tasks"]));
});

test("another area's proposal is carried out by that area, and a stopped kind doesn't come back", async () => {
  const { post, get, world } = signIn();
  // The handlers are kept in one map for the whole module, not per world, so this one stays for
  // later tests in the file.
  onApproval("replan", () => "plan_changed_since");
  const propose = () => proposeToTeam(world, "103", { kind: "replan", title: "Move the pickup", action: "replan" });
  const { id } = propose()!;
  const failed = await post(`${path}/${id}/approve`, { expected_version: 1 });
  expect(failed.data).toMatchObject({ status: "failed", error_code: "plan_changed_since" });
  // A failed proposal can still be decided on. The failed approval made it version 2, and
  // stop_kind notes "103/replan" as stopped.
  await post(`${path}/${id}/reject`, { expected_version: 2, stop_kind: true });
  expect(propose()).toBeUndefined();
  expect((await get(path)).data).toEqual([]);
});

test("what is about money is only named to those who don't see the event's finances", async () => {
  const { data } = await signIn(USERS.crew).get("event/101/today/proposals");
  const redacted = data.filter(({ redacted }: { redacted: boolean }) => redacted);
  // toMatchObject also compares the length of arrays, so exactly one proposal may be redacted.
  expect(redacted).toMatchObject([{ kind: "late_payment", payload: {}, evidence: [] }]);
});
