import { anything, numberOrNull } from "@/kernel/api/fallback-fields";
import { appConfig } from "../config";
import { isObject, readText } from "../api/loose-values";
import {
  amount,
  dictionary,
  field,
  flag,
  list,
  moment,
  number,
  oneOf,
  optional,
  parse,
  record,
  text,
  whereSent,
  type Infer,
} from "../api/record";
import { currencyFractionDigits } from "@/kit/values/currency-digits";
import { MetaPixel, TrackingCodes } from "../brands/brand";
import { getWhiteLabelConfig } from "../frame/white-label";
import { appStore } from "../store/store";

const SentCurrency = record(
  {
    /** ISO code. */
    currency: text,
    decimal_places: numberOrNull,
    symbol: text,
  },
  { keepsOthers: true },
);
export const EventCurrency = field((value) => {
  const { decimal_places: digits, ...currency } = parse(SentCurrency, value);
  return { ...currency, decimal_places: digits ?? currencyFractionDigits(currency.currency) };
});
export type EventCurrency = Infer<typeof EventCurrency>;

export const EventVenue = record(
  whereSent({
    id: text,
    displayName: text,
    streetNumber: text,
    street: text,
    city: text,
    state: text,
    postalCode: text,
    country: text,
    /** The location stays hidden until its disclosure date. */
    flagHidden: flag,
    hideUntil: optional(moment),
    flagDisabled: flag,
    googlePlaceId: text,
    latitude: optional(number),
    longitude: optional(number),
    locationInformation: text,
    /** Sent with a change of venue, and not read back. */
    notifyTicketHolders: flag,
  }),
  { keepsOthers: true },
);
export type EventVenue = Infer<typeof EventVenue>;

export const EventOwner = record(
  {
    id: text,
    displayName: text,
    ...whereSent({
      exclusive: flag,
      viewerHasMessagingRole: flag,
      flagEnablePrizes: flag,
      flagEnableExperiments: flag,
      flagEnableSalesAnalytics: flag,
      flagEnablePromoterCommission: flag,
      flagEnablePromoterPayouts: flag,
      flagEnablePromoterSignOff: flag,
      flagEnableEventManagement: flag,
    }),
  },
  { keepsOthers: true },
);
export type EventOwner = Infer<typeof EventOwner>;

/** The signed-in user's own standing on an event. */
export const EventSelf = record(
  {
    id: text,
    ...whereSent({
      type: text,
      role: text,
      referral_link: text,
      /** Whether the user may see the customers of the event's brand. */
      hasBrandCrmAccess: flag,
      /** Their part in the event's workspace, where it doesn't follow from the role; null is none: see `workspaceRoleOf`. */
      workspaceRole: optional(text),
      /** They call the cues of the show, whatever their role. */
      isShowCaller: flag,
    }),
  },
  { keepsOthers: true },
);
export type EventSelf = Infer<typeof EventSelf>;

/** How the partner domain lists an event. */
export const PartnerListing = record(
  whereSent({
    eventGrade: number,
    flagPrivate: flag,
    flagRecommended: flag,
    accessSubGroup: optional(text),
    eventGenres: optional(dictionary(flag)),
    eventCategory: optional(dictionary(flag)),
    rsvpUrl: text,
    brief: text,
    region: text,
  }),
  { keepsOthers: true },
);
export type PartnerListing = Infer<typeof PartnerListing>;

export const ScanRule = record({ period: text, quantity: number });
export type ScanRule = Infer<typeof ScanRule>;

export const NftContracts = record(whereSent({ ethereum: list(text), polygon: list(text) }));
export const NftLists = record(whereSent({ "solana-mainnet": list(text) }));

export const textOrNumber = field((value) => (typeof value === "number" ? value : (readText(value) ?? "")));

