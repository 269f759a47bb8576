import type { IconName } from "@/kit/icons/Icon";
import type { DetailsField } from "../details-values";
import { BANK_FIELDS } from "../payout";

interface Card {
  /** Key in the events' texts. */
  title: string;
  icon: IconName;
  fields: readonly DetailsField[];
}

// prettier-ignore
const cards = {
  details: { title: "eventForm.eventDetails", icon: "info", fields: ["owner", "displayName", "shortName", "slug", "minimumAge"] },
  times: { title: "eventForm.eventTimes", icon: "clock-2", fields: ["startDate", "endDate", "salesStartDate", "salesEndDate", "checkInStart", "checkInEnd", "timezone"] },
  venue: { title: "altVenue.venueDetails", icon: "location-pin", fields: ["venueName", "streetNumber", "street", "city", "state", "postalCode", "country", "googlePlaceId", "latitude", "longitude", "currency", "flagRegionHasTax", "flagApplyTax", "flagDisabled", "flagHidden", "hideUntil", "rsvpAlternativeInformation"] },
  description: { title: "onlineEventForm.eventDescription", icon: "edit", fields: ["descriptions"] },
  images: { title: "onlineEventForm.eventImages", icon: "image", fields: ["imageURLs", "backgroundURL", "autoBackground", "titleReplacementImage", "useImageInsteadOfTitle", "buttonColour"] },
  type: { title: "eventForm.eventType", icon: "toggle", fields: ["eventType", "primaryEventType"] },
  categories: { title: "eventForm.eventCategories", icon: "toggle", fields: ["eventCategory"] },
  genres: { title: "eventForm.eventGenres", icon: "music", fields: ["eventGenres"] },
  tags: { title: "eventForm.tags", icon: "promotions", fields: ["tags"] },
  shareImages: { title: "eventForm.socialMediaLinkShareImages", icon: "shared-node", fields: ["ogImage", "twitterImage"] },
  links: { title: "eventForm.additionalInformation", icon: "link", fields: ["externalUrl", "facebookEvent"] },
  confirmation: { title: "eventForm.customConfirmationText", icon: "notes", fields: ["customConfirmationPageText", "customConfirmationPageTextFullReplacement"] },
  nft: { title: "nftCard.title", icon: "nft", fields: ["flagNftOwnershipRequired", "ethereum", "polygon", "mainnet"] },
  currencies: { title: "additionalCurrencies.title", icon: "money", fields: ["additionalCurrencies"] },
  rules: { title: "entryRules.title", icon: "check-in", fields: ["scanRules"] },
  paymentDetails: { title: "payoutDetails.title", icon: "bank", fields: ["flagPaymentDetails", "countryPayout", "countryCode", ...BANK_FIELDS] },
  social: { title: "onlineEventForm.socialMedia", icon: "export", fields: [] },
  hosting: { title: "onlineEventForm.hostingDetails", icon: "devices", fields: [] },
  settings: { title: "onlineEventForm.eventSettings", icon: "settings", fields: [] },
} satisfies Record<string, Card>;

export type CardName = keyof typeof cards;

// prettier-ignore
const onlineFields: Partial<Record<CardName, Card["fields"]>> = {
  times: [...cards.times.fields, "currency", "reminder", "reminderEmailDate", "reminderEmailMinutes"],
  venue: [],
  links: [],
  social: ["facebookEvent", "twitterHashtag"],
  hosting: ["provider", "streamCode", "meetingUrl", "meetingPassword", "preEventImage"],
  settings: ["flagDonation", "donationType", "minAmount", "amountOptions"],
};

/** A card of the details form with the fields that it holds for this kind of event. */
export const cardOf = (name: CardName, isOnline = false): Card => ({
  ...cards[name],
  fields: (isOnline && onlineFields[name]) || cards[name].fields,
});

export const CARD_NAMES = Object.keys(cards) as CardName[];
