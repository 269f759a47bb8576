/*
 * Drives the generic resource routes through real requests, using a small table of stalls that
 * exists only here. `withStalls` builds a new world and API for each call, so one test's writes
 * can't reach another. A test that needs other rules passes them in as overrides of the plan. The
 * expected ids and versions follow from the seeded rows and from the steps that a test has already
 * taken.
 */
import { expect, test } from "vitest";
import { Refusal } from "./answers.ts";
import { paged } from "./paging.ts";
import { addResource, type ResourcePlan } from "./resource.ts";
import { USERS } from "./seed.ts";
import { createApi } from "./server.ts";
import { table } from "./table.ts";
import { signIn } from "./test-client.ts";
import { World } from "./world.ts";

interface Stall {
  id: string;
  eventId: string;
  name: string;
  status: string;
  version: number;
}

const STALLS = "events/101/stalls";

/**
 * Stall 4 belongs to another event, so requests under event 101 must neither list it nor find it.
 */
const stalls = table<Stall>(() => [
  { id: "1", eventId: "101", name: "Crêpes", status: "open", version: 1 },
  { id: "2", eventId: "101", name: "Cider", status: "closed", version: 1 },
  { id: "3", eventId: "101", name: "Candles", status: "open", version: 1 },
  { id: "4", eventId: "102", name: "Posters", status: "open", version: 1 },
]);

/**
 * `more` is spread last, so it replaces what the plan says. A key given as undefined replaces too,
 * which is how a test gets the resource's own defaults.
 */
function withStalls(more: Partial<ResourcePlan<Stall>> = {}) {
  const world = new World();
  const app = createApi(world, (api) =>
    addResource(api, {
      path: "events/:eventId/stalls",
      table: stalls,
      may: { read: "event.salesCounts", write: "event.manage" },
      fields: { name: "" },
      version: "version",
      search: ({ name }) => [name],
      filters: ["status"],
      // `others` leaves out the row being changed, so saving a stall under its present name isn't
      // "Taken". A free name yields false, which counts as no problem.
      check: ({ name }, { others }) => ({
        name: name ? others.some((one) => one.name === name) && "Taken" : "Required",
      }),
      // `status` isn't among `fields`, so a request can't set it; a new row gets it here.
      onCreate: () => ({ status: "open" }),
      onRemove({ status }) {
        if (status === "open") throw new Refusal(422, "Close it first");
      },
      ...more,
    }).addAction("close", () => ({ status: "closed" })),
  );
  return signIn(USERS.owner, world, app);
}

test("a row is created, changed and removed, with no field but those that a request may set", async () => {
  const api = withStalls();
  // Only `name` is taken from the body. The event comes from the path, the status from `onCreate`,
  // and the id from the table.
  const { data, status } = await api.post(STALLS, { name: "Soup", id: "1", eventId: "102", status: "gone" });
  expect([status, data]).toEqual([201, { id: "1001", eventId: "101", name: "Soup", status: "open", version: 1 }]);
  const path = `${STALLS}/${data.id}`;
  // The name is the same as before, yet the version goes from 1 to 2: each accepted change counts,
  // whether or not a value differs.
  expect((await api.put(path, { data: { attributes: { name: "Soup" } } })).data.version).toBe(2);
  expect((await api.delete(path)).status).toBe(422);
  await api.post(`${path}/close`);
  expect([(await api.delete(path)).status, (await api.get(path)).status]).toEqual([204, 404]);
});

// Null puts back the default, an empty name, which `check` then calls "Required". The number fails
// on its type before `check` is asked.
test.each([
  ["Cider", "Taken"],
  [null, "Required"],
  [7, "Must be a string"],
])("the name %j is refused and changes nothing", async (name, problem) => {
  const api = withStalls();
  expect((await api.patch(`${STALLS}/1`, { name })).fields).toEqual({ name: problem });
  expect((await api.get(`${STALLS}/1`)).data).toMatchObject({ name: "Crêpes", version: 1 });
});

// Signing in is checked before the event is looked up, so a stranger gets 401 even for an event
// that doesn't exist, where the owner gets 404.
test.each([
  [USERS.stats, "GET", STALLS, 200],
  [USERS.stats, "POST", `${STALLS}/1/close`, 403],
  [USERS.doorStaff, "GET", STALLS, 403],
  [USERS.owner, "GET", `${STALLS}/4`, 404],
  [USERS.owner, "GET", "events/999/stalls", 404],
  [{ id: "nobody" }, "GET", "events/999/stalls", 401],
])("%$: a request reaches only what its user and its path may", async (user, method, path, status) => {
  expect((await withStalls().as(user).send(method, path)).status).toBe(status);
});

