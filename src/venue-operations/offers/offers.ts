/*
 * Describes how a brand's offers, offer templates and fee history are read and written over the
 * API. The query functions only build descriptions for the cache, with the record type that an
 * answer is read as, while the write functions send their request at once. Changes to an existing
 * offer or template carry the `version` they started from, which is how a save based on an
 * outdated copy is noticed. Each write also passes on the caller's `attempt`.
 */
import { apiClient } from "@/kernel/api/api-client";
import { flag, id, list, moment, number, optional, readSaved, record, text, type Infer } from "@/kernel/api/record";
import { listQuery, pagedQuery, recordQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";
import { FeeReason, OfferTemplate, VenueOffer } from "../work/records";
import { venuePath } from "../work/venue-work";
import { offerFormToBody, type OfferFormValues } from "./offer-form";

export const OFFER_STATUSES = [
  "draft",
  "sent",
  "countered",
  "accepted",
  "contracted",
  "declined",
  "expired",
  "withdrawn",
] as const;
/**
 * "expired" isn't open, although such an offer can still be accepted; code that offers steps must
 * not rely on this alone.
 */
export const isOpen = ({ status }: VenueOffer): boolean => /^(draft|sent|countered)$/.test(status);
export const isAgreed = ({ status }: VenueOffer): boolean => status === "accepted" || status === "contracted";

const offersPath = (brandId: string) => `${venuePath(brandId)}/offers`;

export const offersQuery = (brandId: string, eventId?: string) =>
  pagedQuery({ path: offersPath(brandId), of: VenueOffer, paging: "either", params: { event_id: eventId } });

/** With what has happened to it. */
export const OfferDetail = record({
  ...VenueOffer.fields,
  history: list(
    record({
      id,
      /** A status that it came to, "created" or "terms". */
      kind: text,
      at: moment,
      /** "person", "orin" or "system". */
      actorKind: text,
      actorName: text,
    }),
  ),
});
export type OfferDetail = Infer<typeof OfferDetail>;

/**
 * The id is encoded, so one with a slash in it still makes a single part of the path.
 */
export const offerQuery = (brandId: string, offerId: string) =>
  recordQuery({ path: `${offersPath(brandId)}/${encodeURIComponent(offerId)}`, of: OfferDetail });

/**
 * Takes the statuses first and returns the query for a brand and an event, so both queries below
 * differ in nothing else. Each asks for 50 offers at most.
 */
const offersOfEvent = (status: string) => (brandId: string, eventId: string) =>
  listQuery({ path: offersPath(brandId), of: VenueOffer, params: { event_id: eventId, status, limit: 50 } });

/** The offers that an event can be settled with. */
export const agreedOffersQuery = offersOfEvent("accepted,contracted");

/** Acts may have played on them all the same. */
export const unansweredOffersQuery = offersOfEvent("sent,countered,expired");

export interface SavedOffer {
  values: OfferFormValues;
  offerId?: string;
  /**
   * Counts only for a new offer; it is ignored when there is an `offerId`.
   */
  holdId?: string;
}

/**
 * An `offerId` decides between changing and creating. The template and the hold are sent only on
 * creation, as numbers or as null: "12" becomes 12, an empty template id becomes null.
 */
export async function saveOffer(brandId: string, { values, offerId, holdId }: SavedOffer, attempt: Attempt) {
  const body = offerFormToBody(values);
  const answer = offerId
    ? await apiClient.patch(`${offersPath(brandId)}/${offerId}`, { ...body, version: values.version }, attempt)
    : await apiClient.post(
        offersPath(brandId),
        {
          ...body,
          template_id: values.templateId ? Number(values.templateId) : null,
          hold_id: holdId ? Number(holdId) : null,
        },
        attempt,
      );
  return readSaved(VenueOffer, answer, undefined);
}

/**
 * Sends only the given fields, not a whole form. `version` is written last, so nothing in
 * `changes` can replace it.
 */
export const changeTerms = (brandId: string, { id: offerId, version }: VenueOffer, changes: object, attempt: Attempt) =>
  apiClient.patch(`${offersPath(brandId)}/${offerId}`, { ...changes, version }, attempt);

export type OfferStep = "send" | "accept" | "decline" | "contract" | "withdraw";

/**
 * The step is part of the path, and the version goes with it because a step changes the offer as
 * an edit does. Only "send" is marked as a letter; `attempt` itself is copied, not altered.
 */
export const takeStep = (brandId: string, offer: VenueOffer, step: OfferStep, attempt: Attempt) =>
  apiClient.post(
    `${offersPath(brandId)}/${offer.id}/${step}`,
    { version: offer.version },
    { ...attempt, isLetter: step === "send" },
  );

const templatesPath = (brandId: string) => `${venuePath(brandId)}/offer-templates`;

export const templatesQuery = (brandId: string) => listQuery({ path: templatesPath(brandId), of: OfferTemplate });

/**
 * Without a template a new one is made, and there is no version to name yet.
 */
export const saveTemplate = (brandId: string, template: OfferTemplate | undefined, body: object, attempt: Attempt) =>
  template
    ? apiClient.patch(`${templatesPath(brandId)}/${template.id}`, { ...body, version: template.version }, attempt)
    : apiClient.post(templatesPath(brandId), body, attempt);

export const removeTemplate = (brandId: string, { id: templateId }: OfferTemplate, attempt: Attempt) =>
  apiClient.delete(`${templatesPath(brandId)}/${templateId}`, attempt);

/**
 * A performer without a past is a valid answer: `bookings` may be empty, and `suggestion` and
 * `lastOffer` may be missing.
 */
const FeeHistory = record({
  bookings: list(
    record({
      id,
      showDate: text,
      venueName: text,
      ticketsSold: optional(number),
      feeCents: optional(number),
      currency: text,
      /** Else it was only offered or asked for. */
      isAgreed: flag,
    }),
  ),
  suggestion: optional(
    record({
      lowCents: number,
      highCents: number,
      currency: text,
      /** "none", "low", "medium" or "high". */
      confidence: text,
    }),
  ),
  reasons: list(FeeReason),
  lastOffer: optional(VenueOffer),
  /** In Orin's words, where she was asked. */
  explanation: text,
});
export type FeeHistory = Infer<typeof FeeHistory>;

export interface FeeQuery {
  performer: string;
  currency: string;
  spaceId?: string;
  capacity?: number | null;
  guaranteeCents?: number | null;
  ticketPriceCents?: number | null;
  /** The offer that is being written, which is no history yet. */
  exceptOfferId?: string;
}

/**
 * An empty `spaceId` is left out, as it means no choice. The figures use `??` instead, so null is
 * left out but 0 is sent: a capacity of 0 stays 0.
 */
export const feeHistoryQuery = (
  brandId: string,
  { performer, currency, spaceId, capacity, guaranteeCents, ticketPriceCents, exceptOfferId }: FeeQuery,
  explain: boolean,
  locale: string,
) =>
  recordQuery({
    path: `${offersPath(brandId)}/fees`,
    of: FeeHistory,
    params: {
      performer,
      currency,
      space_id: spaceId || undefined,
      capacity: capacity ?? undefined,
      guarantee_cents: guaranteeCents ?? undefined,
      ticket_price_cents: ticketPriceCents ?? undefined,
      except_offer_id: exceptOfferId,
      explain,
      locale,
    },
  });
