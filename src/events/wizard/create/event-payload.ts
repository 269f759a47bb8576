/*
 * Turns the wizard's values into the resource that is sent to create or update an event. It sends
 * nothing and changes nothing itself; the caller supplies what the form doesn't settle: currency,
 * slug seed and draft state. Dates are converted to the server's clock format, and images whose
 * switch hides them go out as empty strings.
 */
import { slugify } from "@/kit/values/slug";
import type { EventResource } from "@/kernel/events/event";
import { artworkAttributes } from "../../form/artwork";
import { toEventCurrency } from "../../form/event-currency";
import { filledOnly } from "../../form/languages";
import { splitVenue } from "../../form/venue/venue-values";
import { toApiClock } from "../../form/wall-clock";
import { shortNameOf, switchesOf, type EventWizardValues } from "../wizard-values";

export interface SaveInput {
  values: EventWizardValues;
  currencyCode: string;
  /**
   * Its last eight characters end the slug when the form has none. The same name and seed give the
   * same slug, so useCreateEvent keeps the seed in the form for a retry.
   */
  slugSeed: string;
  isDraft: boolean;
}

export function toEventPayload({ values, currencyCode, slugSeed, isDraft }: SaveInput): EventResource {
  // Trimmed once, as the short name and the slug are also derived from it.
  const displayName = values.displayName.trim();
  return {
    attributes: {
      flagDraft: isDraft,
      owner: values.brandId,
      displayName,
      shortName: values.ownShortName || shortNameOf(displayName),
      slug: values.slug || slugify(`${displayName} ${slugSeed.slice(-8)}`),
      eventType: values.eventType,
      minimumAge: Number(values.minimumAge ?? 0),
      startDate: toApiClock(values.startDate),
      endDate: toApiClock(values.endDate),
      salesStartDate: toApiClock(values.salesStartDate),
      salesEndDate: toApiClock(values.salesEndDate),
      timezone: values.timezone,
      currency: toEventCurrency(currencyCode),
      venue: splitVenue(values).venue,
      flagRegionHasTax: values.flagRegionHasTax,
      flagApplyTax: values.flagApplyTax,
      rsvpAlternativeInformation: values.rsvpAlternativeInformation,
      descriptions: filledOnly(values.descriptions),
      imageURLs: filledOnly(values.imageURLs),
      ...artworkAttributes({
        backgroundURL: values.autoBackground ? "" : values.backgroundURL,
        titleReplacementImage: values.transparentLogo ? values.titleReplacementImage : "",
      }),
      bookingFeeType: values.bookingFeeType,
      flagFundlarkEnabled: values.fundlarkEnabled,
      fundlarkConfirmed: values.fundlarkEnabled && values.fundlarkConfirmed,
      ...switchesOf(values),
      ...(values.createdFrom && { createdFrom: values.createdFrom }),
    },
    relationships: { owner: { data: { type: "manufacturer", id: values.brandId } } },
  };
}
