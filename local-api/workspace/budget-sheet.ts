// The older budget sheet of an event. The workspace's budget knows nothing of it.
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields, toResource } from "../answers.ts";
import type { Api } from "../api.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { addResource } from "../resource.ts";
import { userFor } from "../rights.ts";
import { table } from "../table.ts";
import { toApiTime } from "../times.ts";
import type { World } from "../world.ts";

/**
 * Sections form a tree through parentId, with null at the top. Ids are strings but parentId is a
 * number, so code that walks the tree converts before it compares.
 */
interface SectionRow {
  id: string;
  eventId: string;
  name: string;
  /** A number, as the API writes ids here. */
  parentId: number | null;
  /**
   * Set for sections made through the API; the seeded ones have none.
   */
  createdAt?: string;
}
interface ItemRow {
  id: string;
  sectionId: string;
  name: string;
  /**
   * A decimal amount as text, such as "240.50", not a count of minor units.
   */
  cost: string;
  costCurrency: string | null;
  category: string;
  type: string;
  responsibleUsers: string[] | null;
}

const sections = table<SectionRow>(() => [
  { id: "1", eventId: "101", name: "Venue", parentId: null },
  { id: "2", eventId: "101", name: "Crew", parentId: 1 },
  { id: "3", eventId: "101", name: "Sponsors", parentId: null },
]);
const item = (id: string, sectionId: string, name: string, cost: string, category: string, more = {}): ItemRow => ({
  id,
  sectionId,
  name,
  cost,
  costCurrency: "GBP",
  category,
  type: "expense",
  responsibleUsers: null,
  ...more,
});
const items = table<ItemRow>(() => [
  item("1", "1", "Hall hire", "1800", "Venue_Hire", { responsibleUsers: ["1"] }),
  item("2", "1", "Cleaning", "240.50", "Vendor"),
  item("3", "2", "Stage hands", "620", "Crew", { responsibleUsers: ["21"] }),
  item("4", "3", "Harbour Brewing", "2500", "Inbound_Sponsorship", { type: "revenue" }),
]);

/**
 * Nests the subsections and their items to any depth: Venue comes with Crew inside it, and Crew
 * with its stage hands. This ends because the tree can't loop: a parent must exist before its
 * child is made, and the routes here never change a parentId.
 */
function showSection(world: World, { id, ...section }: SectionRow): object {
  return {
    ...section,
    id: Number(id),
    items: items(world).all(({ sectionId }) => sectionId === id),
    subsections: sections(world)
      .all(({ parentId }) => parentId === Number(id))
      .map((each) => showSection(world, each)),
  };
}

/**
 * Works from the bottom up. Removing Venue takes Crew and its item first, then Venue's own items,
 * then Venue. An item left without its section could no longer be reached, as the item routes look
 * up the section first.
 */
function removeSection(world: World, id: string): void {
  for (const each of sections(world).all(({ parentId }) => parentId === Number(id))) removeSection(world, each.id);
  for (const each of items(world).all(({ sectionId }) => sectionId === id)) items(world).remove(each.id);
  sections(world).remove(id);
}

export function addBudgetSheetRoutes(api: Api): void {
  const { app, world } = api;

  addResource(api, {
    path: "event/:eventId/budget-section",
    table: sections,
    may: "event.manage",
    type: "budget_section",
    only: ["list", "create"],
    fields: { name: "", parentId: null },
    // The parent must be a section of the same event, otherwise one event's section would show up
    // inside another's budget.
    check: ({ name, parentId, eventId }) => ({
      name: !name.trim() && "Enter a name",
      parentId: !!parentId && sections(world).find(parentId)?.eventId !== eventId && "This section is gone",
    }),
    onCreate: () => ({ createdAt: toApiTime(world.now()) }),
    // Subsections already come inside their parents through show, so listing them here too would
    // give them twice.
    arrange: (rows) => rows.filter(({ parentId }) => !parentId),
    show: (section) => showSection(world, section) as { id: number },
  });

  /** The section that a request names, or that of the item, for those who manage its event. */
  function sectionFor(c: Context, id: string | undefined): SectionRow {
    // The paths of these routes have no event id, so the event whose rights count is read from the
    // stored section. That is why the lookup has to come before the check of rights.
    const section = sections(world).find(id);
    if (!section) throw new Refusal(404, "This is no longer in the budget");
    userFor(c, "event.manage", section.eventId);
    return section;
  }
  function itemFor(c: Context): ItemRow {
    const row = items(world).find(c.req.param("itemId"));
    // For an unknown item the section id is undefined, and sectionFor is relied on to throw. That
    // is what makes the row certain on the next line.
    sectionFor(c, row?.sectionId);
    return row!;
  }
  async function readItem(c: Context) {
    const sent = await readAttributes<ItemRow>(c);
    const { name, cost, costCurrency, category, type, responsibleUsers } = sent;
    // The comparison is turned round so that NaN fails too: "abc" and a missing cost are refused
    // like "-5", while "0" passes.
    refuseFields({ name: !name?.trim() && "Enter a name", cost: !(Number(cost) >= 0) && "Enter an amount" });
    // Picks the fields by name, so an id or sectionId in the request can't overwrite the row's
    // own. A field left out comes through as undefined, so an update has to send the whole item.
    return { name, cost, costCurrency, category, type, responsibleUsers };
  }
  const answer = (row: ItemRow) => ({ data: toResource("budget_section_item", row) });

  const base = "/api/event/budget-section";
  // Arguments are evaluated from left to right, so the item and the rights to it are checked
  // before the body is read, and nothing is assigned if the body is refused.
  app.put(`${base}/item/:itemId`, async (c) => c.json(answer(Object.assign(itemFor(c), await readItem(c)))));
  app.delete(`${base}/item/:itemId`, (c) => {
    items(world).remove(itemFor(c).id);
    return c.body(null, 204);
  });
  app.post(`${base}/:sectionId/item`, async (c) => {
    const { id: sectionId } = sectionFor(c, c.req.param("sectionId"));
    const values = await readItem(c);
    return c.json(
      oncePerRequestKey(c, world, () => answer(items(world).create({ ...values, sectionId })), values),
      201,
    );
  });
  // Changes the name alone; a section stays under its parent.
  app.put(`${base}/:sectionId`, async (c) => {
    const section = sectionFor(c, c.req.param("sectionId"));
    const { name } = await readAttributes<SectionRow>(c);
    refuseFields({ name: !name?.trim() && "Enter a name" });
    return c.json({ data: toResource("budget_section", Object.assign(section, { name })) });
  });
  app.delete(`${base}/:sectionId`, (c) => {
    removeSection(world, sectionFor(c, c.req.param("sectionId")).id);
    return c.body(null, 204);
  });
}
