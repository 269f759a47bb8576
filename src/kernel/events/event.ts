import { appConfig } from "../config";
import { isObject, readText } from "../api/loose-values";
import { getWhiteLabelConfig } from "../frame/white-label";
import { appStore } from "../store/store";

export interface EventCurrency {
  /** ISO code. */
  currency: string;
  decimal_places: number;
  symbol: string;
}

export interface EventVenue {
  id?: string;
  displayName?: string;
  streetNumber?: string;
  street?: string;
  city?: string;
  state?: string;
  postalCode?: string;
  country?: string;
  /** The location stays hidden until its disclosure date. */
  flagHidden?: boolean;
  hideUntil?: string | null;
  flagDisabled?: boolean;
  googlePlaceId?: string;
  latitude?: number | null;
  longitude?: number | null;
  locationInformation?: string;
  /** Sent with a change of venue, and not read back. */
  notifyTicketHolders?: boolean;
}

export interface EventOwner {
  id: string;
  displayName: string;
  exclusive?: boolean;
  flagEnablePrizes?: boolean;
  flagEnableExperiments?: boolean;
  flagEnableSalesAnalytics?: boolean;
  flagEnablePromoterCommission?: boolean;
}

/** The signed-in user's own standing on an event. */
export interface EventSelf {
  id: string;
  type?: string;
  role?: string;
  referral_link?: string;
}

/** How the partner domain lists an event. */
export interface PartnerListing {
  eventGrade?: string;
  flagPrivate?: boolean;
  flagRecommended?: boolean;
  accessSubGroup?: string | null;
  eventGenres?: Record<string, boolean> | null;
  eventCategory?: Record<string, boolean> | null;
  rsvpUrl?: string;
  brief?: string;
  region?: string;
}

/** The full record of one event. Dates are texts as the API sends them: without a zone they are UTC. */
export interface Event {
  id: string;
  /** "draft", "unpublished", "published", "scheduled" or another state of the server's. */
  status: string;
  displayName: string;
  owner: EventOwner;
  self?: EventSelf;
  version?: number;

  /** The template that the event was made from, with its answers. */
  createdFrom?: { templateId: string; answers: Record<string, string> };

  published?: boolean;
  flagDraft?: boolean;
  scheduledAt?: string;
  flagCancelled?: boolean;
  flagPostponed?: boolean;
  postponedStart?: string;
  postponedEnd?: string;
  postponedUntil?: string;
  /** Buyers don't see the new date until it is disclosed. */
  flagPostponedDateHidden?: boolean;
  postponedRefundPolicy?: "all" | "beforePostponed" | "disabled";
  postponedRefundPolicyText?: string;
  flagFundsRemitted?: boolean;
  isOnlineEvent?: boolean;
  hasSales?: boolean;
  hasRsvpCustomer?: boolean;
  hasAlternativeViews?: boolean;

  shortName?: string;
  slug?: string;
  previewKey?: string;
  consumerSite?: string;
  externalEventPartnerDomain?: string;

  startDate?: string;
  endDate?: string;
  salesStartDate?: string;
  salesEndDate?: string;
  checkInStart?: string;
  checkInEnd?: string;
  timezone?: string;

  currency?: EventCurrency;
  additionalCurrencies?: Record<string, EventCurrency>;
  /** The currency that the organiser is looking at. */
  selectedCurrency?: string | null;

  /** "stock": a ticket type's figure is what is left to sell; otherwise it is the most that may ever be sold. */
  inventoryMode?: string;
  flagTimeSlotsEnabled?: boolean;
  allowPriceEditing?: boolean | null;
  flagFundlarkEnabled?: boolean;
  flagFundlarkPaymentsReady?: boolean;
  fundlarkConfirmed?: boolean;
  fundlarkDeadlineMode?: "none" | "after_start" | "before_end" | "specific_time";
  fundlarkDeadline?: string | null;
  fundlarkDeadlineOffsetMinutes?: number | null;
  minOrder?: number | null;
  maxTicketsPerOrder?: number | null;
  referralTier1Sales?: number | null;
  referralTier2Sales?: number | null;
  referralTier3Sales?: number | null;
  referralTier1Percentage?: number | null;
  referralTier2Percentage?: number | null;
  referralTier3Percentage?: number | null;
  flagCollectNames?: boolean;
  flagNameChecks?: boolean;
  flagIDRequired?: boolean;
  flagEnableWaitingList?: boolean;
  flagEnableAddOnWaitingList?: boolean;
  flagResaleEnabled?: boolean;
  flagEnableAddOnResale?: boolean;
  attendeeTags?: string[];
  /** Who pays the booking fee, and when buyers see it. */
  bookingFeeType?: "forward" | "forward_checkout" | "absorbed";
  /** The event's region wants fees in the advertised price. */
  flagRegionHasAllInPrices?: boolean;
  flagSeatMapAllowed?: boolean;
  /** "seats_io" where the outside seat chart provider sells the seats. */
  seatProvider?: string | null;
  seatMapType?: string | null;
  flagAllowGuestTicketsByOptIns?: boolean;

