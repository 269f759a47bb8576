/*
 * Describes two requests as cached queries, one for the order locations of an event and one for a
 * brand's sales by place, and how their answers are read. The event's entries pass through
 * readLocated, while the brand's report is declared field by field. The exported types are
 * inferred from the declarations, so changing a field changes its type too.
 */
import { readList, readRecord, readText, toFiniteNumber } from "@/kernel/api/loose-values";
import { field, list, number, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import type { GeographicsScopeFilter } from "../../geographics-scope";
import type { Located } from "./places";

/** Read by hand, since there is one for every order or visit. */
export function readLocated(sent: Record<string, unknown>): Located {
  // The names may sit in a nested location or beside the coordinates, which are read from the
  // outer record in both cases.
  const { city, region, country } = sent.location ? readRecord(sent.location) : sent;
  // A missing name becomes "", and placesOf skips it at that level only, so an order without a
  // city can still count for its country.
  return {
    city: readText(city) ?? "",
    region: readText(region) ?? "",
    country: readText(country) ?? "",
    latitude: toFiniteNumber(sent.latitude ?? sent.lat),
    longitude: toFiniteNumber(sent.longitude ?? sent.lng),
  };
}

/**
 * Entries without any field are dropped first, as they would otherwise turn into locations with no
 * names that still count as markers.
 */
const locations = field((sent) =>
  readList(sent)
    .map(readRecord)
    .filter((one) => Object.keys(one).length)
    .map(readLocated),
);

const OrderLocations = record({
  orderLocations: locations,
  nonValidOrderLocations: locations,
  ipOrderLocations: locations,
  nonValidIpOrderLocations: locations,
});
export type OrderLocations = Infer<typeof OrderLocations>;

export const orderLocationsQuery = (eventId: string) =>
  recordQuery({ path: `events/${eventId}/relationships/order_locations/`, of: OrderLocations });

const PlaceSales = record({
  city: text,
  region: text,
  country: text,
  countryCode: text,
  orders: number,
  tickets: number,
});
export type PlaceSales = Infer<typeof PlaceSales>;

const BrandGeographicsReport = record({
  totals: record({ orders: number, countries: number, locatedOrders: number, unknownOrders: number }),
  countries: list(PlaceSales),
  regions: list(PlaceSales),
  cities: list(PlaceSales),
});
export type BrandGeographicsReport = Infer<typeof BrandGeographicsReport>;

/**
 * The scope is sent as request parameters. The report arrives inside a geographics field, which
 * the caller has to unwrap.
 */
export const brandGeographicsQuery = (brandId: string, scope: GeographicsScopeFilter) =>
  recordQuery({
    path: `brands/${brandId}/relationships/geographics/`,
    params: scope,
    of: record({ geographics: BrandGeographicsReport }),
  });