test.each(["version", "expected_version", "expectedVersion"])("a stale %s gets the current copy", async (name) => {
  const api = withStalls();
  await api.patch(`${STALLS}/1`, { name: "Waffles", [name]: 1 });
  // The first change has raised the version to 2, so naming 1 again is refused, and the answer
  // carries the row as "Waffles" left it.
  const stale = await api.patch(`${STALLS}/1`, { name: "Pancakes", [name]: 1 });
  expect(stale).toMatchObject({ status: 409, data: { name: "Waffles", version: 2 } });
});

test("a retried write is carried out once, and gets its first answer", async () => {
  const api = withStalls();
  const create = () => api.post(STALLS, { name: "Soup" }, { "Idempotency-Key": "a" });
  const close = () => api.post(`${STALLS}/1/close`, { request_key: "b", version: 1 });
  // The calls run in the order create, close, create, close. The second close still names version
  // 1 although the row is at 2; it succeeds because the kept answer is given before the version is
  // compared.
  expect([await create(), await close()]).toEqual([await create(), await close()]);
  // Four seeded stalls, the other event's included, and one new one.
  expect(stalls(api.world).all()).toHaveLength(5);
});

// Without a sort the newest row comes first. Page 2 of two rows each therefore holds only stall 1,
// and a page or limit that makes no sense is ignored.
test.each([
  ["", ["3", "2", "1"]],
  ["search=CREPE", ["1"]],
  ["status=open", ["3", "1"]],
  ["page=2&per_page=2", ["1"]],
  ["offset=1&limit=1", ["2"]],
  ["page=x&limit=-1", ["3", "2", "1"]],
])("the list with ?%s", async (query, ids) => {
  expect((await withStalls().get(`${STALLS}?${query}`)).data.map(({ id }: Stall) => id)).toEqual(ids);
});

// With neither given, search and filters fall back to the plain values among `fields`, here just
// `name`. Sorting falls when no direction is named: rising by status gives 2, 1, 3, which is
// turned round to 3, 1, 2.
test.each([
  ["search=CREPE", ["1"]],
  ["name=Cider", ["2"]],
  ["sort=name&direction=asc", ["3", "2", "1"]],
  ["sort=status", ["3", "1", "2"]],
])("the list of a resource that says nothing about it, with ?%s", async (query, ids) => {
  const api = withStalls({ search: undefined, filters: undefined });
  expect((await api.get(`${STALLS}?${query}`)).data.map(({ id }: Stall) => id)).toEqual(ids);
});

// `onCreate` runs when the row is already in the table, so the refusal has to take it out again.
// The list then shows event 101's three seeded stalls.
test("a row that is refused while it is made leaves nothing behind", async () => {
  const api = withStalls({
    onCreate() {
      throw new Refusal(404, "There is no such pitch");
    },
  });
  expect((await api.post(STALLS, { name: "Soup" })).status).toBe(404);
  expect((await api.get(STALLS)).data).toHaveLength(3);
});

// The first page holds stalls 3 and 2, so the cursor leads to stall 1 alone and there is no
// further one.
test("a cursor leads to the last page, here of JSON:API resources", async () => {
  const api = withStalls({ type: "stall", list: paged.cursor, perPage: 2 });
  const { next_cursor } = (await api.get(STALLS)).data;
  expect((await api.get(`${STALLS}?cursor=${next_cursor}`)).data).toMatchObject({
    items: [{ type: "stall", id: "1", attributes: { name: "Crêpes" } }],
    next_cursor: null,
  });
});

// The seeded stalls have no `userId`, so even the owner sees only the new one. Another user gets
// 404, as if the row didn't exist.
test("personal rows are nobody else's", async () => {
  const api = withStalls({ personal: true });
  const { id } = (await api.post(STALLS, { name: "Soup" })).data;
  expect((await api.get(STALLS)).data).toHaveLength(1);
  expect((await api.as(USERS.admin).get(`${STALLS}/${id}`)).status).toBe(404);
});

// The path differs from an existing one only in its parameter's name, which is enough to count as
// the same route.
test("a route that exists can't be registered again", () => {
  expect(() => createApi(new World(), ({ app }) => app.get("/api/events/:other", (c) => c.body(null)))).toThrow(
    "twice",
  );
});
