import { expect, test } from "vitest";
import { readAttributes } from "../answers.ts";
import { DAY } from "../clock.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { createApi } from "../server.ts";
import { World } from "../world.ts";
import { links, makeLink, openLink, stopLink } from "./links.ts";

function withNotes() {
  const world = new World();
  const notes: string[] = [];
  const app = createApi(world, ({ app: api }) =>
    api.post("/api/links/approver/:token/notes", async (c) => {
      openLink(c, "approver");
      const sent = await readAttributes<{ text: string }>(c);
      return c.json({ data: oncePerRequestKey(c, world, () => notes.push(sent.text), sent) });
    }),
  );
  const link = makeLink(world, {
    kind: "approver",
    eventId: "101",
    subjectId: "1",
    person: "Nora Vance",
    endsAt: new Date(world.now().getTime() + DAY),
  });
  async function add(text: string, key: string, token = link.token) {
    const body = JSON.stringify({ text, request_key: key });
    const answer = await app.request(`/api/links/approver/${token}/notes`, { method: "POST", body });
    const { data, errors } = await answer.json();
    return errors?.[0].meta ?? data;
  }
  return { world, link, notes, add, app };
}

test("a write through a link is carried out once per key, and a used key takes no other content", async () => {
  const { notes, add, world, link } = withNotes();
  expect(await add("One", "a")).toBe(1);
  expect(await add("One", "a")).toBe(1);
  expect(await add("Two", "a")).toMatchObject({ error: "request_key_reused" });
  expect(notes).toEqual(["One"]);
  expect(links(world).find(link.id)?.openedAt).not.toBeNull();
});

test("a closed link says why, and whom to ask", async () => {
  const { add, world, link, app } = withNotes();
  expect(await add("One", "a", link.token.slice(0, 20))).toMatchObject({ error: "not_found", status: 404 });
  world.clock.advance(DAY);
  const data = { organiser: { name: "Lantern Hall" }, event: { name: expect.any(String) } };
  expect(await add("One", "a")).toMatchObject({ error: "link_expired", data });
  stopLink(world, link);
  expect(await add("One", "a")).toMatchObject({ error: "link_revoked", data });
  expect(await (await app.request("/_outside/links")).text()).toContain("Nora Vance");
});