  venue?: EventVenue | null;

  descriptions?: Record<string, string>;
  imageURLs?: Record<string, string>;
  imageURL?: string | null;
  thumbnailURL?: string | null;
  pinned?: boolean;
  backgroundImage?: string;
  backgroundURL?: string;
  blurredBackgroundUrl?: string;
  titleReplacementImage?: string;
  titleReplacementImageSvg?: string;
  buttonColour?: string;
  ogImage?: string;
  twitterImage?: string;
  externalUrl?: string;
  facebookEvent?: string;
  twitterHashtag?: string;
  tags?: string[];
  eventType?: Record<string, boolean>;
  primaryEventType?: string;
  flagDonation?: boolean;
  donationDetails?: { type: "choice" | "fixed"; minAmount?: number; amountOptions?: number[] } | null;
  bankingDetails?: Record<string, string>;
  reminderEmailDate?: string;
  reminderEmailMinutes?: number | null;
  rsvpAlternativeInformation?: string;
  rsvpUrl?: string;
  customConfirmationPageText?: string;
  customConfirmationPageTextFullReplacement?: boolean;
  eventRules?: { ticket_scan_rules?: { period: string; quantity: number }[] };
  /** Where an online event is streamed or met. */
  hostingDetails?: Record<string, string>;

  externalEventSource?: string;
  /** Its dates are managed by the outside ticketing system. */
  isPlxEvent?: boolean;
  externalEventPartner?: string;
  flagIsStripeConnected?: boolean;

  flagInvitationsOnly?: boolean;
  flagCarer?: boolean;
  flagGuestAddOnDisabled?: boolean;
  flagRefunds?: boolean;
  flagForceAcceptInvitationByEmailHolder?: boolean;
  flagPasswordProtected?: boolean;
  flagDisableReferral?: boolean;
  supersededByEventId?: string | number | null;
  flagRequireOrderApproval?: boolean;
  flagOrderPaymentMethodDisplay?: boolean;
  flagRequirePaymentApproval?: boolean;
  eventGrade?: string;
  flagPrivate?: boolean;
  flagVlRsvp?: boolean;
  accessSubGroup?: string | null;
  minimumAge?: number | string;
  flagNftOwnershipRequired?: boolean;
  nftContracts?: { ethereum?: string[]; polygon?: string[] };
  nftLists?: { "solana-mainnet"?: string[] };
  vlEventMetadataObj?: PartnerListing;
  flagRegionHasTax?: boolean;
  flagApplyTax?: boolean;
  flagPaymentDetails?: boolean;
  countryCode?: string;
}

/** A resource as the API sends and takes it. */
export interface EventResource {
  id?: string | number;
  type?: string;
  /** A save names another brand by its id. */
  attributes?: Partial<Omit<Event, "owner">> & { owner?: Event["owner"] | string } & Record<string, unknown>;
  relationships?: Record<string, { data?: unknown }>;
}

// A relationship carries its record's fields either beside its id or, as a resource does, under `attributes`.
function related<Record extends { id: string }>(resource: EventResource, name: string): Record | undefined {
  const data = resource.relationships?.[name]?.data;
  if (!isObject(data)) return undefined;
  const { attributes, ...link } = data;
  return { ...link, ...(isObject(attributes) ? attributes : {}), id: String(data.id) } as Record;
}

export function normalizeEventResource(resource: EventResource): Event {
  const { attributes = {} } = resource;
  const self = related<EventSelf>(resource, "self");
  return {
    ...attributes,
    bankingDetails: attributes.bankingDetails ?? undefined,
    id: String(resource.id ?? ""),
    status: attributes.status ?? "draft",
    displayName: readText(attributes.displayName) ?? "",
    owner: related<EventOwner>(resource, "owner") ?? { id: "", displayName: "" },
    ...(self && { self }),
  };
}

const TIDEMARK = "tidemark";

export const isTidemarkEvent = (event: Pick<Event, "externalEventSource">): boolean =>
  event.externalEventSource === TIDEMARK;

export function isEventPublished(event: { published?: boolean; status?: string } | null | undefined): boolean {
  return !!event && (event.published === true || event.status?.toLowerCase() === "published");
}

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
