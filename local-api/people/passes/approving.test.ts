/*
 * Follows a pass through its approval: who is asked, when an issued pass has to wait again, and
 * what a team reads after a refusal. Passes are made with enterPass or through the routes,
 * changed, and then read from the table or from the lists of people. Each test signs in to begin,
 * and several keep a row in hand and read it again after a patch, which relies on rows being
 * changed in place.
 */
import { expect, test } from "vitest";
import { lastMessageTo } from "../../outside/messages.ts";
import { signIn } from "../../test-client.ts";
import { approvals, decideApproval } from "../../workspace/approvals.ts";
import { amend } from "../../workspace/collection.ts";
import { organisations } from "../organisations.ts";
import { namedIn, passes, passGroups } from "../passes.ts";
import { enterPass } from "./approving.ts";

// The same refusal is sent twice. When it was decided in a colleague's place, reasonForTeam gives
// no reason and the general sentence stands in for it.
test.each([
  [false, "Two photographers are enough"],
  [true, "Ask the event team why."],
])(
  "an outside team reads why somebody whom it named gets no pass, unless it was decided in a colleague's place (%s)",
  (isInstead, text) => {
    const { world } = signIn();
    const group = passGroups(world).all(({ organisation_id }) => organisation_id === 1)[0]!;
    const pass = passes(world).all(({ group_id }) => group_id === Number(group.id))[0]!;
    const request = approvals(world).find("5")!;
    // Once settled, the request leads to its pass by subject_id, from there to the group and then
    // to organisation 1, whose contact gets the message. Without this link the message would not
    // go to that team.
    amend(world, "approval", request, { subject_id: Number(pass.id) });
    const reason = "Two photographers are enough";
    decideApproval(
      world,
      request,
      { name: "Mara Lindqvist", customer_id: 1 },
      { decision: "decline", reason },
      isInstead,
    );
    expect(lastMessageTo(world, organisations(world).find("1")!.contact_email!)).toMatchObject({ text });
  },
);

test("a pass that is given to somebody else waits for its approvers again, not one whose name is put right", async () => {
  const { world, patch } = signIn();
  const { eventId, id } = enterPass(world, { eventId: "101", person_name: "Ivy Mash", group_id: 1 });
  const pass = passes(world).find(id)!;
  const handed_over_at = "2027-01-08T12:00:00Z";
  // Puts the pass where it has most to lose: approved, issued and already collected.
  amend(world, "pass", pass, { status: "issued", approval: { status: "approved" }, handed_over_at });
  const change = (sent: object) => patch(`event/${eventId}/passes/${id}`, sent);
  // Both names share the word "Ivy" and the address is unchanged, so isGivenAway is false and
  // nothing is reset.
  await change({ person_name: "Ivy Marsh" });
  expect(pass).toMatchObject({ status: "issued", handed_over_at });
  // Name and address both differ, so this is another person: the approval starts again and the
  // badge counts as not collected.
  await change({ person_name: "Leo Finch", email: "leo@finch.example" });
  expect(pass).toMatchObject({ status: "waiting", approval: { status: "pending" }, handed_over_at: null });
});

test("an issued pass waits for its approvers once it is in a group, or of a type, that a rule is about", async () => {
  const { world, patch, post } = signIn();
  const steps = [{ approvers: [{ customer_id: 2, name: "Tobias Okafor" }] }];
  // The rule must be there before the passes are made. It names type 1012, while each pass begins
  // with 1011 and so has no request from it.
  await post("event/101/approval-rules", { credential_ids: [1012], steps });
  const change = async (sent: object) => {
    const pass = enterPass(world, { eventId: "101", person_name: "Ivy Marsh", credential_id: 1011 });
    amend(world, "pass", pass, { status: "issued" });
    await patch(`event/101/passes/${pass.id}`, sent);
    return pass;
  };
  // Type 1012 falls under the new rule. Group 1 falls under one that was there before, as the type
  // stays 1011 in that case.
  for (const sent of [{ credential_id: 1012 }, { group_id: 1 }])
    expect(await change(sent)).toMatchObject({ status: "waiting", approval: { status: "pending" } });
  // No rule is about type 1013, so the pass stays issued and nobody is asked.
  expect(await change({ credential_id: 1013 })).toMatchObject({ status: "issued", approval: null });
});

