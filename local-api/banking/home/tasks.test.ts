/*
 * Follows one trust request through the task queue, where reading the tasks is what opens and
 * resolves them.
 */
import { expect, it } from "vitest";
import { signIn } from "../../test-client.ts";
import { beneficiaries } from "../beneficiaries.ts";

it("opens a task again when its cause returns, unless somebody has resolved it", async () => {
  const { world, get, post } = signIn();
  const path = "brand/10/banking/action-center/tasks";
  const recipient = beneficiaries(world).all(({ trust }) => trust.state === "requested")[0]!;
  async function statusWhile(state: typeof recipient.trust.state) {
    recipient.trust.state = state;
    await get(path);
    return (await get(`${path}/trust_requested-${recipient.id}`)).body.item;
  }
  expect((await statusWhile("requested")).status).toBe("open");
  expect((await statusWhile("trusted")).status).toBe("resolved");
  // The version is the length of the history, here 3: opened, resolved, opened.
  const { status, version } = await statusWhile("requested");
  expect(status).toBe("open");

  await post(`${path}/trust_requested-${recipient.id}/resolve`, { expected_version: version, note: "Called them" });
  // The cause is still there, but the last entry names a person, so the task stays closed.
  expect((await statusWhile("requested")).status).toBe("resolved");
});
