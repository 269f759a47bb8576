/*
 * Follows what one person's change does to another's screen, over the event stream, the version
 * history, presence and assignments. The clients of several people share one world, made by signIn
 * and its as method. Where a test reads the stream, it opens it only after the records it needs
 * exist, so that the next message is the one under test, and cancels it at the end. The last two
 * tests use plain requests instead.
 */
import { expect, test } from "vitest";
import { SESSION } from "../api.ts";
import { SECOND } from "../clock.ts";
import { USERS } from "../seed.ts";
import { signIn, type Client } from "../test-client.ts";

const STAGE = { name: "Harbour", capacity: 900, color: "#bbbff4" };

/** What an event's stream tells somebody from now on, one by one. */
async function follow({ app, world }: Client, eventId = "103", user = USERS.owner) {
  // The session is made directly, with no second factor pending, so that the stream is read as the
  // given user and not as the client's own.
  const { id } = world.sessions.create({ userId: user.id, pendingTwoFactor: false });
  const { body } = await app.request(`/api/event/${eventId}/intelligence/stream`, { headers: { [SESSION]: id } });
  const reader = body!.pipeThrough(new TextDecoderStream()).getReader();
  // The first chunk is dropped; next() then starts with what happens after the stream has opened.
  await reader.read();
  return {
    // Takes each chunk to be one whole message; two in one chunk would not parse. JSON.parse
    // ignores the line breaks after the object.
    next: async () => JSON.parse((await reader.read()).value!.replace("data: ", "")),
    end: () => reader.cancel(),
  };
}

test("a colleague's change arrives, and one's own on the older version is refused with theirs", async () => {
  const mara = signIn();
  const callum = mara.as(USERS.producer);
  const stage = (await mara.post("event/103/stages", STAGE)).data;
  const stream = await follow(mara);

  // Both start from version 1. The producer's write makes it 2, so the owner's, still expecting 1,
  // gets a 409 along with the current record.
  await callum.patch(`event/103/stages/${stage.id}`, { name: "Quay", expected_version: 1 });
  expect(await stream.next()).toMatchObject({
    event_type: "em_entity.updated",
    resource_id: stage.id,
    data: { entity_kind: "stage", operation: "update", version: 2, payload: { name: "Quay", capacity: 900 } },
  });

  const late = await mara.patch(`event/103/stages/${stage.id}`, { name: "Dock", expected_version: 1 });
  expect(late).toMatchObject({ status: 409, body: { error: "version_conflict" }, data: { name: "Quay", version: 2 } });

  const { data: versions } = await mara.get(`event/103/intelligence/versions/stage/${stage.id}`);
  // Newest first, and exactly two: the refused change leaves no version.
  expect(versions).toMatchObject([
    { version: 2, record: { name: "Quay" }, changed_by_name: "Callum Reid" },
    { version: 1, record: { name: "Harbour" } },
  ]);
  await stream.end();
});

test("whoever corrects an outside team's address sees at once that the link sent to the old one has stopped", async () => {
  const mara = signIn();
  const team = (await mara.post("event/103/organisations", { name: "Medics", contact_email: "old@medics.example" }))
    .data;
  await mara.post(`event/103/organisations/${team.id}/link/send`);
  const stream = await follow(mara);
  await mara.patch(`event/103/organisations/${team.id}`, { contact_email: "new@medics.example" });
  expect((await stream.next()).data.payload.link.state).toBe("stopped");
  await stream.end();
});

test("an incident that is made private goes from the crew's screens, and its history names nobody to them", async () => {
  const mara = signIn();
  const stream = await follow(mara, "101", USERS.crew);
  await mara.patch("event/101/incidents/6", { people_involved: "Jo, 34" });
  expect((await stream.next()).data).toMatchObject({ operation: "update" });
  const history = await mara.as(USERS.crew).get("event/101/intelligence/versions/incident/6");
  expect(JSON.stringify(history.data)).not.toContain("Jo, 34");
  // The incident still exists, but the crew's stream reports it as deleted, with a null payload
  // that carries nothing of its content.
  await mara.patch("event/101/incidents/6", { sensitive: true });
  expect((await stream.next()).data).toMatchObject({ operation: "delete", payload: null });
  await stream.end();
});

test("people see who else is there, and who has left", async () => {
  const mara = signIn();
  // The stopped clock moves only by advance, which makes the 30 second steps exact.
  mara.world.clock.stop();
  const focus = { entity_kind: "stage", entity_id: 7, mode: "editing" };
  await mara.as(USERS.producer).post("event/103/intelligence/presence", { focus });
  const there = await mara.post("event/103/intelligence/presence", { focus: null });
  expect(there.data).toMatchObject({ self_id: Number(USERS.owner.id), viewers: [{ focus }, { focus: null }] });

  const stream = await follow(mara);
  mara.world.clock.advance(30 * SECOND);
  // Only the owner reports again. After the second step the owner's last report is 30 seconds old
  // and the producer's 60, so one viewer remains.
  await mara.post("event/103/intelligence/presence", { focus: null });
  mara.world.clock.advance(30 * SECOND);
  expect((await stream.next()).data.viewers).toHaveLength(1);
  await stream.end();
});

test("a record's owner is somebody of the team", async () => {
  const mara = signIn();
  const path = "event/103/intelligence/assignments";
  const { members } = (await mara.get(`${path}/team`)).data;
  expect(members).toContainEqual({
    customer_id: Number(USERS.producer.id),
    name: expect.any(String),
    email: USERS.producer.email,
  });
  const give = (assigned_to_customer_id: number | null) => mara.put(`${path}/stage/7`, { assigned_to_customer_id });
  // No member has the id 999, so the assignment is refused; null, further down, is accepted and
  // takes the owner away.
  expect((await give(999)).status).toBe(422);
  await give(Number(USERS.producer.id));
  expect((await mara.get(path)).data).toMatchObject([{ entity_kind: "stage", entity_id: 7 }]);
  await give(null);
  expect((await mara.get(path)).data).toEqual([]);
});

test("the teammate at hand opens a record, takes it over and renames it", async () => {
  const mara = signIn();
  const stage = (await mara.post("event/103/stages", STAGE)).data;
  // Taking over leaves the version alone and renaming raises it from 1 to 2, so 2 is expected
  // after both.
  for (const act of ["own", "rename"]) {
    const body = new URLSearchParams({ event: "103", record: `stage/${stage.id}`, name: "Quay", act });
    await mara.app.request("/_outside/teammate", { method: "POST", body });
  }
  expect((await mara.get(`event/103/stages/${stage.id}`)).data).toMatchObject({ name: "Quay", version: 2 });
  expect((await mara.get("event/103/intelligence/assignments")).data).toMatchObject([{ entity_id: stage.id }]);
  const { viewers } = (await mara.post("event/103/intelligence/presence", { focus: null })).data;
  expect(viewers[0].focus).toEqual({ entity_kind: "stage", entity_id: stage.id, mode: "viewing" });
});
