import type { Brand } from "@/kernel/brands/brand";
import { DEFAULT_CURRENCY } from "@/tickets/form/figures";
import { IMPORTANT_SETTINGS, importantSettingsOf } from "@/tickets/page/options/ticket-options";
import type { Event } from "@/kernel/events/event";
import { cutText } from "@/kit/values/cut-text";
import { artworkOf } from "../form/artwork";
import { countryOf, currenciesOf, toEventCurrency } from "../form/event-currency";
import { SHORT_NAME_LIMIT } from "../form/field-rules";
import { firstLanguageOf } from "../form/languages";
import { toVenueValues, type VenueCardValues } from "../form/venue/venue-values";
import { toFormClock } from "../form/wall-clock";
import { zoneFor } from "../form/time-zones";
import type { WizardRows } from "./rows/rows";
import type { TemplateSource } from "./templates/apply-template";
import type { EventPatch } from "./templates/template";

/** The event's settings that are on or off, under the API's names. */
export const SWITCHES = ["flagDisableReferral", ...IMPORTANT_SETTINGS] as const;

export type Switches = Record<(typeof SWITCHES)[number], boolean>;

export interface EventWizardValues extends VenueCardValues, WizardRows, Switches, EventPatch {
  displayName: string;
  /** A short name that was set on the details page; without one it follows the name. */
  ownShortName: string;
  slug: string;
  brandId: string;
  /** Shown while the brand list loads. */
  brandDisplayName: string;
  eventType: Record<string, boolean>;
  startDate: string;
  endDate: string;
  timezone: string;

  /** The language whose description and poster are being edited. */
  descriptionLanguage: string;
  descriptions: Record<string, string>;
  imageURLs: Record<string, string>;
  autoBackground: boolean;
  backgroundURL: string;
  transparentLogo: boolean;
  titleReplacementImage: string;

  salesStartDate: string;
  salesEndDate: string;
  bookingFeeType: NonNullable<Event["bookingFeeType"]>;
  fundlarkEnabled: boolean;
  fundlarkConfirmed: boolean;
  createdFrom: TemplateSource | null;
}

/** The values of a draft that is continued; without one, those of a new event. */
export function toWizardValues(event: Partial<Event> = {}): EventWizardValues {
  const artwork = artworkOf(event);
  return {
    ...toVenueValues(event.venue),
    ...switchesOf(event),
    displayName: event.displayName ?? "",
    ownShortName: event.shortName?.trim() === shortNameOf(event.displayName) ? "" : (event.shortName ?? ""),
    slug: event.slug ?? "",
    brandId: event.owner?.id ?? "",
    brandDisplayName: event.owner?.displayName ?? "",
    eventType: event.eventType ?? {},
    minimumAge: String(event.minimumAge ?? 0),
    startDate: toFormClock(event.startDate),
    endDate: toFormClock(event.endDate),
    timezone: event.timezone ?? Intl.DateTimeFormat().resolvedOptions().timeZone,
    currency: event.currency ?? null,
    flagRegionHasTax: event.flagRegionHasTax,
    flagApplyTax: event.flagApplyTax,
    _flagApplyTaxUserSet: !!event.id,
    rsvpAlternativeInformation: event.rsvpAlternativeInformation,
    descriptionLanguage: firstLanguageOf(event.descriptions),
    descriptions: event.descriptions ?? {},
    imageURLs: event.imageURLs ?? {},
    ...artwork,
    autoBackground: !artwork.backgroundURL,
    transparentLogo: !!artwork.titleReplacementImage,
    salesStartDate: toFormClock(event.salesStartDate),
    salesEndDate: toFormClock(event.salesEndDate),
    bookingFeeType: event.bookingFeeType ?? "forward",
    fundlarkEnabled: !!event.flagFundlarkEnabled,
    fundlarkConfirmed: !!event.fundlarkConfirmed,
    createdFrom: null,
    tickets: [],
    tableTypes: [],
    addons: [],
  };
}

export const shortNameOf = (displayName = ""): string => cutText(displayName, SHORT_NAME_LIMIT).trim();

export const switchesOf = (source: Partial<Switches>): Switches => ({
  flagDisableReferral: !!source.flagDisableReferral,
  ...importantSettingsOf(source),
});

/** The currency that was chosen, else that of the event's country, else the brand's. */
export function currencyCodeOf(values: Pick<EventWizardValues, "currency" | "country">, brand?: Brand): string {
  const [ofCountry] = currenciesOf(values.country);
  const [ofBrandCountry] = currenciesOf(brand?.country);
  return values.currency?.currency ?? ofCountry ?? brand?.currency ?? ofBrandCountry ?? DEFAULT_CURRENCY;
}

/** Until a venue is named, an event is taken to be where its brand is at home. */
export function homeOf(brand: Brand | undefined, timezone: string): Partial<EventWizardValues> {
  if (!brand) return {};
  const country = countryOf(brand.country)?.name.common ?? "";
  return {
    country,
    timezone: zoneFor(country, timezone),
    currency: toEventCurrency(currencyCodeOf({ currency: null, country: "" }, brand)),
  };
}
