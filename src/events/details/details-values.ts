/*
 * Turns a stored event into the flat values that the form edits, and edited values back into the
 * attributes of a save. toDetailsValues fills gaps with fallbacks such as an empty text, which
 * must not go out as if somebody had entered them. toDetailsSave therefore runs attributesOf
 * twice, on the untouched event and on the user's values, and meant keeps what differs between the
 * two or what the server's record has.
 */
import { readRecord } from "@/kernel/api/loose-values";
import type { Event, EventResource } from "@/kernel/events/event";
import { changesOf } from "@/kernel/form/form-values";
import { artworkAttributes, artworkOf, replacingSvg } from "../form/artwork";
import { toAdditionalCurrencies } from "../form/event-currency";
import { chosenKeys } from "../form/field-rules";
import { filledOnly } from "../form/languages";
import { buildVlEventMetadata } from "../form/partner-listing";
import { splitVenue, toVenueValues } from "../form/venue/venue-values";
import { toApiClock, toFormClock } from "../form/wall-clock";
import { CORE } from "../settings/event-save";
import { isPayoutEdited, toPayoutAttributes, toPayoutValues } from "./payout";

type Flags = Record<string, boolean>;

/** Only what is on, so that a switch turned on and off again is no edit. */
export const flagsOf = (names: string[]): Flags => Object.fromEntries(names.map((name) => [name, true]));

/**
 * An event type of { concert: true, festival: false } becomes { concert: true }, and null an empty
 * record.
 */
const turnedOn = (flags: Flags | null | undefined) => flagsOf(chosenKeys(flags ?? {}));

/**
 * A stored date wins over stored minutes, and 0 minutes count as no reminder.
 */
function reminderOf(event: Event): "none" | "onDate" | "minutesBefore" {
  if (event.reminderEmailDate) return "onDate";
  return event.reminderEmailMinutes ? "minutesBefore" : "none";
}

/**
 * Numbers become texts here and numbers again in a save: a missing minimumAge is "0" in the form
 * and 0 in inPersonAttributes. That 0 is the same before and after an edit of something else, so
 * it isn't sent.
 */
export function toDetailsValues(event: Event) {
  // autoBackground and useImageInsteadOfTitle aren't read from the event; they follow from whether
  // the images are there.
  const artwork = artworkOf(event);
  const hosting = event.hostingDetails ?? {};
  return {
    owner: event.owner.id,
    displayName: event.displayName,
    shortName: event.shortName ?? "",
    slug: event.slug ?? "",
    externalEventSource: event.externalEventSource,
    minimumAge: String(event.minimumAge ?? 0),

    startDate: toFormClock(event.startDate),
    endDate: toFormClock(event.endDate),
    salesStartDate: toFormClock(event.salesStartDate),
    // The wizard leaves it open in a draft, meaning the event's end.
    salesEndDate: toFormClock(event.salesEndDate || event.endDate),
    checkInStart: toFormClock(event.checkInStart),
    checkInEnd: toFormClock(event.checkInEnd),
    timezone: event.timezone ?? "",
    currency: event.currency ?? null,

    ...toVenueValues(event.venue),
    flagRegionHasTax: !!event.flagRegionHasTax,
    flagApplyTax: !!event.flagApplyTax,
    rsvpAlternativeInformation: event.rsvpAlternativeInformation ?? "",

    descriptions: filledOnly(event.descriptions),
    imageURLs: filledOnly(event.imageURLs),
    ...artwork,
    autoBackground: !artwork.backgroundURL,
    useImageInsteadOfTitle: !!artwork.titleReplacementImage,
    buttonColour: event.buttonColour ?? "",
    ogImage: event.ogImage ?? "",
    twitterImage: event.twitterImage ?? "",

    eventType: turnedOn(event.eventType),
    primaryEventType: event.primaryEventType ?? "",
    eventGenres: turnedOn(event.vlEventMetadataObj?.eventGenres),
    eventCategory: turnedOn(event.vlEventMetadataObj?.eventCategory),
    tags: event.tags ?? [],
    externalUrl: event.externalUrl ?? "",
    facebookEvent: event.facebookEvent ?? "",
    twitterHashtag: event.twitterHashtag ?? "",
    customConfirmationPageText: event.customConfirmationPageText ?? "",
    customConfirmationPageTextFullReplacement: !!event.customConfirmationPageTextFullReplacement,

    flagNftOwnershipRequired: !!event.flagNftOwnershipRequired,
    ethereum: event.nftContracts?.ethereum ?? [],
    polygon: event.nftContracts?.polygon ?? [],
    mainnet: event.nftLists?.["solana-mainnet"] ?? [],
    additionalCurrencies: Object.keys(event.additionalCurrencies ?? {}),
    scanRules: (event.eventRules?.ticket_scan_rules ?? []).map(({ period, quantity }) => ({
      period,
      quantity: String(quantity),
    })),
    ...toPayoutValues(event),

    reminder: reminderOf(event),
    reminderEmailDate: toFormClock(event.reminderEmailDate),
    reminderEmailMinutes: String(event.reminderEmailMinutes ?? ""),
    flagDonation: !!event.flagDonation,
    donationType: event.donationDetails?.type ?? null,
    minAmount: String(event.donationDetails?.minAmount ?? ""),
    amountOptions: (event.donationDetails?.amountOptions ?? []).map(String),
    provider: hosting.provider ?? "",
    streamCode: hosting.streamCode ?? "",
    meetingUrl: hosting.meetingUrl ?? "",
    meetingPassword: hosting.meetingPassword ?? "",
    preEventImage: hosting.preEventImage ?? "",
  };
}