// The same change is sent by the event team and through the outside team's own link, and both must
// treat it alike.
test.each(["event/101/passes/24", "links/organisation/demo-supplier/people/24"])(
  "a pass without an address that gets another name is somebody else's, not one that is put right (%s)",
  async (path) => {
    const { world, get, patch, post } = signIn();
    const pass = passes(world).find("24")!;
    const old = { status: "issued", qr_code: "PASS-101-24", photo_url: "/joss.jpg" };
    Object.assign(pass, old);
    await post("event/101/desk/passes/24/food-needs", { note: "Nut allergy, carries a pen", expected_version: 0 });
    // Searches for a word that is in neither of the new names, so the pass is still found after it
    // is renamed.
    const hasSaid = async () => (await get("event/101/desk/passes?search=Harbour")).data.matches[0].dietary.answered;
    // A different spelling of the same name is a correction: code, photo and food note all stay.
    await patch(path, { person_name: "Jöss Talbott" });
    expect(pass).toMatchObject(old);
    expect(await hasSaid()).toBe(true);
    // With no address to compare, a name that shares no word with the old one decides it. The code
    // gets the pass's version at its end, so the printed PASS-101-24 no longer matches.
    await patch(path, { person_name: "Leo Finch" });
    expect(pass).toMatchObject({ photo_url: null });
    expect(pass.qr_code).not.toBe(old.qr_code);
    expect(await hasSaid()).toBe(false);
  },
);

test("whoever leaves the crew loses the pass that was typed in for them, unless they are in another list", async () => {
  const { world, post, delete: remove } = signIn();
  const person = { name: "Ivy Marsh", email: "ivy@marsh.example" };
  const enter = (more: object) =>
    enterPass(world, { eventId: "101", person_name: person.name, email: person.email, ...more });
  // The first differs from the crew address only in its capital letter and still counts as the
  // same person. The second belongs to a group and the third has another address, so neither may
  // be revoked.
  const [typed, ofPress, another] = [
    { email: "Ivy@marsh.example" },
    { group_id: 1 },
    { email: "other@marsh.example" },
  ].map(enter);
  const { data: first } = await post("event/101/crew", person);
  const { data: second } = await post("event/101/crew", person);
  await remove(`event/101/crew/${first.id}`);
  // The second crew row still lists the same person, so the pass stays until that one is removed
  // too.
  expect(typed!.status).toBe("waiting");
  await remove(`event/101/crew/${second.id}`);
  expect([typed, ofPress, another].map((pass) => pass!.status)).toEqual(["revoked", "waiting", "waiting"]);
});

test("whoever has a pass that was typed in isn't offered another from the lists", async () => {
  const { get, post } = signIn();
  const { data: before } = await get("event/101/passes/people");
  const { name, key } = before.find(({ source }: { source: string }) => source === "crew");
  const { data: crew } = await get("event/101/crew");
  const { email } = crew.find((row: { name: string }) => row.name === name);
  await post("event/101/passes", { person_name: name, email, credential_id: null, group_id: null });
  const { data: after } = await get("event/101/passes/people");
  // Compares the whole list in its order, so it also fails if anybody else drops out.
  expect(after.map((each: { key: string }) => each.key)).toEqual(
    before.map((each: { key: string }) => each.key).filter((each: string) => each !== key),
  );
});

test("whoever was given the wrong pass type can be added again once that pass is declined or revoked", async () => {
  const { get, post } = signIn();
  const keys = async () => (await get("event/101/passes/people")).data.map(({ key }: { key: string }) => key);
  const [key] = await keys();
  // Each round needs the person to be on offer again, so the second also proves that the first way
  // of ending a pass freed them.
  for (const end of ["decline", "revoke"]) {
    const { data } = await post("event/101/passes/people", { keys: [key], credential_id: 1011, group_id: null });
    expect(await keys()).not.toContain(key);
    await post(`event/101/passes/${data[0].id}/${end}`, { reason: null, expected_version: data[0].version });
    expect(await keys()).toContain(key);
  }
});

test("whoever gets the last pass of an outside team isn't said to be one too many", () => {
  const { world } = signIn();
  const group = passGroups(world).all(({ organisation_id }) => organisation_id === 1)[0]!;
  // Leaves room for exactly one more: with 3 named, the quota becomes 4.
  group.quota = namedIn(world, group.id).length + 1;
  const ask = (person_name: string) => {
    enterPass(world, { eventId: group.eventId, person_name, group_id: Number(group.id) });
    return approvals(world).all(({ subject }) => subject.name === person_name)[0]!.facts;
  };
  // Her own pass is in the table by the time the places are counted, but is left out: 4 - 3 leaves
  // 1. For the next person 4 - 4 leaves 0, which reads as full.
  expect(ask("Ivy Marsh")).toMatchObject([{ key: "group_left", count: 1 }]);
  expect(ask("Leo Finch")).toMatchObject([{ key: "group_full" }]);
});
