/*
 * Shows where an event's buyers are and sums a brand's orders by country, region and city. The
 * event route places each order twice, by the buyer's home and by the place of the visit that led
 * to it, and splits both by isValid. The brand route counts valid orders only and groups those
 * whose buyer has a known place.
 */
import type { Api } from "../../api.ts";
import { brandFor, eventFor } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { chanceOf } from "../../sales/chance.ts";
import { ticketCountOf } from "../../sales/figures.ts";
import { salesOf, visitsOf } from "../../sales/ledger.ts";
import type { Order, Place } from "../../sales/records.ts";
import { eventsInScope } from "../event-scope.ts";
import { buyerOf, groupsOf, isValid } from "./buyers.ts";

/** Somewhere in the city, and always the same spot for the same id. */
export function spotIn({ city, region, country, latitude, longitude }: Place, id: string) {
  // Latitude takes the first two draws and longitude the next two, so swapping the calls would
  // move each spot.
  const chance = chanceOf(Number(id));
  // Subtracting two draws lets the shift go either way: draws of 0.8 and 0.3 move 52 to 52.035.
  const near = (degrees: number) => Number((degrees + (chance.next() - chance.next()) * 0.07).toFixed(3));
  return { city, region, country, latitude: near(latitude), longitude: near(longitude) };
}

export function addGeographicsRoutes({ app, world }: Api): void {
  const homeOf = (order: Order) => buyerOf(world, order)?.place;

  app.get("/api/events/:id/relationships/order_locations", (c) => {
    const { id } = eventFor(c, "event.audience");
    // If several visits name the same order, the last one's place stays in the map.
    const boughtFrom = new Map(visitsOf(world, id).map(({ orderId, place }) => [orderId, place]));
    const addressOf = (order: Order) => boughtFrom.get(order.id);
    const located = (valid: boolean, placeOf: (order: Order) => Place | undefined) =>
      salesOf(world, id).orders.flatMap((order) => {
        // Gives false for the wrong validity and undefined for an unknown place; flatMap drops
        // both through the empty list.
        const place = isValid(order) === valid && placeOf(order);
        return place ? spotIn(place, order.customerId) : [];
      });
    return c.json({
      order_locations: located(true, homeOf),
      non_valid_order_locations: located(false, homeOf),
      ip_order_locations: located(true, addressOf),
      non_valid_ip_order_locations: located(false, addressOf),
    });
  });

  app.get("/api/brands/:id/relationships/geographics", (c) => {
    const events = eventsInScope(c, brandFor(c, "brand.view").id);
    const orders = events.flatMap(({ id }) => salesOf(world, id).orders).filter(isValid);
    // The non-null assertions inside by rest on this filter.
    const located = orders.filter(homeOf);
    // The wider levels belong to the key so that two cities of one name in different countries
    // stay apart.
    const by = (...levels: ("city" | "region" | "country")[]) =>
      groupsOf(located, (order) => levels.map((level) => homeOf(order)![level]).join()).map(([, own]) => {
        const place = homeOf(own[0]!)!;
        const names = Object.fromEntries(levels.map((level) => [level, place[level]]));
        return { ...names, country_code: place.countryCode, orders: own.length, tickets: sum(own, ticketCountOf) };
      });
    const countries = by("country");
    const totals = {
      orders: orders.length,
      countries: countries.length,
      located_orders: located.length,
      unknown_orders: orders.length - located.length,
    };
    const geographics = {
      totals,
      countries,
      regions: by("region", "country"),
      cities: by("city", "region", "country"),
    };
    return c.json({ data: { geographics } });
  });
}
