import { geocodeAddress } from "@/kernel/places/places-service";
import { addressText, type AddressValues } from "./venue-values";

type Lookup = ReturnType<typeof geocodeAddress>;

const LONGEST_WAIT_MS = 3000;
const running = new Map<string, Lookup>();

/** Looks an address up, which is asked for once at a time. */
export function lookUpPlace(address: string): Lookup {
  const lookup = running.get(address) ?? geocodeAddress(address).finally(() => running.delete(address));
  running.set(address, lookup);
  return lookup;
}

/** For a save: a form that is sent right after an address was typed doesn't know its place on the map yet. */
export async function withPlace<Values extends AddressValues>(values: Values): Promise<Values> {
  const isTyped = !!addressText({ ...values, country: "" });
  if (!isTyped || values.latitude !== null) return values;
  const tooLate = new Promise<Awaited<Lookup>>((resolve) => setTimeout(resolve, LONGEST_WAIT_MS, {}));
  const { venue } = await Promise.race([lookUpPlace(addressText(values)), tooLate]).catch(() => ({ venue: null }));
  if (!venue) return values;
  const { googlePlaceId = "", latitude = null, longitude = null } = venue;
  return { ...values, googlePlaceId, latitude, longitude };
}
