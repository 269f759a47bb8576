/*
 * Translates an alternative view between the stored record, the form's flat values and the payload
 * for saving. `toViewValues` gives each part that can be overridden a check beside its fields,
 * `toViewPayload` turns a check that is off back into null, and `validateAlternativeView` passes
 * over such parts. The types of the form and the payload are inferred from what the first two
 * return, so a change there reaches the dialog, the cards and the service.
 */
import type { TFunction } from "i18next";
import { COUNTRIES } from "@/kernel/places/countries";
import { validators } from "@/kit/form/validators";
import type { Event } from "@/kernel/events/event";
import { SLUG_PATTERN } from "../form/field-rules";
import { filledOnly, firstLanguageOf, languagesOf, type ByLanguage } from "../form/languages";
import { dateErrors, messagesOf, missingErrors, type FormErrors } from "../form/validation";
import { splitVenue, toVenueValues } from "../form/venue/venue-values";
import { toApiClock, toFormClock } from "../form/wall-clock";

type Maybe<Value> = Value | null | undefined;

/** A view's venue, under the names that the API reads it back with. */
export interface StoredViewVenue {
  displayName?: Maybe<string>;
  venueStreetNumber?: Maybe<string>;
  venueStreet?: Maybe<string>;
  city?: Maybe<string>;
  venueState?: Maybe<string>;
  venuePostalCode?: Maybe<string>;
  country?: Maybe<string>;
  venueHidden?: Maybe<boolean>;
  venueDisabledAccess?: Maybe<boolean>;
  googlePlaceId?: Maybe<string>;
  /**
   * Coordinates may come under either of two names; `venueOf` prefers this one and falls back to
   * `venueLatitude`.
   */
  latitude?: Maybe<number | string>;
  longitude?: Maybe<number | string>;
  venueLatitude?: Maybe<number | string>;
  venueLongitude?: Maybe<number | string>;
  hideVenueUntil?: Maybe<string>;
  locationInformation?: Maybe<string>;
}

/** A second public page of an event. What it leaves empty is the event's own. */
export interface AlternativeView {
  viewId: string;
  slug: string;
  displayName?: Maybe<string>;
  /** What the view is for; only its organisers see this. */
  referenceDescription?: Maybe<string>;
  startDate?: Maybe<string>;
  endDate?: Maybe<string>;
  venue?: Maybe<StoredViewVenue>;
  descriptions?: Maybe<Record<string, string | null>>;
  imageURLs?: Maybe<Record<string, string | null>>;
  bannerURL?: Maybe<string>;
  backgroundImage?: Maybe<string>;
  titleReplacementImage?: Maybe<string>;
  titleReplacementImageSvg?: Maybe<string>;
  showOnHomePage?: Maybe<boolean>;
  /**
   * Ids may be numbers or text here; `toViewValues` makes them all text, which the form's
   * comparisons rely on.
   */
  ticketTypes?: (string | number)[];
  ticketTypesShowInMainEvent?: (string | number)[];
  addOns?: (string | number)[];
}

/**
 * Turns "51.5" into 51.5. Null, undefined, empty text and text that isn't a number all end as
 * null, so NaN doesn't reach the form.
 */
const toCoordinate = (value: Maybe<number | string>): number | null => Number(value) || null;

/**
 * Moves the stored names onto those of the form, such as `venueStreet` to `street`, with "" for
 * missing texts and false for missing flags. It accepts an empty record, which is how a new view
 * gets its blank venue.
 */
const venueOf = (venue: StoredViewVenue) =>
  toVenueValues({
    displayName: venue.displayName ?? "",
    streetNumber: venue.venueStreetNumber ?? "",
    street: venue.venueStreet ?? "",
    city: venue.city ?? "",
    state: venue.venueState ?? "",
    postalCode: venue.venuePostalCode ?? "",
    country: venue.country ?? "",
    flagHidden: !!venue.venueHidden,
    flagDisabled: !!venue.venueDisabledAccess,
    googlePlaceId: venue.googlePlaceId ?? "",
    latitude: toCoordinate(venue.latitude ?? venue.venueLatitude),
    longitude: toCoordinate(venue.longitude ?? venue.venueLongitude),
    hideUntil: venue.hideVenueUntil,
  });

/** The languages that are overridden; where none is yet, the event's first one is ready for when the part is checked. */
function languageChecks(texts: ByLanguage, eventTexts: Event["descriptions"]): Record<string, boolean> {
  // Texts in `en` and `fr` give both a check. With no texts and an event described only in `de`,
  // the result is `{ de: true }`, while the check of the whole part stays off.
  const codes = Object.keys(texts);
  return Object.fromEntries((codes.length ? codes : [firstLanguageOf(eventTexts)]).map((code) => [code, true]));
}

