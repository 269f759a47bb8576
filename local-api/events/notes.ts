import type { Context } from "hono";
import type { EventNote } from "../../src/events/notes/event-notes.ts";
import { readAttributes, Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { eventFor } from "../rights.ts";
import { table } from "../table.ts";
import { toApiTime } from "../seed.ts";

type NoteRow = EventNote & { eventId: string };

const notes = table<NoteRow>((world) => [
  {
    id: "1",
    eventId: "101",
    note: "The balcony is reached by stairs only. Offer step-free places on the main floor to anybody who asks.",
    createdBy: "Priya Nair",
    creatorEmail: "priya@kestrune.example",
    createdAt: toApiTime(world.now()),
    updatedAt: toApiTime(world.now()),
  },
]);

export function addEventNoteRoutes({ app, world }: Api): void {
  const now = () => toApiTime(world.now());
  const eventIdOf = (c: Context) => eventFor(c, "event.notes").id;

  function noteOf(c: Context): NoteRow {
    const eventId = eventIdOf(c);
    const note = notes(world).find(c.req.param("noteId"));
    if (note?.eventId !== eventId) throw new Refusal(404, "This note doesn't exist any more");
    return note;
  }
  async function textOf(c: Context): Promise<string> {
    const note = (await readAttributes<{ note?: string }>(c)).note?.trim();
    if (!note) throw new Refusal(422, "Validation failed", { fields: { note: "Required" } });
    return note;
  }

  app.get("/api/events/:id/notes", (c) => {
    const id = eventIdOf(c);
    return c.json({
      data: notes(world)
        .all(({ eventId }) => eventId === id)
        .toReversed(),
    });
  });

  app.post("/api/events/:id/notes", async (c) => {
    const { firstName, lastName, email } = userOf(c, world);
    const written = { createdBy: `${firstName} ${lastName}`, creatorEmail: email, createdAt: now(), updatedAt: now() };
    return c.json({ data: notes(world).create({ eventId: eventIdOf(c), note: await textOf(c), ...written }) }, 201);
  });

  app.patch("/api/events/:id/notes/:noteId", async (c) =>
    c.json({ data: notes(world).change(noteOf(c).id, { note: await textOf(c), updatedAt: now() }) }),
  );

  app.delete("/api/events/:id/notes/:noteId", (c) => {
    notes(world).remove(noteOf(c).id);
    return c.body(null, 204);
  });
}
