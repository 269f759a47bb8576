/*
 * Lets visitors sign up for an event before sales open and earn points for the actions they tick.
 * Organisers save the phases, actions and prizes. `isOpen` then decides from the saved phase and
 * the venue's clock whether the checkout shows the link and whether the public page takes a
 * registration. An event without saved settings is treated as having blank ones, with both phases
 * off.
 */
import { html } from "hono/html";
import { preRegistrations } from "../analytics/sign-ups.ts";
import { readAttributes, Refusal, refuseFields } from "../answers.ts";
import type { Api } from "../api.ts";
import { DAY } from "../clock.ts";
import { clockAt } from "../events/event-rules.ts";
import { joinCheckout } from "../outside/checkout.ts";
import { outsidePage, readForm } from "../outside/frame.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { addResource } from "../resource.ts";
import { eventFor } from "../rights.ts";
import { sum } from "../rows.ts";
import { table } from "../table.ts";
import { isCancelled } from "../tickets/inventory.ts";
import { toApiDay } from "../times.ts";
import type { EventRow, World } from "../world.ts";

/**
 * Phases start without dates. That is allowed as long as their flag is off, as the dates are
 * checked only for a phase that is switched on.
 */
const BLANK = {
  version: 1,
  flagPreRegEnabled: false,
  flagPreSaleEnabled: false,
  // On the venue's clock.
  preRegStartDate: null as string | null,
  preRegEndDate: null as string | null,
  preSalesStartDate: null as string | null,
  preSalesEndDate: null as string | null,
  actions: [] as { action: string; point: number; socialUrl?: string }[],
};

/** By the event's id. */
type Settings = typeof BLANK & { id: string };

const PUBLIC_PATH = "/_outside/pre-register";

const settings = table<Settings>((world) => {
  // Noon on a day counted back from the world's start, written so that comparing texts also
  // compares times.
  const noon = (daysAgo: number) => `${toApiDay(+world.startedAt - daysAgo * DAY)} 12:00:00`;
  const actions = [
    { action: "shared_url", point: 10 },
    { action: "instagram_follow", point: 5, socialUrl: "instagram.com/lanternhall" },
  ];
  return [
    { ...BLANK, id: "101", flagPreRegEnabled: true, preRegStartDate: noon(67), preRegEndDate: noon(51), actions },
  ];
});

const prizes = table(() => [{ id: "671", eventId: "101", name: "Two backstage passes", image: "" }]);

/**
 * Blank settings are returned but not stored. Their `actions` is the array of `BLANK` itself, so
 * replace it and never push to it, or each event without settings would get the change.
 */
export const preRegistrationOf = (world: World, eventId: string): Settings =>
  settings(world).find(eventId) ?? { ...BLANK, id: eventId };

const prizesOf = (world: World, eventId: string) => prizes(world).all((prize) => prize.eventId === eventId);

/** The actions and prizes; the copy's phases are still to be set. */
export function copyPreRegistration(world: World, sourceId: string, eventId: string): void {
  settings(world).add({ ...BLANK, id: eventId, actions: preRegistrationOf(world, sourceId).actions });
  for (const prize of prizesOf(world, sourceId)) prizes(world).create({ ...prize, eventId });
}

