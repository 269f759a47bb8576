import type { Context } from "hono";
import type { GuestDraft } from "../../src/auth/guest-draft/guest-draft-service.ts";
import { readAttributes, Refusal } from "../answers.ts";
import { userOf, type Api } from "../api.ts";
import { brandFor } from "../rights.ts";
import { seedEvents, slugOf } from "../seed.ts";
import { table } from "../table.ts";
import type { EventRow, World } from "../world.ts";
import { newToken } from "./one-time.ts";
import { visitorOf } from "./team-invitations.ts";

const drafts = table<{ id: string; draft: GuestDraft; userId?: string }>();

/** A brand's draft event of that name; what the values leave out is as in the seeded draft. */
export function createDraftEvent(world: World, ownerId: string, displayName: string, values: Partial<EventRow> = {}) {
  const model = seedEvents(world.now()).find((event) => event.flagDraft);
  if (!model) throw new Error("The seed has no draft event.");
  const names = { displayName, shortName: displayName.slice(0, 17), slug: slugOf(displayName), descriptions: {} };
  return world.events.create({ ...model, ...names, ...values, ownerId });
}

export function addGuestDraftRoutes({ app, world }: Api): void {
  async function find(c: Context) {
    const row = drafts(world).find((await readAttributes<{ token?: string }>(c)).token);
    return !row?.userId || row.userId === visitorOf(c, world)?.id ? row : undefined;
  }

  async function open(c: Context) {
    const row = await find(c);
    if (!row) throw new Refusal(410, "This draft is no longer there");
    return row;
  }

  app.post("/api/guest-event-drafts/save", async (c) => {
    const { values, displayName, templateId } = await readAttributes<GuestDraft>(c);
    const { id } = drafts(world).add({
      id: newToken(),
      ...(await find(c)),
      draft: { values, displayName, templateId },
    });
    return c.json({ data: { token: id } });
  });

  app.post("/api/guest-event-drafts/pending", async (c) => c.json({ data: (await open(c)).draft }));

  app.post("/api/guest-event-drafts/claim", async (c) => {
    const row = await open(c);
    row.userId = userOf(c, world).id;
    return c.json({ data: row.draft });
  });

  app.post("/api/guest-event-drafts/claim-into-brand", async (c) => {
    userOf(c, world);
    const { id, draft } = await open(c);
    const { brandId } = await readAttributes<{ brandId?: string }>(c);
    const brand = brandFor(c, "brand.createEvents", String(brandId));
    drafts(world).remove(id);
    const event = createDraftEvent(world, brand.id, draft.displayName);
    return c.json({ data: { eventId: event.id, templateId: draft.templateId } });
  });
}