/** The form's values for a stored view, or for a new one. A check is on where the view overrides that part. */
export function toViewValues(event: Pick<Event, "descriptions" | "imageURLs">, view: Partial<AlternativeView> = {}) {
  // Empty entries have to go first, because the number of keys left decides below whether the part
  // counts as overridden.
  const descriptions = filledOnly(view.descriptions);
  const imageURLs = filledOnly(view.imageURLs);
  // The logo may be stored under either name, and the first with text wins. It is sent back as
  // `titleReplacementImage` in both cases.
  const titleReplacementImage = view.titleReplacementImage || view.titleReplacementImageSvg || "";
  // Dates count as overridden only when both ends are set, and the venue only when it has a name.
  // A view without a background image starts with `autoBackground` on, ready for when that part is
  // checked.
  return {
    viewId: view.viewId ?? null,
    slug: view.slug ?? "",
    referenceDescription: view.referenceDescription ?? "",
    bannerURL: view.bannerURL,
    showOnHomePage: view.showOnHomePage ?? null,
    titleCheck: !!view.displayName,
    title: view.displayName ?? "",
    dateCheck: !!view.startDate && !!view.endDate,
    startDate: toFormClock(view.startDate),
    endDate: toFormClock(view.endDate),
    venueDetailsCheck: !!view.venue?.displayName,
    ...venueOf(view.venue ?? {}),
    locationInformation: view.venue?.locationInformation ?? "",
    languages: languagesOf(filledOnly(event.descriptions), filledOnly(event.imageURLs), descriptions, imageURLs),
    descriptionsCheck: Object.keys(descriptions).length > 0,
    descriptionChecks: languageChecks(descriptions, event.descriptions),
    descriptions,
    imageURLsCheck: Object.keys(imageURLs).length > 0,
    posterChecks: languageChecks(imageURLs, event.imageURLs),
    imageURLs,
    backgroundCheck: !!view.backgroundImage,
    backgroundImage: view.backgroundImage ?? "",
    autoBackground: !view.backgroundImage,
    eventLogoCheck: !!titleReplacementImage,
    useImageInsteadOfTitle: !!titleReplacementImage,
    titleReplacementImage,
    ticketTypes: (view.ticketTypes ?? []).map(String),
    ticketTypesShowInMainEvent: (view.ticketTypesShowInMainEvent ?? []).map(String),
    addOns: (view.addOns ?? []).map(String),
  };
}

export type AlternativeViewFormValues = ReturnType<typeof toViewValues>;

const imageError = validators.imageAddress();

/** Each part whose check is off goes as null. */
export function toViewPayload(values: AlternativeViewFormValues, event: Pick<Event, "id" | "owner">) {
  // The keys of this object double as the list of fields to send as null when the venue's check is
  // off, so a field added here is cleared along with the rest.
  const venue = {
    ...splitVenue(values).venue,
    searchValue: "",
    locationInformation: values.locationInformation || null,
  };
  // A text is sent only if the part and its language are both checked and it isn't empty. Each of
  // the form's languages still gets a key: with `en` and `fr` listed and only `en` checked, the
  // result is `{ en: "Late", fr: null }`.
  const byLanguage = (isOn: boolean, checks: Record<string, boolean>, texts: ByLanguage) =>
    Object.fromEntries(values.languages.map((code) => [code, (isOn && checks[code] && texts[code]) || null]));
  // The image is sent only with both switches on. With the part checked but the image not used,
  // `useImageInsteadOfTitle` goes as false and the image as null.
  const hasLogo = values.eventLogoCheck && values.useImageInsteadOfTitle;
  // Types shown on the main page are cut down to those the view sells: with "1" sold and "1" and
  // "2" shown, only "1" is sent.
  const attributes = {
    eventId: event.id,
    viewId: values.viewId,
    slug: values.slug,
    referenceDescription: values.referenceDescription.trim(),
    bannerURL: values.bannerURL,
    showOnHomePage: values.showOnHomePage,
    title: values.titleCheck ? values.title.trim() : null,
    startDate: values.dateCheck ? toApiClock(values.startDate) : null,
    endDate: values.dateCheck ? toApiClock(values.endDate) : null,
    venue: values.venueDetailsCheck ? venue : Object.fromEntries(Object.keys(venue).map((name) => [name, null])),
    descriptions: byLanguage(values.descriptionsCheck, values.descriptionChecks, values.descriptions),
    imageURLs: byLanguage(values.imageURLsCheck, values.posterChecks, values.imageURLs),
    autoBackground: values.backgroundCheck ? values.autoBackground : null,
    backgroundImage: (values.backgroundCheck && !values.autoBackground && values.backgroundImage) || null,
    useImageInsteadOfTitle: values.eventLogoCheck ? values.useImageInsteadOfTitle : null,
    titleReplacementImage: (hasLogo && values.titleReplacementImage) || null,
    ticketTypes: values.ticketTypes,
    ticketTypesShowInMainEvent: values.ticketTypesShowInMainEvent.filter((id) => values.ticketTypes.includes(id)),
    addOns: values.addOns,
  };
  return { attributes, relationships: { owner: { data: { id: event.owner.id } } } };
}

export type ViewPayload = ReturnType<typeof toViewPayload>;

/** Only the parts that are overridden are checked. */
export function validateAlternativeView(values: AlternativeViewFormValues, t?: TFunction): FormErrors {
  const say = messagesOf(t);
  const isCountryKnown = COUNTRIES.some(({ name }) => name.common === values.country);
  // The images share one error key, so a single message stands for them all: the last one found,
  // or nothing when no address has an error.
  const posterError = values.imageURLsCheck && Object.values(values.imageURLs).map(imageError).findLast(Boolean);
  const logoError = values.eventLogoCheck && imageError(values.titleReplacementImage);
  // The order matters, as a later spread replaces an earlier error for the same field. An empty
  // country is first "not supported" and then "required", and the second is what the form shows. A
  // condition that is false spreads to nothing.
  return {
    ...(!SLUG_PATTERN.test(values.slug) && { slug: say("validation.slugInvalid") }),
    ...missingErrors(values, values.titleCheck ? ["slug", "title"] : ["slug"], say),
    ...(values.dateCheck && dateErrors(values, say)),
    ...(values.venueDetailsCheck && !isCountryKnown && { country: say("validation.countryNotSupported") }),
    ...(values.venueDetailsCheck && missingErrors(values, ["venueName", "country"], say)),
    ...(posterError && { imageURLs: posterError }),
    ...(logoError && { titleReplacementImage: logoError }),
  };
}
