import { expect, test } from "vitest";
import { lastMessageTo } from "../../outside/messages.ts";
import { signIn } from "../../test-client.ts";
import { approvals, decideApproval } from "../../workspace/approvals.ts";
import { amend } from "../../workspace/collection.ts";
import { organisations } from "../organisations.ts";
import { namedIn, passes, passGroups } from "../passes.ts";
import { enterPass } from "./approving.ts";

test("an outside team reads why somebody whom it named gets no pass", () => {
  const { world } = signIn();
  const group = passGroups(world).all(({ organisation_id }) => organisation_id === 1)[0]!;
  const pass = passes(world).all(({ group_id }) => group_id === Number(group.id))[0]!;
  const request = approvals(world).find("5")!;
  amend(world, "approval", request, { subject_id: Number(pass.id) });
  const reason = "Two photographers are enough";
  decideApproval(world, request, { name: "Mara Lindqvist", customer_id: 1 }, { decision: "decline", reason });
  expect(lastMessageTo(world, organisations(world).find("1")!.contact_email!)).toMatchObject({ text: reason });
});

test("a pass that is given to somebody else waits for its approvers again, not one whose name is put right", async () => {
  const { world, patch } = signIn();
  const { eventId, id } = enterPass(world, { eventId: "101", person_name: "Ivy Mash", group_id: 1 });
  const pass = passes(world).find(id)!;
  const handed_over_at = "2027-01-08T12:00:00Z";
  amend(world, "pass", pass, { status: "issued", approval: { status: "approved" }, handed_over_at });
  const change = (sent: object) => patch(`event/${eventId}/passes/${id}`, sent);
  await change({ person_name: "Ivy Marsh" });
  expect(pass).toMatchObject({ status: "issued", handed_over_at });
  await change({ person_name: "Leo Finch", email: "leo@finch.example" });
  expect(pass).toMatchObject({ status: "waiting", approval: { status: "pending" }, handed_over_at: null });
});

test("whoever has a pass that was typed in isn't offered another from the lists", async () => {
  const { get, post } = signIn();
  const { data: before } = await get("event/101/passes/people");
  const { name, key } = before.find(({ source }: { source: string }) => source === "crew");
  const { data: crew } = await get("event/101/crew");
  const { email } = crew.find((row: { name: string }) => row.name === name);
  await post("event/101/passes", { person_name: name, email, credential_id: null, group_id: null });
  const { data: after } = await get("event/101/passes/people");
  expect(after.map((each: { key: string }) => each.key)).toEqual(
    before.map((each: { key: string }) => each.key).filter((each: string) => each !== key),
  );
});

test("whoever gets the last pass of an outside team isn't said to be one too many", () => {
  const { world } = signIn();
  const group = passGroups(world).all(({ organisation_id }) => organisation_id === 1)[0]!;
  group.quota = namedIn(world, group.id).length + 1;
  const ask = (person_name: string) => {
    enterPass(world, { eventId: group.eventId, person_name, group_id: Number(group.id) });
    return approvals(world).all(({ subject }) => subject.name === person_name)[0]!.facts;
  };
  expect(ask("Ivy Marsh")).toMatchObject([{ key: "group_left", count: 1 }]);
  expect(ask("Leo Finch")).toMatchObject([{ key: "group_full" }]);
});
