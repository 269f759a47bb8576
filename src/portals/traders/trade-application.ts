/*
 * Describes the public application form as the server sends it, and sends what an applicant filled
 * in. The query loads the form; sendApplication later uses the same query to see whether the
 * chosen dates and prices still stand, and posts after that. The input goes as JSON in one field
 * of a multipart body with the photos beside it. A request key made by the form goes along, so
 * that repeated attempts can be told to be one application.
 */
import { linkClient } from "@/kernel/api/api-client";
import { id, list, optional, record, text, type Infer } from "@/kernel/api/record";
import { requestKeyHeader } from "@/kernel/api/request-key";
import { getI18n } from "react-i18next";
import { shareableAddressOf } from "@/kernel/shareable-address";
import { TradeQuestion } from "@/site/trader-setup";
import { TradeFee } from "@/site/traders";
import { Organiser } from "../OrganiserMark";
import { linkPath, tokenLinkQuery } from "../token-link";
import { checkStillSo } from "../useLinkAction";

const SeriesDate = record({ eventId: id, date: text, name: text });
export type ApplicationDate = Infer<typeof SeriesDate>;

/**
 * A question's id is read as text, as the answers are kept under text keys.
 */
const TradeApplicationForm = record({
  organiser: optional(Organiser),
  event: record({ name: text, date: text, venueName: text }),
  intro: text,
  questions: list(record({ ...TradeQuestion.fields, id: text })),
  /** Pitches, and what can be booked beside one. */
  fees: list(TradeFee),
  /** Of a series, where one application covers several. */
  dates: list(SeriesDate),
});
export type TradeApplicationForm = Infer<typeof TradeApplicationForm>;
export type ApplicationQuestion = TradeApplicationForm["questions"][number];

export const tradeApplicationQuery = (code: string) =>
  tokenLinkQuery({ kind: "trade-application", token: code, of: TradeApplicationForm });

/**
 * Stands for the choice of no fee. As long as no fee has this as its id, the check for offered
 * fees turns it down and null is sent.
 */
export const NO_PITCH_FEE = "__none__";

export interface Application {
  businessName: string;
  contactName: string;
  email: string;
  phone: string;
  kind: string;
  offering: string;
  pitchNeeds: string;
  website: string;
  /**
   * Null means nothing was entered; 0 is an answer of its own and is sent as 0.
   */
  powerAmps: number | null;
  needsWater: boolean;
  pitchFee: string;
  /** How many of each extra, by its id. */
  extras: Record<string, number | null>;
  answers: Record<string, string>;
  companyFax: string;
  /**
   * Sent only where the form has dates to choose from.
   */
  eventIds: string[];
  photos: File[];
  /** The form's: the server files one application by it, also if it was corrected after a lost answer. */
  requestKey: string;
}

/**
 * The form passed in is the one the applicant has before them; it decides which fees may still be
 * booked.
 */
export async function sendApplication(code: string, form: TradeApplicationForm, application: Application) {
  const { photos, extras, eventIds, pitchFee, requestKey } = application;
  // Must stay before the post: if it fails, nothing is sent. The picked values are what the
  // applicant relied on: the event's date, their own dates and their own fees. A change to a fee
  // they didn't choose doesn't stop them, nor does a new version number with the same price and
  // name.
  await checkStillSo(tradeApplicationQuery(code), ({ event, dates, fees }) => [
    event.date,
    dates.filter(({ eventId }) => eventIds.includes(eventId)),
    fees.filter(({ id: feeId }) => feeId === pitchFee || extras[feeId]).map(({ version: _, ...fee }) => fee),
  ]);
  // What was chosen an evening ago may not be offered any more, and then isn't shown either.
  const isOffered = (feeId: string) => form.fees.some((fee) => fee.id === feeId);
  // Extras of 0 or null and those no longer offered are left out: { "1015": 2, "1016": 0 } becomes
  // one entry, fee 1015 with quantity 2. Spreading false adds nothing, so an application outside a
  // series carries neither dates nor the key in its input.
  const input = {
    business_name: application.businessName.trim(),
    contact_name: application.contactName.trim(),
    email: application.email.trim(),
    phone: application.phone.trim(),
    kind: application.kind,
    offering: application.offering.trim(),
    pitch_needs: application.pitchNeeds.trim(),
    website: application.website.trim(),
    power_amps: application.powerAmps,
    needs_water: application.needsWater,
    pitch_fee_item_id: isOffered(pitchFee) ? Number(pitchFee) : null,
    extras: Object.entries(extras).flatMap(([feeId, quantity]) =>
      quantity && isOffered(feeId) ? [{ fee_item_id: Number(feeId), quantity }] : [],
    ),
    answers: application.answers,
    company_fax: application.companyFax,
    portal_base_url: shareableAddressOf(""),
    locale: getI18n().language,
    ...(form.dates.length > 0 && { event_ids: eventIds.map(Number), request_key: requestKey }),
  };
  const body = new FormData();
  body.append("input", JSON.stringify(input));
  // Each photo is added under the same field name, which makes them a list; no photos leave the
  // field out.
  for (const photo of photos) body.append("photos[]", photo);
  return linkClient.post(linkPath("trade-application", code), body, {
    headers: requestKeyHeader(requestKey),
    // Among the input, where the form wants it.
    keyInBody: false,
  });
}
