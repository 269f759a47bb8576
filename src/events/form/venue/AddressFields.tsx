/*
 * Edits a venue's address in the surrounding form by three routes: a picked search result, typed
 * text and a chosen country. Typed text and countries go through `change`, which drops the old
 * position and hands the new address to a delayed lookup. The lookup writes a position back only
 * if the form still holds the address it was asked about. A picked place is written directly and
 * cancels any waiting lookup.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { useTranslation } from "react-i18next";
import type { Place, PlaceAddress } from "@/kernel/places/place";
import { FieldRow } from "@/kit/form/Field";
import { TextField } from "@/kit/form/TextField";
import { useIsVlDomain } from "../form-config";
import { useEventFields } from "../useEventFields";
import { CountrySelect } from "./CountrySelect";
import { PlaceSearch } from "@/kernel/places/PlaceSearch";
import { lookUpPlace } from "./place-lookup";
import { addressText, NO_ADDRESS, NO_POSITION, placeToVenueFields, type AddressValues } from "./venue-values";
import { VenueMap } from "./VenueMap";

const LOOKUP_DELAY_MS = 500;

interface AddressFieldsProps {
  /** Keeps the inputs' ids apart from those of another form on the page. */
  idPrefix?: string;
  isCountryLocked?: boolean;
  /** Marks no field as required. */
  isOptional?: boolean;
  /** The further values that change with the country. */
  withCountry?: (country: string) => object;
}

/** A venue's name and address, searched for or typed; a typed address finds its own position. */
export function AddressFields({
  idPrefix = "",
  isCountryLocked = false,
  isOptional = false,
  withCountry,
}: AddressFieldsProps) {
  const { t } = useTranslation("events");
  const isVlDomain = useIsVlDomain();
  const { values, updateFields } = useEventFields<AddressValues>();
  // The full address to look up, country included, or empty when there is nothing to find. Setting
  // it is what starts the effect below.
  const [typedAddress, setTypedAddress] = useState("");

  // Sees the form's values as they are when the answer comes, not as they were when the lookup
  // began.
  const locate = useEffectEvent(({ googlePlaceId = "", latitude, longitude }: PlaceAddress) => {
    if (addressText(values) !== typedAddress) return;
    updateFields({ googlePlaceId, latitude: latitude ?? null, longitude: longitude ?? null });
  });
  useEffect(() => {
    if (!typedAddress) return undefined;
    // Clearing the timer can't stop a request that is already out, so this flag drops its late
    // answer.
    let isCurrent = true;
    const lookUp = () =>
      lookUpPlace(typedAddress).then(
        ({ venue }) => isCurrent && venue && locate(venue),
        (reason: unknown) => console.error("Geocoding error:", reason),
      );
    const timer = setTimeout(lookUp, LOOKUP_DELAY_MS);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [typedAddress]);

  function change(changes: Partial<AddressValues>) {
    const next = { ...values, ...changes };
    // Edits that leave the address text alone keep the position and start no lookup.
    if (addressText(next) === addressText(values)) return updateFields(changes);
    updateFields({ ...changes, ...NO_POSITION });
    // A country alone is no place to put a marker.
    setTypedAddress(addressText({ ...next, country: "" }) && addressText(next));
  }

  function chooseCountry(country: string) {
    // A first country keeps what was typed before it; only a switch from one country to another
    // empties the address. The values of `withCountry` come last, so they win.
    const isMoved = !!values.country && country !== values.country;
    change({ ...(isMoved && NO_ADDRESS), country, ...withCountry?.(country) });
  }

  function takePlace(place: Place): string | undefined {
    const found = placeToVenueFields(place, { isVlDomain });
    // A place abroad is refused while the country is locked: the message goes back to the search
    // and the form stays untouched.
    if (isCountryLocked && found.country !== values.country) return t("venue.countryLocked");
    setTypedAddress("");
    updateFields({ ...found, ...withCountry?.(found.country) });
    return undefined;
  }

  const field = (name: "venueName" | "streetNumber" | "street" | "city" | "state" | "postalCode") => ({
    name,
    id: idPrefix + name,
    label: t(`altVenue.${name}`),
    // On that domain a state is cut to two capitals, so "nyc" becomes "NY".
    onChange: (text: string) =>
      change({ [name]: name === "state" && isVlDomain ? text.slice(0, 2).toUpperCase() : text }),
  });

  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <PlaceSearch onPick={takePlace} />
      {/* The country stands before the address, which a change of country empties. */}
      <FieldRow>
        <TextField {...field("venueName")} required={!isOptional} />
        <CountrySelect
          id={`${idPrefix}country`}
          label={t("venue.country")}
          required={!isOptional}
          disabled={isCountryLocked}
          onChange={chooseCountry}
        />
      </FieldRow>
      <FieldRow className="tw:sm:grid-cols-[1fr_3fr]">
        <TextField {...field("streetNumber")} />
        <TextField {...field("street")} />
      </FieldRow>
      <FieldRow className="tw:sm:grid-cols-3">
        <TextField {...field("city")} />
        <TextField {...field("state")} />
        <TextField {...field("postalCode")} />
      </FieldRow>
      <VenueMap lat={values.latitude} lng={values.longitude} />
    </div>
  );
}
