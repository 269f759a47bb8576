/*
 * Says which fields of the event's details belong to which card, with each card's title, icon and
 * anchor. One table covers every card, and a second, partial table replaces the field lists that
 * differ for online events. Callers go through cardOf, which merges the two for a given name and
 * kind of event. CARD_NAMES gives the names for walking over all cards.
 */
import type { IconName } from "@/kit/icons/Icon";
import type { DetailsField } from "../details-values";
import { BANK_FIELDS } from "../payout";

/**
 * The table is checked against this shape with satisfies, so a mistyped icon or field name there
 * fails to compile while the table keeps its exact keys.
 */
interface Card {
  /** Key in the events' texts. */
  title: string;
  /**
   * Required, unlike the anchor: tags, confirmation, social, hosting and settings have no anchor.
   */
  icon: IconName;
  /** Its element's id, for links and walkthroughs. */
  anchor?: string;
  /**
   * An empty list is a real answer: the card holds no field for this kind of event. Because an
   * empty array is truthy, cardOf("venue", true) returns no fields instead of falling back to the
   * venue's usual list, whereas cardOf("tags", true) finds no online list and keeps "tags". A
   * field may be listed under two cards, as facebookEvent is under links and, online, under
   * social.
   */
  fields: readonly DetailsField[];
}

// prettier-ignore
const cards = {
  details: { title: "eventForm.eventDetails", icon: "info", anchor: "scroll-to-top", fields: ["owner", "displayName", "shortName", "slug", "minimumAge"] },
  times: { title: "eventForm.eventTimes", icon: "clock-2", anchor: "scroll-to-date", fields: ["startDate", "endDate", "salesStartDate", "salesEndDate", "checkInStart", "checkInEnd", "timezone"] },
  venue: { title: "altVenue.venueDetails", icon: "location-pin", anchor: "scroll-to-eventVenue", fields: ["venueName", "streetNumber", "street", "city", "state", "postalCode", "country", "googlePlaceId", "latitude", "longitude", "currency", "flagRegionHasTax", "flagApplyTax", "flagDisabled", "flagHidden", "hideUntil", "rsvpAlternativeInformation"] },
  description: { title: "onlineEventForm.eventDescription", icon: "edit", anchor: "scroll-to-eventDescription", fields: ["descriptions"] },
  images: { title: "onlineEventForm.eventImages", icon: "image", anchor: "scroll-to-eventImages", fields: ["imageURLs", "backgroundURL", "autoBackground", "titleReplacementImage", "useImageInsteadOfTitle", "buttonColour"] },
  type: { title: "eventForm.eventType", icon: "toggle", anchor: "scroll-to-eventType", fields: ["eventType", "primaryEventType"] },
  categories: { title: "eventForm.eventCategories", icon: "toggle", anchor: "scroll-to-eventType", fields: ["eventCategory"] },
  genres: { title: "eventForm.eventGenres", icon: "music", anchor: "scroll-to-eventGenres", fields: ["eventGenres"] },
  tags: { title: "eventForm.tags", icon: "promotions", fields: ["tags"] },
  shareImages: { title: "eventForm.socialMediaLinkShareImages", icon: "shared-node", anchor: "scroll-to-eventMediaImages", fields: ["ogImage", "twitterImage"] },
  links: { title: "eventForm.additionalInformation", icon: "link", anchor: "scroll-to-eventAdditionalInformation", fields: ["externalUrl", "facebookEvent"] },
  confirmation: { title: "eventForm.customConfirmationText", icon: "notes", fields: ["customConfirmationPageText", "customConfirmationPageTextFullReplacement"] },
  nft: { title: "nftCard.title", icon: "nft", anchor: "scroll-to-nft", fields: ["flagNftOwnershipRequired", "ethereum", "polygon", "mainnet"] },
  currencies: { title: "additionalCurrencies.title", icon: "money", anchor: "scroll-to-additional-currencies", fields: ["additionalCurrencies"] },
  rules: { title: "entryRules.title", icon: "check-in", anchor: "scroll-to-rules", fields: ["scanRules"] },
  paymentDetails: { title: "payoutDetails.title", icon: "bank", anchor: "scroll-to-PayoutDetails", fields: ["flagPaymentDetails", "countryPayout", ...BANK_FIELDS] },
  social: { title: "onlineEventForm.socialMedia", icon: "export", fields: [] },
  hosting: { title: "onlineEventForm.hostingDetails", icon: "devices", fields: [] },
  settings: { title: "onlineEventForm.eventSettings", icon: "settings", fields: [] },
} satisfies Record<string, Card>;

/**
 * Derived from the table, so a new card needs no second entry here. Annotating the table as
 * Record<string, Card> instead of using satisfies would widen this to string.
 */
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

/**
 * Object.keys is typed as string[], hence the cast. The names come in the order in which the table
 * declares them, so moving a row there changes the order here. Cards without fields are included.
 */
export const CARD_NAMES = Object.keys(cards) as CardName[];
