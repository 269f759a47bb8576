// What the assistant does by herself and can do when asked. Each event can differ from its brand.
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { eventFor } from "../rights.ts";
import { table } from "../table.ts";
import type { World } from "../world.ts";

/**
 * `more` is spread last, and its keys exist on the result only when a caller passes them. The
 * staff check in `mayInstruct` depends on that, because it asks whether the key is there and not
 * what it holds.
 */
const skill = (slug: string, name: string, description: string, more = {}) => ({ slug, name, description, ...more });

const SKILLS = [
  skill("chase_late_tasks", "Chase late tasks", "Drafts an email to whoever is late with a task."),
  skill("read_documents", "Read documents", "Picks dates, amounts and requirements out of riders and contracts.", {
    simulator_instructions: "Amounts without a currency are in pounds.",
  }),
  skill("file_emails", "File emails", "Puts each email with the artist, vendor or task that it is about."),
  skill("source_vendors", "Find vendors", "Looks for local vendors, and drafts the first email to them."),
  skill("watch_budget", "Watch the budget", "Tells you when a quote is above what was planned."),
  skill("check_contracts", "Check contracts", "Marks clauses that differ from your usual terms.", {
    is_for_staff: true,
  }),
];

const tool = (slug: string, name: string, description: string, access: "asks_first" | "reads_only") => ({
  slug,
  name,
  description,
  access,
});

const TOOLS = [
  tool("search_tickets", "Look up sales", "Answers questions about tickets and revenue.", "reads_only"),
  tool("search_documents", "Search documents", "Finds what a file says.", "reads_only"),
  tool("send_email", "Send email", "Writes to artists, vendors and your team.", "asks_first"),
  tool("create_tasks", "Create tasks", "Adds tasks and gives them to people.", "asks_first"),
  tool("search_local_vendors", "Search for vendors", "Reads public listings near the venue.", "reads_only"),
];

/**
 * What one event has changed about one skill. An event has at most one row per slug, since
 * creating a second is refused, so a lookup by slug can stop at the first match.
 */
interface Override {
  id: string;
  eventId: string;
  slug: string;
  /** "extend" or "disable" */
  inheritance_mode: string;
  content: string;
}
const overrides = table<Override>();
/**
 * A row here means "off", and its id is the event's id, a slash and the tool's slug, such as
 * `101/send_email`. A tool without a row is on, so nothing has to be stored for a new event.
 */
const toolsOff = table<{ id: string }>();

/** Whether an event's team has switched this skill or tool off. */
export const isSwitchedOff = (world: World, eventId: string, slug: string): boolean =>
  !!toolsOff(world).find(`${eventId}/${slug}`) ||
  overrides(world).all((row) => row.eventId === eventId && row.slug === slug && row.inheritance_mode === "disable")
    .length > 0;

type Sent = Partial<Pick<Override, "slug" | "inheritance_mode" | "content">>;

export function addOrinSettingsRoutes({ app, world }: Api): void {
  const base = "/api/brand/:brandId/event/:eventId";
  // The form used in lists and in answers to writes. It says only whether there are instructions;
  // the text itself is added by the route that reads a single override.
  const show = ({ id, inheritance_mode, content }: Override) => ({
    id: Number(id),
    inheritance_mode,
    has_instructions: !!content,
  });
  // Finds an override within one event. An unknown id gives undefined, which differs from the
  // event's id too, so a missing row and a row of another event get the same 404.
  const named = (eventId: string, id: string) => {
    const found = overrides(world).find(id);
    if (found?.eventId !== eventId) throw new Refusal(404, "This doesn't exist any more");
    return found;
  };
  // Guards both creating and changing. An unknown slug is refused with 422, and text for a staff
  // skill with 403. Empty text passes, so an event can still disable a staff skill such as
  // `check_contracts`.
  const mayInstruct = ({ slug, content }: Sent) => {
    const of = SKILLS.find((each) => each.slug === slug);
    if (!of) throw new Refusal(422, "The assistant has no such skill");
    if (content && "is_for_staff" in of) throw new Refusal(403, "For staff only", { code: "staff_only" });
  };

  app.get(`${base}/skills`, (c) => {
    const event = eventFor(c, "event.edit");
    const own = overrides(world).all(({ eventId }) => eventId === event.id);
    const data = SKILLS.map((each) => {
      const override = own.find(({ slug }) => slug === each.slug);
      return { ...each, override: override ? show(override) : null };
    });
    return c.json({ data });
  });

  app.get(`${base}/skills/:id`, (c) => {
    const found = named(eventFor(c, "event.edit").id, c.req.param("id"));
    return c.json({ data: { ...show(found), content: found.content } });
  });

  app.post(`${base}/skills`, async (c) => {
    const event = eventFor(c, "event.configureOrin");
    const sent = await readAttributes<Sent>(c);
    mayInstruct(sent);
    // `mayInstruct` has already refused a missing slug, so its default here only satisfies the
    // type. Without a mode the override extends the skill.
    const { slug = "", inheritance_mode = "extend", content = "" } = sent;
    // Nothing is awaited between this test and `create`, so two requests at once can't both pass
    // it. An await in between would break the rule of one override per skill.
    if (overrides(world).all((row) => row.eventId === event.id && row.slug === slug).length)
      throw new Refusal(409, "Somebody else has changed this");
    return c.json({ data: show(overrides(world).create({ eventId: event.id, slug, inheritance_mode, content })) }, 201);
  });

  app.patch(`${base}/skills/:id`, async (c) => {
    const found = named(eventFor(c, "event.configureOrin").id, c.req.param("id"));
    // What the request leaves out keeps its stored value, so a change of mode alone doesn't lose
    // the instructions.
    const { inheritance_mode = found.inheritance_mode, content = found.content } = await readAttributes<Sent>(c);
    // The slug comes from the stored row, not from the request, so an override can't be moved to
    // another skill. The merged text is tested, which covers text that was there before.
    mayInstruct({ slug: found.slug, content });
    return c.json({ data: show(Object.assign(found, { inheritance_mode, content })) });
  });

  app.delete(`${base}/skills/:id`, (c) => {
    // `named` runs first, so an id that belongs to another event ends in a 404 and nothing is
    // removed.
    overrides(world).remove(named(eventFor(c, "event.configureOrin").id, c.req.param("id")).id);
    return c.body(null, 204);
  });

  app.get(`${base}/tools`, (c) => {
    const event = eventFor(c, "event.edit");
    const data = TOOLS.map((each) => ({ ...each, enabled: !toolsOff(world).find(`${event.id}/${each.slug}`) }));
    return c.json({ data });
  });

  app.patch(`${base}/tools/:slug`, async (c) => {
    const event = eventFor(c, "event.configureOrin");
    const { enabled } = await readAttributes<{ enabled?: boolean }>(c);
    // The id must be put together just as in `isSwitchedOff` and in the list of tools, or the
    // switch would have no effect there.
    const id = `${event.id}/${c.req.param("slug")}`;
    if (enabled) toolsOff(world).remove(id);
    else toolsOff(world).add({ id });
    return c.json({ data: {} });
  });
}
