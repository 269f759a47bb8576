import { expect, test } from "vitest";
import { DAY, MINUTE } from "../../clock.ts";
import { lastMessageTo } from "../../outside/messages.ts";
import { USERS } from "../../seed.ts";
import { joinTeam, ownTeamOf } from "../../teams.ts";
import { signIn } from "../../test-client.ts";
import { addManyApplications, applicantOf, applications, teamRoleOf } from "./records.ts";

const LIST = "events/101/promoter-applications";
const chosen = (version: number) => ({ application_ids: [101], versions: { 101: version } });

test("an approval is mailed only once it can't be undone, and an undone one never", async () => {
  const api = signIn(USERS.owner);
  const row = applications(api.world).find("101")!;
  const mail = () => lastMessageTo(api.world, applicantOf(api.world, row).email)?.subject;
  const approve = (version: number) =>
    api.post(`${LIST}/decisions`, { decision: "approve", notify_applicant: true, ...chosen(version) });

  expect((await approve(0)).data).toMatchObject({ skipped: [{ reason: "moved" }] });
  await approve(1);
  await api.post(`${LIST}/undo`, chosen(2));
  api.world.clock.advance(MINUTE);
  expect([teamRoleOf(api.world, row), mail()]).toEqual([undefined, undefined]);

  await approve(3);
  api.world.clock.advance(MINUTE);
  expect((await api.post(`${LIST}/undo`, chosen(4))).data).toMatchObject({ skipped: [{ reason: "undo_expired" }] });
  expect([teamRoleOf(api.world, row), mail()]).toEqual(["promoter", expect.stringContaining("now a promoter")]);
});

test("a promoter reviews nothing, and an event's admin approves for that event alone", async () => {
  const api = signIn(USERS.promoter);
  expect((await api.get(LIST)).status).toBe(403);
  joinTeam(api.world, USERS.promoter.id, "event", "101", "admin");
  const { body } = await api.post(`${LIST}/decisions`, { decision: "approve", scope: "brand", ...chosen(1) });
  expect(body).toMatchObject({ code: "brand_scope_not_allowed" });
  expect((await api.get(`${LIST}/107`)).status).toBe(404);
});

test("nobody is approved without the commission that was chosen for them", async () => {
  const api = signIn(USERS.owner);
  const commission = { mode: "structure", structure_id: 4 };
  const { body } = await api.post(`${LIST}/decisions`, { decision: "approve", commission, ...chosen(1) });
  expect([body.code, applications(api.world).find("101")!.status]).toEqual(["structure_archived", "applied"]);
});

test("a decision on every match leaves alone what changes before it is reached", async () => {
  const api = signIn(USERS.owner);
  addManyApplications(api.world, "101", 4000);
  const seen = { filter: { status: "applied" }, as_of: api.world.now().toISOString(), expected_total: 4008 };
  expect((await api.post(`${LIST}/decisions`, { decision: "decline", ...seen })).status).toBe(200);
  await api.post(`${LIST}/decisions`, { decision: "request_info", message: "More?", ...chosen(1) });
  api.world.clock.advance(MINUTE);
  expect((await api.get(LIST)).body).toMatchObject({ meta: { counts: { applied: 0, needs_info: 2, declined: 4008 } } });
});

test("a removed promoter has dates in the team's history, and waits 30 days before applying again", async () => {
  const api = signIn(USERS.owner);
  const { id, firstName, lastName, email } = applicantOf(api.world, applications(api.world).find("101")!);
  await api.post(`${LIST}/decisions`, { decision: "approve", ...chosen(1) });
  await api.delete(`permissions/${ownTeamOf(api.world, "event", "101").at(-1)!.id}`);
  expect((await api.get(`brands/10/relationships/promoters/${id}`)).data).toMatchObject({
    promoter: { memberships: [{ active: false, joined_at: expect.any(String), removed_at: expect.any(String) }] },
  });

  const answers = { firstName, lastName, email, social_profiles: "a", city: "b", country: "c", promotion_plan: "d" };
  const apply = () => api.app.request("/_outside/apply/101", { method: "POST", body: new URLSearchParams(answers) });
  expect((await apply()).status).toBe(422);
  api.world.clock.advance(30 * DAY);
  expect((await apply()).status).toBe(200);
});
