// What the organiser reads and sets of the registration desk.
import { readAttributes, Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { shopPathOf } from "../outside/checkout.ts";
import { isOnSale } from "../outside/shop.ts";
import { headerOfEvent } from "../portals/links.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor } from "../rights.ts";
import { salesOf } from "../sales/ledger.ts";
import type { EventRow } from "../world.ts";
import { questionsOf, setupOf, setups, type usualSetup } from "./badge-setup.ts";
import { addDeskRoute } from "./desks.ts";
import { badgePrints } from "./registration.ts";

/**
 * Shows the organiser the desk's setup with its figures, saves changes to that setup, and gives
 * the desk page its walk-up address and print setting. The figures aren't stored but counted from
 * the sales ledger and the badge prints at each reading. A change names the version it started
 * from and is refused if another was saved in between.
 */
export function addRegistrationSetup(api: Api): void {
  const { app, world } = api;
  // The address is null while the event isn't on sale. Otherwise the shop's path is joined to the
  // address the request came in on.
  const walkUpOf = (event: EventRow, address: string) => ({
    url: isOnSale(world, event) ? new URL(shopPathOf(event), address).href : null,
    kind: "event_page",
  });

  app.get("/api/event/:eventId/registration", (c) => {
    const event = eventFor(c, "event.edit");
    // A badge print knows its ticket but not its event, so the event's own ticket ids pick out its
    // prints.
    const tickets = new Set(salesOf(world, event.id).orders.flatMap((order) => order.tickets.map(({ id }) => id)));
    const prints = badgePrints(world).all(({ ticketId }) => tickets.has(ticketId));
    // The zone has to match the one checkIn writes, or the count falls to nothing.
    const scans = salesOf(world, event.id).scans.filter(({ refusal, zone }) => !refusal && zone === "Registration");
    // A ticket printed three times adds one to badges and two to reprints, since print demands a
    // reason for every badge after the first.
    const data = {
      setup: setupOf(world, event),
      counts: {
        desk_check_ins: scans.length,
        badges: new Set(prints.map(({ ticketId }) => ticketId)).size,
        reprints: prints.filter(({ reason }) => reason).length,
      },
      questions: questionsOf(world, event),
      look: { organiser: headerOfEvent(world, event.id).organiser, event_name: event.displayName },
      walk_up: walkUpOf(event, c.req.url),
    };
    return c.json({ data });
  });

  app.patch("/api/event/:eventId/registration/setup", async (c) => {
    const event = eventFor(c, "event.edit");
    const { expected_version, ...sent } = await readAttributes<
      Partial<typeof usualSetup> & { expected_version?: number }
    >(c);
    // The version is compared inside the keyed call, so a repeat needn't fail against the number
    // its own first run raised.
    function change() {
      const setup = setupOf(world, event);
      if (expected_version !== setup.version)
        throw new Refusal(409, "Somebody else has changed this", { code: "version_conflict", data: setup });
      // The version comes last so that nothing sent can replace it: 4 becomes 5. The checks below
      // look at the merged values, stored ones included.
      const values = { ...setup, ...sent, version: setup.version + 1 };
      if (!/^(a6|cr80)$/.test(values.badge_size))
        throw new Refusal(422, "Choose a size", { code: "badge_size_invalid" });
      if (values.question_id && !questionsOf(world, event).some(({ id }) => id === values.question_id))
        throw new Refusal(422, "That question is gone", { code: "question_not_found" });
      return setups(world).add(values);
    }
    return c.json({ data: oncePerRequestKey(c, world, change, { ...sent, expected_version }) });
  });

  addDeskRoute(api, ["GET", "registration/page"], ["registration"], ({ event }, c) => ({
    walk_up: walkUpOf(event, c.req.url),
    print_on_check_in: setupOf(world, event).print_on_check_in,
  }));
}