export function addPreRegistrationRoutes(api: Api): void {
  const { app, world } = api;
  const path = "/api/events/:eventId/pre-registration";

  app.get(path, (c) => c.json({ data: preRegistrationOf(world, eventFor(c, "event.manage").id) }));

  app.put(path, async (c) => {
    const { id, hasSales } = eventFor(c, "event.manage");
    const sent = await readAttributes<Partial<Settings>>(c);
    const data = oncePerRequestKey(c, world, () => {
      // Read inside the callback, so the version is compared with the settings as they stand when
      // the change is made.
      const before = preRegistrationOf(world, id);
      // Fields that weren't sent keep their values. `id` comes last, so the body can't point the
      // save at another event.
      const next = { ...before, ...sent, id };
      // A client that sends an outdated version gets the present settings back to start from. One
      // that sends none passes, since the old version is then carried over.
      if (next.version !== before.version) throw new Refusal(409, "Somebody else has changed this", { data: before });
      // Compares the dates as text. Both must be there, and an end equal to the start is refused.
      const isPeriod = (start: string | null, end: string | null) => !!start && !!end && start < end;
      // Only turning the flag off counts; settings that were off already can be saved with prizes
      // and sales in place.
      const isSwitchedOff = before.flagPreRegEnabled && !next.flagPreRegEnabled;
      const areRewardsActive = prizesOf(world, id).length > 0 && hasSales;
      const unordered = "End date must be after start date";
      refuseFields({
        flagPreRegEnabled: isSwitchedOff && areRewardsActive && "Cannot disable while rewards are active",
        preRegEndDate: next.flagPreRegEnabled && !isPeriod(next.preRegStartDate, next.preRegEndDate) && unordered,
        preSalesEndDate:
          next.flagPreSaleEnabled && !isPeriod(next.preSalesStartDate, next.preSalesEndDate) && unordered,
      });
      // Serves the first save and later ones. Blank settings have version 1, so the first save
      // stores version 2.
      return settings(world).add({ ...next, version: before.version + 1 });
    });
    return c.json({ data });
  });

  addResource(api, {
    path: "events/:eventId/pre-registration-prizes",
    table: prizes,
    may: "event.manage",
    fields: { name: "", image: "" },
    // A name of spaces only counts as empty.
    check: ({ name }) => ({ name: !name.trim() && "Enter a name" }),
    arrange: (rows) => rows,
  });

  function isOpen(event: EventRow): boolean {
    const { flagPreRegEnabled, preRegStartDate, preRegEndDate } = preRegistrationOf(world, event.id);
    const now = clockAt(event, world.now());
    // The start is included and the end isn't. The dates can be asserted because saving refuses an
    // enabled phase without both, and the flag is tested first.
    return flagPreRegEnabled && !isCancelled(event) && preRegStartDate! <= now && now < preRegEndDate!;
  }

  joinCheckout(world, {
    // Gives false when closed, so no link is shown.
    show: ({ event }) => isOpen(event) && html`<p><a href="${PUBLIC_PATH}/${event.id}">Pre-register</a></p>`,
  });

  app.on(["GET", "POST"], `${PUBLIC_PATH}/:eventId`, async (c) => {
    const event = world.events.find(c.req.param("eventId"));
    const page = (body: unknown) => outsidePage("Pre-register", body);
    // Applies to GET and POST alike, so a form opened in time is still refused when it is sent
    // after the end.
    if (!event || !isOpen(event)) return c.html(page(html`<p class="card">Pre-registration isn't open.</p>`), 404);
    const { actions } = preRegistrationOf(world, event.id);
    if (c.req.method === "GET") {
      const boxes = actions.map(
        ({ action, point }) => html`<label><input type="checkbox" name="${action}" /> ${action}: ${point}</label>`,
      );
      const form = html`<form method="post" class="card">
        <label>Name <input name="name" required /></label>
        <label>Email <input name="email" type="email" required /></label>
        <label>Tickets <input name="quantity" type="number" min="1" value="2" /></label>
        ${boxes} <button>Pre-register</button>
      </form>`;
      return c.html(page(form));
    }
    const typed = await readForm(c);
    // A box that isn't ticked isn't sent, so it adds 0. The points come from the settings and not
    // from the form: with 10 and 5, ticking both gives 15.
    const points = sum(actions, ({ action, point }) => (typed[action] ? point : 0));
    const row = preRegistrations(world).create({
      eventId: event.id,
      prereg_id: "",
      email: typed.email ?? "",
      name: typed.name ?? "",
      quantity: Number(typed.quantity) || 1,
      date: clockAt(event, world.now()).slice(0, 10),
      points,
      data_capture: [],
    });
    // The id exists only after `create`, so the field starts empty and is filled in here.
    row.prereg_id = row.id;
    return c.html(page(html`<p class="card good">You are registered, with ${points} points.</p>`));
  });
}
