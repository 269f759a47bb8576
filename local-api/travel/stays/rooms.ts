// The rooms that buyers can book beside their tickets.
import { table } from "../../table.ts";
import type { World } from "../../world.ts";
import { seedProperties, seedRoomTypes } from "./seed.ts";

/**
 * Defaults and types in one: `PropertyRow` is derived from this object, so a field added here
 * reaches the type and the seeded rows together. The casts keep a null default from narrowing its
 * field to null.
 */
export const propertyFields = {
  name: "",
  property_type: "hotel",
  address: null as string | null,
  description: null as string | null,
  check_in_time: null as string | null,
  check_out_time: null as string | null,
  house_rules: null as string | null,
  /** Null for one that always pays everything back. */
  cancellation_policy: null as Record<string, number | null> | null,
};
export type PropertyRow = typeof propertyFields & { id: string; eventId: string; version: number };

/**
 * `property_id` is a number although row ids are strings.
 */
export const roomTypeFields = {
  property_id: 0,
  name: "",
  bed_type: null as string | null,
  max_occupancy: 2,
  total_units: 0,
  /** Prices are decimals here, as "129.00". */
  base_price: null as string | null,
  description: null as string | null,
};
export type RoomTypeRow = typeof roomTypeFields & { id: string; eventId: string; version: number };

/**
 * The seed row is spread last, so it overrides the defaults and the starting version.
 */
export const properties = table<PropertyRow>((world) =>
  seedProperties(world).map((row) => ({ ...propertyFields, version: 1, ...row })),
);
export const roomTypes = table<RoomTypeRow>((world) =>
  seedRoomTypes(world).map((row) => ({ ...roomTypeFields, version: 1, ...row })),
);

/**
 * Undefined once the property is gone; the shop then stops offering the room type.
 */
export const propertyOf = (world: World, { property_id }: RoomTypeRow) => properties(world).find(property_id);
