import { placeToAddress, type Place } from "@/kernel/places/place";
import type { EventCurrency, EventVenue } from "@/kernel/events/event";
import { currenciesOf, toEventCurrency } from "../event-currency";
import { zoneFor } from "../time-zones";
import { toApiClock, toFormClock } from "../wall-clock";

export interface AddressValues {
  venueName: string;
  streetNumber: string;
  street: string;
  city: string;
  state: string;
  postalCode: string;
  /** The country's common English name. */
  country: string;
  googlePlaceId: string;
  latitude: number | null;
  longitude: number | null;
}

/** An event's venue as forms hold it: flat, beside their other values. */
interface VenueValues extends AddressValues {
  flagDisabled: boolean;
  flagHidden: boolean;
  hideUntil: string;
}

/** The further values that the venue card reads and writes. */
export interface VenueCardValues extends VenueValues {
  currency: EventCurrency | null;
  timezone: string;
  flagRegionHasTax?: boolean;
  flagApplyTax?: boolean;
  /** The organiser has decided about local taxes. */
  _flagApplyTaxUserSet?: boolean;
  rsvpAlternativeInformation?: string;
}

export const NO_ADDRESS = { streetNumber: "", street: "", city: "", state: "", postalCode: "" };
export const NO_POSITION = { googlePlaceId: "", latitude: null, longitude: null };

/** What is one choice: another hall has steps of its own. */
export const PLACE: (keyof VenueValues)[] = [
  "venueName",
  ...(Object.keys(NO_ADDRESS) as (keyof typeof NO_ADDRESS)[]),
  "country",
  ...(Object.keys(NO_POSITION) as (keyof typeof NO_POSITION)[]),
  "flagDisabled",
];

export const toVenueValues = (venue?: EventVenue | null): VenueValues => ({
  venueName: venue?.displayName ?? "",
  streetNumber: venue?.streetNumber ?? "",
  street: venue?.street ?? "",
  city: venue?.city ?? "",
  state: venue?.state ?? "",
  postalCode: venue?.postalCode ?? "",
  country: venue?.country ?? "",
  googlePlaceId: venue?.googlePlaceId ?? "",
  latitude: venue?.latitude ?? null,
  longitude: venue?.longitude ?? null,
  flagDisabled: !!venue?.flagDisabled,
  flagHidden: !!venue?.flagHidden,
  hideUntil: toFormClock(venue?.hideUntil),
});

/** Takes the flat venue values out of a form's values, as the one record that the API keeps. */
export function splitVenue<Values extends VenueValues>(values: Values) {
  const { venueName, streetNumber, street, city, state, postalCode, country, ...more } = values;
  const { googlePlaceId, latitude, longitude, flagDisabled, flagHidden, hideUntil, ...rest } = more;
  const address = { displayName: venueName, streetNumber, street, city, state, postalCode, country };
  const flags = { flagDisabled, flagHidden, hideUntil: toApiClock(hideUntil) || null };
  const venue: EventVenue = { ...address, googlePlaceId, latitude, longitude, ...flags };
  return { venue, rest };
}

export function placeToVenueFields(place: Place, options?: Parameters<typeof placeToAddress>[1]): AddressValues {
  const {
    venueName = "",
    googlePlaceId = "",
    latitude = null,
    longitude = null,
    ...address
  } = placeToAddress(place, options);
  return { ...address, country: address.country.normalize("NFC"), venueName, googlePlaceId, latitude, longitude };
}

/** The address in one line, without the venue's name. */
export function addressText({ streetNumber, street, city, state, postalCode, country }: AddressValues): string {
  const parts = [`${streetNumber.trim()} ${street.trim()}`, city, state, postalCode, country];
  return parts
    .map((part) => part.trim())
    .filter(Boolean)
    .join(", ");
}

/** What follows from an event's country: its currency and its clocks. */
export function followCountry(values: VenueCardValues, country: string): Partial<VenueCardValues> {
  const [mainCurrency] = currenciesOf(country);
  const keepsCurrency = (country === values.country && !!values.currency) || !mainCurrency;
  return {
    timezone: zoneFor(country, values.timezone),
    ...(!keepsCurrency && { currency: toEventCurrency(mainCurrency) }),
  };
}