export type DetailsValues = ReturnType<typeof toDetailsValues>;
export type DetailsField = keyof DetailsValues;

function sharedAttributes(values: DetailsValues): Partial<Event> {
  const { shortName, slug, timezone, eventType, primaryEventType, tags, ogImage, twitterImage, buttonColour } = values;
  // Clock times return to the stored form, with a space in place of the T. An image that is
  // switched off goes out as an empty text, while the values keep its address.
  return {
    displayName: values.displayName.trim(),
    shortName,
    slug,
    startDate: toApiClock(values.startDate),
    endDate: toApiClock(values.endDate),
    salesStartDate: toApiClock(values.salesStartDate),
    salesEndDate: toApiClock(values.salesEndDate),
    timezone,
    currency: values.currency ?? undefined,
    descriptions: filledOnly(values.descriptions),
    imageURLs: filledOnly(values.imageURLs),
    ...artworkAttributes({
      backgroundURL: values.autoBackground ? "" : values.backgroundURL,
      titleReplacementImage: values.useImageInsteadOfTitle ? values.titleReplacementImage : "",
    }),
    buttonColour,
    ogImage,
    twitterImage,
    eventType,
    primaryEventType,
    tags,
    facebookEvent: values.facebookEvent.trim(),
  };
}

function inPersonAttributes(values: DetailsValues, event: Event): Partial<Event> {
  // The event's own currency is no additional one: with GBP as the currency, ["GBP", "USD"] leaves
  // ["USD"].
  const currencies = values.additionalCurrencies.filter((code) => code !== values.currency?.currency);
  // The stored eventRules are spread first, so that rules other than the scan rules stay in the
  // record that is sent.
  return {
    minimumAge: Number(values.minimumAge),
    checkInStart: toApiClock(values.checkInStart),
    checkInEnd: toApiClock(values.checkInEnd),
    flagRegionHasTax: values.flagRegionHasTax,
    flagApplyTax: values.flagApplyTax,
    rsvpAlternativeInformation: values.rsvpAlternativeInformation,
    externalUrl: values.externalUrl.trim(),
    customConfirmationPageText: values.customConfirmationPageText,
    customConfirmationPageTextFullReplacement: values.customConfirmationPageTextFullReplacement,
    flagNftOwnershipRequired: values.flagNftOwnershipRequired,
    nftContracts: { ethereum: values.ethereum, polygon: values.polygon },
    nftLists: { "solana-mainnet": values.mainnet },
    additionalCurrencies: toAdditionalCurrencies(currencies, event.additionalCurrencies),
    eventRules: {
      ...event.eventRules,
      ticket_scan_rules: values.scanRules.map(({ period, quantity }) => ({ period, quantity: Number(quantity) })),
    },
  };
}

