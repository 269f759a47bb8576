/*
 * Keeps what travel each event's website offers and lets the event's managers read and change it.
 * A patch has to name the version it started from, or none, and each one that gets through raises
 * lock_version by one.
 */
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { eventFor } from "../../rights.ts";
import { table } from "../../table.ts";

const noMarkup = { kind: "percent", percent: 0, amount: 0 };
const none = {
  hotels: false,
  flights: false,
  experiences: false,
  arrival_airports: [] as string[],
  hotel_markup: 0,
  hotel_radius: 5,
  experiences_radius: 10,
  default_check_in: "",
  default_check_out: "",
  default_outbound_date: "",
  default_return_date: "",
  fare_markup: noMarkup,
  seats_markup: noMarkup,
  bags_markup: noMarkup,
  lock_version: 1,
};

/** What travel the websites of events offer, under the events' ids. */
const travelSettings = table<typeof none & { id: string }>(() => [
  { ...none, id: "102", hotels: true, arrival_airports: ["BRS"], hotel_markup: 5 },
]);

export function addTravelSettingsRoutes({ app, world }: Api): void {
  const path = "/api/events/:eventId/travel-settings";
  // The first question about an event adds its row with the defaults, so even a GET can write, and
  // change finds a row.
  const settingsOf = (id: string) => travelSettings(world).find(id) ?? travelSettings(world).add({ ...none, id });
  const show = (id: string) => ({ ...settingsOf(id), most_fixed_markup: 10_000, experiences_available: false });

  app.get(path, (c) => c.json({ data: show(eventFor(c, "event.manage").id) }));
  app.patch(path, async (c) => {
    const { id } = eventFor(c, "event.manage");
    const { expected_version: expected, ...sent } = await readAttributes<{ expected_version?: number }>(c);
    const { lock_version: version } = settingsOf(id);
    // Without expected_version the version is compared with itself and passes. With 1 sent and 2
    // stored, the answer is 409 with the present settings.
    if ((expected ?? version) !== version)
      throw new Refusal(409, "Somebody else has changed this", { code: "version_conflict", data: show(id) });
    // The defaults double as the list of names a patch may set. A sent lock_version gets through
    // here too, but the next line writes its own over it.
    const changes = Object.fromEntries(Object.entries(sent).filter(([name]) => name in none));
    travelSettings(world).change(id, { ...changes, lock_version: version + 1 });
    return c.json({ data: show(id) });
  });
}