/** The full record of one event. Dates are texts as the API sends them: without a zone they are UTC. */
export const Event = record(
  {
    id: text,
    /** "draft", "unpublished", "published", "scheduled" or another state of the server's. */
    status: field((value) => readText(value) ?? "draft"),
    displayName: text,
    owner: EventOwner,
    ...whereSent({
      self: EventSelf,
      version: number,

      /** The template that the event was made from, with its answers. */
      createdFrom: record({ templateId: text, answers: dictionary(text) }),

      published: flag,
      flagDraft: flag,
      scheduledAt: moment,
      flagCancelled: flag,
      flagPostponed: flag,
      postponedStart: moment,
      postponedEnd: moment,
      postponedUntil: moment,
      /** "disabled", "all", "beforePostponed" or another of the server's. It may not say. */
      postponedRefundPolicy: text,
      postponedRefundPolicyText: text,
      flagFundsRemitted: flag,
      isOnlineEvent: flag,
      hasSales: flag,
      hasRsvpCustomer: flag,
      hasAlternativeViews: flag,

      shortName: text,
      slug: text,
      url_name: text,
      previewKey: text,
      consumerSite: text,
      externalEventPartnerDomain: text,

      startDate: moment,
      endDate: moment,
      salesStartDate: moment,
      salesEndDate: moment,
      checkInStart: moment,
      checkInEnd: moment,
      timezone: text,

      currency: EventCurrency,
      additionalCurrencies: dictionary(EventCurrency),
      /** The currency that the organiser is looking at. */
      selectedCurrency: optional(text),

      /** "stock": a ticket type's figure is what is left to sell; otherwise it is the most that may ever be sold. */
      inventoryMode: text,
      flagTimeSlotsEnabled: flag,
      allowPriceEditing: optional(flag),
      flagFundlarkEnabled: flag,
      flagFundlarkPaymentsReady: flag,
      fundlarkConfirmed: flag,
      fundlarkDeadlineMode: oneOf("none", "after_start", "before_end", "specific_time"),
      fundlarkDeadline: optional(moment),
      fundlarkDeadlineOffsetMinutes: optional(number),
      minOrder: optional(number),
      maxTicketsPerOrder: optional(number),
      referralTier1Sales: optional(number),
      referralTier2Sales: optional(number),
      referralTier3Sales: optional(number),
      referralTier1Percentage: optional(number),
      referralTier2Percentage: optional(number),
      referralTier3Percentage: optional(number),
      /** The look of its reward e-mails, and the one in force, which may be the brand's. */
      rewardsEmailBranding: field((look) => look),
      rewardsEmailBrandingResolved: field((look) => look),
      flagCollectNames: flag,
      flagNameChecks: flag,
      flagIDRequired: flag,
      flagEnableWaitingList: flag,
      flagEnableAddOnWaitingList: flag,
      flagResaleEnabled: flag,
      flagEnableAddOnResale: flag,
      attendeeTags: list(text),
      /** Who pays the booking fee, and when buyers see it. */
      bookingFeeType: oneOf("forward", "forward_checkout", "absorbed"),
      /** The event's region wants fees in the advertised price. */
      flagRegionHasAllInPrices: flag,
      flagSeatMapAllowed: flag,
      /** "seats_io" where the outside seat chart provider sells the seats. */
      seatProvider: optional(text),
      seatMapType: optional(text),
      flagAllowGuestTicketsByOptIns: flag,

      venue: optional(EventVenue),

      descriptions: dictionary(text),
      imageURLs: dictionary(text),
      imageURL: optional(text),
      thumbnailURL: optional(text),
      pinned: flag,
      backgroundImage: text,
      backgroundURL: text,
      blurredBackgroundUrl: text,
      titleReplacementImage: text,
      titleReplacementImageSvg: text,
      buttonColour: text,
      ogImage: text,
      twitterImage: text,
      externalUrl: text,
      facebookEvent: text,
      twitterHashtag: text,
      tags: list(text),
      eventType: dictionary(flag),
      primaryEventType: text,
      flagDonation: flag,
      donationDetails: optional(
        record({ type: oneOf("choice", "fixed"), ...whereSent({ minAmount: amount, amountOptions: list(amount) }) }),
      ),
      bankingDetails: dictionary(text),
      reminderEmailDate: moment,
      reminderEmailMinutes: optional(number),
      rsvpAlternativeInformation: text,
      rsvpUrl: text,
      customConfirmationPageText: text,
      customConfirmationPageTextFullReplacement: flag,
      eventRules: record(whereSent({ ticket_scan_rules: list(ScanRule) }), { keepsOthers: true }),
      /** Where an online event is streamed or met. */
      hostingDetails: dictionary(text),

      externalEventSource: text,
      /** Its dates are managed by the outside ticketing system. */
      isPlxEvent: flag,
      externalEventPartner: text,
      flagIsStripeConnected: flag,
      flagIsStripePaymentMethod: flag,
      flagIsFixedQuotaAvailable: flag,
      flagHasStripePaymentPlanCurrency: flag,
      flagAuctionsEnabled: flag,

      flagInvitationsOnly: flag,
      flagCarer: flag,
      flagGuestAddOnDisabled: flag,
      flagRefunds: flag,
      flagForceAcceptInvitationByEmailHolder: flag,
      flagPasswordProtected: flag,
      flagDisableReferral: flag,
      supersededByEventId: optional(textOrNumber),
      flagRequireOrderApproval: flag,
      flagOrderPaymentMethodDisplay: flag,
      flagRequirePaymentApproval: flag,
      eventGrade: number,
      flagPrivate: flag,
      flagVlRsvp: flag,
      accessSubGroup: optional(text),
      minimumAge: textOrNumber,
      flagNftOwnershipRequired: flag,
      nftContracts: NftContracts,
      nftLists: NftLists,
      vlEventMetadataObj: PartnerListing,
      /** These four are on unless they are false. */
      walletPassesEnabled: optional(flag),
      walletAppleEnabled: optional(flag),
      walletGoogleEnabled: optional(flag),
      walletPassAutoUpdate: optional(flag),
      walletBarcodeReleaseHours: number,
      walletRotatingBarcode: flag,
      walletPassLinkLabel: text,
      walletPassLinkUrl: text,
      /** The checkout agreement, in any of the forms that it has had. */
      customEventTermsHtml: anything,
      confirmationEmailText: text,
      confirmationEmailReplyTo: text,
      ...TrackingCodes.fields,
      pixels: list(MetaPixel),
      hiveSegment: text,
      flagRegionHasTax: flag,
      flagApplyTax: flag,
      flagPaymentDetails: flag,
      countryCode: text,
    }),
  },
  { keepsOthers: true },
);
export type Event = Infer<typeof Event>;

