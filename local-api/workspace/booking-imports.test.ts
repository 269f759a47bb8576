/*
 * Follows one import of two files from upload to completion: one finds its artist by its name, the
 * other is assigned by hand.
 */
import { expect, it } from "vitest";
import { SESSION } from "../api.ts";
import { SECOND } from "../clock.ts";
import { USERS } from "../seed.ts";
import { signIn } from "../test-client.ts";

it("puts imported files with the artists that their names give, and the others where somebody says", async () => {
  const { world, app, get, post } = signIn();
  const form = new FormData();
  // Reduced to letters and digits, the first name starts with "junipervale", while "scan004pdf"
  // has no artist in it.
  for (const name of ["Juniper Vale - contract.pdf", "scan_004.pdf"]) form.append("files", new File(["x"], name));
  const session = world.sessions.create({ userId: USERS.owner.id, pendingTwoFactor: false });
  const path = "event/101/booking-imports";
  await app.request(`/api/${path}`, { method: "POST", headers: { [SESSION]: session.id }, body: form });
  expect((await get(path)).data).toMatchObject([{ status: "processing", groups: [] }]);

  // Sorting waits on the world's clock, so the test moves that on instead of waiting five seconds.
  world.clock.advance(5 * SECOND);
  const [read] = (await get(path)).data;
  expect(read).toMatchObject({ status: "needs_review", groups: [{ name: "Juniper Vale" }] });
  const [file] = read.unassigned_files;
  await post(`${path}/${read.id}/files/${file.id}/assign`, { talent_booking_id: 2 });
  expect((await get(path)).data).toMatchObject([{ status: "completed", unassigned_files: [] }]);
});
