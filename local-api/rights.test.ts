/*
 * Pins down which role a user has on an event and what that role allows. The first tests ask
 * `roleOn` directly, building teams with `joinTeam` in a new world and switching permissions off
 * on the rows that it returns. The later ones send requests as seeded users and compare status
 * codes or the fields of the answer.
 */
import { expect, test } from "vitest";
import { USERS } from "./seed.ts";
import { joinTeam, roleOn } from "./teams.ts";
import { signIn } from "./test-client.ts";
import { World } from "./world.ts";

test("the nearest enabled permission counts: the event's, its tour's, its brand's, the parent brand's", () => {
  const world = new World();
  world.brands.change("10", { parentId: "11" });
  // Listed from the nearest to the farthest, which the loop below relies on: it expects each role
  // in turn, then disables it to uncover the next.
  const given = [
    joinTeam(world, "50", "event", "102", "curator"),
    joinTeam(world, "50", "tour", "20", "stats"),
    joinTeam(world, "50", "brand", "10", "support"),
    joinTeam(world, "50", "brand", "11", "admin"),
  ];
  for (const permission of given) {
    expect(roleOn(world, "50", "event", "102")).toBe(permission.role);
    permission.enabled = false;
  }
  // With all four disabled there is no role at all, rather than a weakest one.
  expect(roleOn(world, "50", "event", "102")).toBeUndefined();
});

test("whoever is taken off an event's team doesn't reach it through a tour of their own either", () => {
  const world = new World();
  const place = joinTeam(world, "50", "event", "101", "admin");
  const tour = world.tours.create({ displayName: "Velvet", slug: "velvet", ownerId: "", eventIds: ["101"] });
  joinTeam(world, "50", "tour", tour.id, "owner");
  joinTeam(world, "49", "tour", tour.id, "stats");
  joinTeam(world, USERS.owner.id, "tour", tour.id, "admin");
  const roles = () => ["50", "49"].map((id) => roleOn(world, id, "event", "101"));
  expect(roles()).toEqual(["admin", "stats"]);
  // Only user 50's place on the event is switched off, and both tour permissions stay enabled.
  // User 49 loses the event as well, and the owner's being on the tour as admin doesn't keep it
  // within the tour's reach.
  place.enabled = false;
  expect(roles()).toEqual([undefined, undefined]);
});

test("whoever runs the house still does so at its events after joining a partner's tour with less to do", () => {
  const world = new World();
  const tour = world.tours.create({ displayName: "Velvet", slug: "velvet", ownerId: "", eventIds: ["101"] });
  joinTeam(world, "50", "event", "101", "admin");
  joinTeam(world, "50", "tour", tour.id, "owner");
  // The tour is nearer than the brand and would normally count first, as in the first test. Here
  // the weaker "stats" must not displace the role that the owner already has.
  joinTeam(world, USERS.owner.id, "tour", tour.id, "stats");
  expect(roleOn(world, USERS.owner.id, "event", "101")).toBe("owner");
});

// An admin may invite to "stats" but not to "owner", on a brand or an event alike. A role that
// doesn't exist is 422, a fault in the values and not in the right.
test.each([
  ["owner", "owner", { manufacturerId: 10 }, 201],
  ["admin", "owner", { manufacturerId: 10 }, 403],
  ["admin", "owner", { eventId: 101 }, 403],
  ["admin", "stats", { tourId: 20 }, 201],
  ["producer", "stats", { eventId: 101 }, 403],
  ["owner", "king", { eventId: 101 }, 422],
] as const)("the %s invites as %s to %o: %i", async (user, role, team, status) => {
  const attributes = { emails: ["new@example.com"], role, ...team };
  expect((await signIn(USERS[user]).post("team-invitations", { data: { attributes } })).status).toBe(status);
});

test("a brand stores only its own settings, and its bank numbers stay with those who run it", async () => {
  const api = signIn();
  const { data } = await api.patch("brands/10", {
    accountNumber: "1",
    flagIsStripeConnectFullEnabled: false,
    parentId: "11",
  });
  // The request as a whole succeeds: the flag keeps its old value and `parentId` doesn't appear,
  // without either being reported as an error.
  expect(data).toMatchObject({ accountNumber: "1", flagIsStripeConnectFullEnabled: true });
  expect(data).not.toHaveProperty("parentId");
  // Searching the whole answer as text also catches the field inside a list or a nested record.
  for (const path of ["brands", "brands/10", "events/101/brand"])
    expect(JSON.stringify((await api.as(USERS.promoter).get(path)).data)).not.toContain("accountNumber");
});

test.each([
  ["owner", 403],
  ["platformDeveloper", 403],
  ["platformSupport", 200],
] as const)("the %s asks for the support staff's notes: %i", async (user, status) => {
  expect((await signIn(USERS[user]).get("events/101/notes")).status).toBe(status);
});

// Reading and adding are separate rights: crew may see the stages but not add one, while a show
// caller may do neither.
test.each([
  ["producer", 200, 201],
  ["crew", 200, 403],
  ["showCaller", 403, 403],
  ["support", 403, 403],
] as const)("the %s reads a workspace's stages: %i, and adds one: %i", async (user, read, add) => {
  const api = signIn(USERS[user]);
  expect((await api.get("event/101/stages")).status).toBe(read);
  expect((await api.post("event/101/stages", { name: "Foyer", capacity: 40 })).status).toBe(add);
});