/** A resource as the API sends and takes it. */
export interface EventResource {
  id?: string | number;
  type?: string;
  /** A save names another brand by its id. */
  attributes?: Partial<Omit<Event, "owner">> & { owner?: Event["owner"] | string } & Record<string, unknown>;
  relationships?: Record<string, { data?: unknown }>;
}

export function normalizeEventResource({ type: _type, attributes, relationships, ...own }: EventResource): Event {
  const owner = relationships?.owner?.data;
  const self = relationships?.self?.data;
  // What has no id is an envelope, whose members aren't the event's.
  const sent: Record<string, unknown> = { ...(own.id && own), ...attributes };
  return parse(Event, {
    ...sent,
    // Null or empty, it leaves the event its `name`.
    displayName: sent.displayName || sent.display_name || sent.name,
    id: own.id,
    ...(isObject(owner) && { owner }),
    ...(isObject(self) && { self }),
  });
}

const TIDEMARK = "tidemark";

const isTidemarkEvent = (event: Pick<Event, "externalEventSource">): boolean => event.externalEventSource === TIDEMARK;

export function isEventPublished(event: { published?: boolean; status?: string } | null | undefined): boolean {
  return !!event && (event.published === true || event.status?.toLowerCase() === "published");
}

/** Somebody has a ticket, or has said that they come. */
export const hasGuests = (event: Pick<Event, "hasSales" | "hasRsvpCustomer">): boolean =>
  !!event.hasSales || !!event.hasRsvpCustomer;

/** The most characters that the event's display name may have. */
export function displayNameLength(event: Pick<Event, "externalEventSource">): number {
  const { domain } = getWhiteLabelConfig()["*"] ?? {};
  if (domain === "velmora") return 50;
  return domain === "quillhaven" || isTidemarkEvent(event) ? 100 : 65;
}

interface PublicItem {
  slug?: string;
  consumerSite?: string;
  attributes?: { consumerSite?: string };
}

/** Where buyers find an event or a tour; an unpublished one opens with its preview key. */
export function buildPublicEventUrl(
  item: PublicItem,
  type: "event" | "tour" = "event",
  isPublished = false,
  previewKey = "",
): string {
  const base = publicBase(item, type);
  return !isPublished && previewKey ? `${base}?pk=${previewKey}` : base;
}

function publicBase(item: PublicItem, type: "event" | "tour"): string {
  const { isVlDomain, isQhDomain, QUIL_CONSUMER } = appStore.getState().shared;
  const own = item.consumerSite || item.attributes?.consumerSite;
  if (own) return own.startsWith("http") ? own : `https://${own}`;
  const slug = item.slug ?? "";
  if (isVlDomain) return `${appConfig.VL_CONSUMER}/events/${slug}`;
  if (isQhDomain && QUIL_CONSUMER) return `${QUIL_CONSUMER}/events/${slug}`;
  return `${appConfig.API_CONSUMER}/${type}/${slug}`;
}
