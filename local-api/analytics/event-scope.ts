// Which of a brand's events a report covers, and what its scope bar offers.
import type { Context } from "hono";
import type { Api } from "../api.ts";
import { eventSeries, seriesOfEvent } from "../events/series.ts";
import { searchIn } from "../paging.ts";
import { brandFor } from "../rights.ts";
import type { EventRow, World } from "../world.ts";

const eventsOf = (world: World, brandId: string) => world.events.all(({ ownerId }) => ownerId === brandId);

type NameOf = (event: EventRow) => string | undefined;
/**
 * The city is part of the name so that venues called alike in two cities stay apart. An event
 * whose venue has no display name gets no usable name, and firstOfEach skips it.
 */
const venueOf: NameOf = ({ venue }) => venue?.displayName && `${venue.displayName} ${venue.city}`;
const cityOf: NameOf = ({ venue }) => venue?.city;
const countryOf: NameOf = ({ venue }) => venue?.country;

/** A venue or a country has the id of the first event held there. */
const firstOfEach = (events: EventRow[], nameOf: NameOf) =>
  events.filter((event) => nameOf(event) && event === events.find((one) => nameOf(one) === nameOf(event)));

/** The brand's events that the request's `event_ids[]`, `series_id`, `venue_id`, `event_city` or `event_country_id` means. */
export function eventsInScope(c: Context, brandId: string): EventRow[] {
  const world: World = c.var.world;
  const events = eventsOf(world, brandId);
  const { series_id, venue_id, event_city, event_country_id } = c.req.query();
  const ids = c.req.queries("event_ids[]") ?? [];
  // The id is that of an event, as venues and countries are known by the first event held there.
  // That event is looked up among all events, but the result holds the brand's events alone. An
  // unknown id gives an empty list.
  function sharing(nameOf: NameOf, id: string) {
    const first = world.events.find(id);
    return events.filter((event) => first && nameOf(event) === nameOf(first));
  }
  // The first filter present decides and the later ones are ignored: with both event ids and a
  // city, the city has no effect. Ids of another brand's events match nothing, since the search
  // runs over this brand's.
  if (ids.length) return events.filter(({ id }) => ids.includes(id));
  if (series_id) return events.filter((event) => seriesOfEvent(world, event)?.id === series_id);
  if (venue_id) return sharing(venueOf, venue_id);
  if (event_city) return events.filter((event) => cityOf(event) === event_city);
  // With no filter at all the report covers each event of the brand.
  return event_country_id ? sharing(countryOf, event_country_id) : events;
}

export function addEventScopeRoutes({ app, world }: Api): void {
  app.get("/api/brands/:id/relationships/geographics-scope-options", (c) => {
    const brand = brandFor(c, "brand.view");
    const events = eventsOf(world, brand.id);
    const series = eventSeries(world).all(({ brandId }) => brandId === brand.id);
    // Each id is what eventsInScope expects back: a series' own id, an event's id for a country,
    // and the plain name for a city.
    const scope_options = {
      series: series.map(({ id, name }) => ({ id: Number(id), name })),
      countries: firstOfEach(events, countryOf).map((event) => ({ id: Number(event.id), name: countryOf(event) })),
      cities: firstOfEach(events, cityOf).map((event) => ({ id: cityOf(event), name: cityOf(event) })),
    };
    return c.json({ data: { scope_options } });
  });

  app.get("/api/brands/:id/relationships/geographics-venues", (c) => {
    const all = firstOfEach(eventsOf(world, brandFor(c, "brand.view").id), venueOf);
    // The limit cuts the matches, not the list that is searched, so a venue far down can still be
    // found.
    const found = searchIn(all, c.req.query(), (event) => [venueOf(event)]).slice(
      0,
      Number(c.req.query("limit") ?? 25),
    );
    const venues = found.map(({ id, venue }) => ({ id: Number(id), name: venue?.displayName, location: venue?.city }));
    return c.json({ data: { venues } });
  });
}
