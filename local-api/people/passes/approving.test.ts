import { expect, test } from "vitest";
import { lastMessageTo } from "../../outside/messages.ts";
import { signIn } from "../../test-client.ts";
import { approvals, decideApproval } from "../../workspace/approvals.ts";
import { amend } from "../../workspace/collection.ts";
import { organisations } from "../organisations.ts";
import { passes, passGroups } from "../passes.ts";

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
