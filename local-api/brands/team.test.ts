/*
 * Sends requests to the local API as seeded users and checks the status, or the role that somebody
 * ends up with. Most of the scenarios read that role with `roleOn` from the client's world, so
 * they test what was stored and not what an answer claims. `api.as` switches the user within a
 * scenario, so that one person can invite and another accept.
 */
import { expect, test } from "vitest";
import { USERS } from "../seed.ts";
import { permissions, roleOn } from "../teams.ts";
import { signIn } from "../test-client.ts";

/**
 * Ids of permission rows, as they go into the path `permissions/:id`. They aren't user ids.
 */
const [OWNER, ADMIN, PRODUCER] = ["1", "2", "3"];

// A row without a role sends a DELETE. 403 means that the user lacks the right, 422 that a rule
// forbids the change: the only owner can't step down, and nobody can hand out "agent".
test.each([
  ["admin", ADMIN, "owner", 403],
  ["admin", OWNER, "stats", 403],
  ["admin", OWNER, undefined, 403],
  ["owner", OWNER, "admin", 422],
  ["owner", OWNER, undefined, 422],
  ["producer", PRODUCER, "admin", 403],
  ["admin", PRODUCER, "agent", 422],
  ["admin", PRODUCER, undefined, 204],
] as const)("the %s gives permission %s the role %s: %i", async (user, id, role, status) => {
  const answer = await signIn(USERS[user]).send(role ? "PUT" : "DELETE", `permissions/${id}`, role && { role });
  expect(answer.status).toBe(status);
});

test("an owner steps down once there is another", async () => {
  const api = signIn();
  await api.put(`permissions/${ADMIN}`, { role: "owner" });
  // Works only after the line before. With a single owner this request would get the 422 of the
  // table above.
  await api.put(`permissions/${OWNER}`, { role: "admin" });
  expect([USERS.owner, USERS.admin].map(({ id }) => roleOn(api.world, id, "brand", "10"))).toEqual(["admin", "owner"]);
});

test("trying out an event's promoter link doesn't make the brand's owner its promoter", async () => {
  const api = signIn();
  // Asking for the generic invitation also makes the link if the event has none yet.
  const [link] = (await api.get("event/101/members/invitations?filter[type]=generic")).data;
  await api.post("team-invitations/accept", { token: link.attributes.token });
  expect(roleOn(api.world, USERS.owner.id, "event", "101")).toBe("owner");
});

test("an administrator of the brand who is invited to scan at an event still manages it", async () => {
  const api = signIn();
  await api.post("team-invitations", { eventId: 101, emails: [USERS.admin.email], role: "staff" });
  const [invitation] = (await api.get("event/101/members/invitations")).data;
  expect((await api.as(USERS.admin).post("team-invitations/accept", { token: invitation.id })).status).toBe(200);
  expect(roleOn(api.world, USERS.admin.id, "event", "101")).toBe("admin");
});

test("an invitation that somebody of the team opens still waits for whom it was sent to", async () => {
  const api = signIn();
  await api.post("team-invitations", { eventId: 101, emails: ["noor@newcomers.example"], role: "admin" });
  const [invitation] = (await api.get("event/101/members/invitations")).data;
  const accept = (user: { id: string }) => api.as(user).post("team-invitations/accept", { token: invitation.id });
  // The refusal must leave the invitation pending, or the next accept would fail too.
  expect((await accept(USERS.owner)).status).toBe(403);
  expect((await accept(USERS.capitalProvider)).status).toBe(200);
  expect(roleOn(api.world, USERS.capitalProvider.id, "event", "101")).toBe("admin");
});

test("whoever was removed doesn't come back by a link for anybody", async () => {
  const api = signIn();
  const [link] = (await api.get("event/101/members/invitations?filter[type]=generic")).data;
  const accept = () => api.as(USERS.promoter).post("team-invitations/accept", { token: link.attributes.token });
  expect((await accept()).status).toBe(200);
  // Permission rows of the brand are removed here, so the second try with the same link meets a
  // person who was taken out.
  for (const { id } of permissions(api.world).all((row) => row.userId === USERS.promoter.id && row.scopeId === "10"))
    await api.delete(`permissions/${id}`);
  expect((await accept()).status).toBe(403);
});

test("a tour takes only the events that its editor runs, and none from somebody unverified", async () => {
  const api = signIn(USERS.admin);
  // One event out of the editor's reach refuses the whole list, 102 included.
  expect((await api.put("tour/20", { events: [{ id: "102" }, { id: "105" }] })).status).toBe(403);
  expect((await api.put("tour/20", { events: [{ id: "102" }, { id: "101" }] })).status).toBe(200);
  expect((await api.as(USERS.promoter).post("tour", { displayName: "Mine", slug: "mine" })).status).toBe(403);
});
