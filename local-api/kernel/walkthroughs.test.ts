import { expect, test } from "vitest";
import { SESSION } from "../api.ts";
import { createApi } from "../server.ts";
import { World } from "../world.ts";

test("a seen walkthrough is remembered once, for its user's next session and for nobody else", async () => {
  const world = new World();
  const api = createApi(world);
  const [mara, other] = world.users.all();
  const signedIn = (userId = "") => ({ [SESSION]: world.sessions.create({ userId, pendingTwoFactor: false }).id });
  const seenBy = async (userId?: string) =>
    (await api.request("/api/me/walkthroughs", { headers: signedIn(userId) })).json();

  const mark = { method: "POST", body: JSON.stringify({ walkthrough_id: "dashboard-home-v1" }) };
  expect((await api.request("/api/me/walkthroughs/seen", mark)).status).toBe(401);
  await api.request("/api/me/walkthroughs/seen", { ...mark, headers: signedIn(mara?.id) });
  await api.request("/api/me/walkthroughs/seen", { ...mark, headers: signedIn(mara?.id) });

  expect(await seenBy(mara?.id)).toEqual({ data: { seen: ["dashboard-home-v1"] } });
  expect(await seenBy(other?.id)).toEqual({ data: { seen: [] } });
});