function onlineAttributes(values: DetailsValues): Partial<Event> {
  const { reminder, flagDonation, donationType: type, provider, streamCode, meetingUrl, meetingPassword } = values;
  // Fixed amounts of ["5", "10"] become [5, 10]. For another type, a minimum that is empty, 0 or
  // no number becomes undefined.
  const amounts =
    type === "fixed"
      ? { amountOptions: values.amountOptions.map(Number) }
      : { minAmount: Number(values.minAmount) || undefined };
  // What the choices rule out is emptied or left out, even if its field still holds a value: a
  // reminder by minutes clears the date, a donation that is off sends null, and a provider other
  // than zoom sends streamCode without the meeting's address and password.
  return {
    twitterHashtag: values.twitterHashtag.trim(),
    reminderEmailDate: reminder === "onDate" ? toApiClock(values.reminderEmailDate) : "",
    reminderEmailMinutes: reminder === "minutesBefore" ? Number(values.reminderEmailMinutes) : null,
    flagDonation,
    donationDetails: flagDonation && type ? { type, ...amounts } : null,
    hostingDetails: {
      provider,
      preEventImage: values.preEventImage,
      ...(provider === "zoom" ? { meetingUrl, meetingPassword } : { streamCode }),
    },
  };
}

interface SaveOptions {
  asDraft?: boolean;
  isVlDomain?: boolean;
  /**
   * Goes out inside the venue, as false when it is left out.
   */
  notifyTicketHolders?: boolean;
}

/** What the user has changed, and of the rest what the server has sent: elsewhere the form only has a fallback. */
function meant<Values extends object>(before: Values, after: Values, sent: object | null | undefined) {
  const [changes, known] = [changesOf(before, after), readRecord(sent)];
  // A stored null counts as sent; only undefined doesn't. The values come from `after`, so `sent`
  // decides which names go but not what they say.
  const isMeant = (name: string) => name in changes || known[name] !== undefined;
  return Object.fromEntries(Object.entries(after).filter(([name]) => isMeant(name))) as Partial<Values>;
}

/**
 * The save of the form's values over `event`, the record that they were edited from. Beside the user's changes it has
 * only what always goes with it, as the form may not know all words of a newer server's.
 */
export function toDetailsSave(values: DetailsValues, event: Event, options: SaveOptions = {}): EventResource {
  // What saving the untouched form would give. As both sides pass through the same conversions,
  // these don't look like edits: a minimumAge of "18+" is NaN on both and stays out. isVlDomain
  // must be passed on, or the metadata would be missing here and count as changed.
  const before = attributesOf(toDetailsValues(event), event, { isVlDomain: options.isVlDomain });
  // The event has the listing under another name than the save, and meant looks names up as the
  // save spells them.
  const known: Record<string, unknown> = { ...event, metadata: event.vlEventMetadataObj };
  // These go along unchanged, provided that the event has a value for them.
  const always = [...CORE, "venue", "metadata", "flagDraft", "version"].map((name) => [name, known[name]]);
  // replacingSvg comes last, so it sees just the images that are really being sent.
  return { attributes: replacingSvg(meant(before, attributesOf(values, event, options), Object.fromEntries(always))) };
}

function attributesOf(values: DetailsValues, event: Event, options: SaveOptions): Record<string, unknown> {
  const { asDraft = false, isVlDomain = false, notifyTicketHolders = false } = options;
  // toDetailsSave treats the venue as one attribute, so a changed city sends all of it. Filtering
  // its fields here first keeps out those that nobody sent or changed, such as flagHidden. The
  // country is split off because an online event names none.
  const { country, ...venue } = meant(splitVenue(toDetailsValues(event)).venue, splitVenue(values).venue, event.venue);
  const { eventGenres, eventCategory } = values;
  // Payout attributes appear only once the payout is edited. The untouched side then has none of
  // them, so a new accountNumber takes the unchanged accountName with it.
  return {
    ...sharedAttributes(values),
    ...(isPayoutEdited(values, toPayoutValues(event)) && toPayoutAttributes(values)),
    owner: values.owner,
    ...(event.isOnlineEvent ? onlineAttributes(values) : inPersonAttributes(values, event)),
    ...(isVlDomain && { metadata: buildVlEventMetadata({ eventGenres, eventCategory }, event) }),
    venue: { ...venue, ...(!event.isOnlineEvent && { country }), notifyTicketHolders },
    flagDraft: asDraft,
    version: event.version,
  };
}
