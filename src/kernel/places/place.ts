/*
 * Describes places in the shape of the maps interface and flattens them into postal addresses.
 * `placeToAddress` sorts the address components into fields by their type, then settles the state
 * separately and adds the venue's details if asked.
 */
import { findCountry } from "./countries";

export interface AddressComponent {
  long_name: string;
  short_name: string;
  types: string[];
}

/** A place as the maps interface describes it. */
export interface Place {
  name?: string;
  place_id?: string;
  formatted_address?: string;
  types?: string[];
  geometry?: { location?: { lat(): number; lng(): number } };
  address_components?: AddressComponent[];
}

/** One hit of a search. */
export interface PlacePrediction {
  placeId: string;
  description: string;
  mainText: string;
  secondaryText: string;
  types: string[];
}

interface PostalAddress {
  streetNumber: string;
  street: string;
  city: string;
  state: string;
  country: string;
  postalCode: string;
}

export interface PlaceAddress extends PostalAddress {
  venueName?: string;
  googlePlaceId?: string;
  longitude?: number;
  latitude?: number;
}

/**
 * Three types lead to the city; where an address has several of them, the last one in its list
 * wins.
 */
const fieldOfType: Record<string, keyof PostalAddress | undefined> = {
  street_number: "streetNumber",
  route: "street",
  locality: "city",
  postal_town: "city",
  sublocality_level_1: "city",
  administrative_area_level_1: "state",
  country: "country",
  postal_code: "postalCode",
};

/**
 * Short names come out in lower case: "Cable St" becomes "cable st".
 */
const nameOf = (part: AddressComponent, useLongNames: boolean): string =>
  useLongNames ? part.long_name : part.short_name.toLowerCase();

/** The largest administrative area that the address names; some countries have only the smaller ones. */
function stateFromAddressComponents(parts: AddressComponent[], useLongNames = true): string | undefined {
  const ofLevel = (level: number) => parts.find(({ types }) => types.includes(`administrative_area_level_${level}`));
  const area = ofLevel(1) ?? ofLevel(2);
  return area && nameOf(area, useLongNames);
}

/**
 * Fields without a matching component stay empty strings. The country's long form is looked up by
 * its code, so "GB" gives "United Kingdom" even if the component says "Vereinigtes Königreich".
 */
export function placeToAddress(
  place: Place,
  { isVlDomain = false, autoDefineVenue = true, useLongNames = true, useCountryShortName = false } = {},
): PlaceAddress {
  const parts = place.address_components ?? [];
  const address: PostalAddress = { streetNumber: "", street: "", city: "", state: "", country: "", postalCode: "" };
  for (const part of parts) {
    // "political" says nothing about the field and may come first: ["political",
    // "administrative_area_level_1"] must still give the state.
    const field = fieldOfType[part.types.find((type) => type !== "political") ?? ""];
    if (!field) continue;
    if (field === "state" && isVlDomain) address.state = part.short_name;
    else if (field !== "country") address[field] = nameOf(part, useLongNames);
    else if (useCountryShortName || !useLongNames) address.country = part.short_name.toLowerCase();
    else address.country = findCountry(part.short_name)?.name.common ?? part.long_name;
  }
  // Level 1 is preferred whatever the order of the components, and level 2 steps in without it.
  // With `isVlDomain` the short name set in the loop stands, in its own case: "ENG".
  if (!isVlDomain) address.state = stateFromAddressComponents(parts, useLongNames) ?? address.state;
  if (!autoDefineVenue) return address;
  const location = place.geometry?.location;
  return {
    venueName: place.name,
    googlePlaceId: place.place_id,
    longitude: location?.lng(),
    latitude: location?.lat(),
    ...address,
  };
}
