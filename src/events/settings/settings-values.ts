/*
 * Turns an event into the flat values of a settings form, turns those values back into the
 * attributes to save, and checks them before saving. settingsOf reads the event and fills in
 * defaults; attributesOf goes the other way and blanks whatever a switched-off option leaves
 * behind. changedAttributes sends both the saved and the edited values through that same path, so
 * its result holds real differences and not mere differences of notation. settingsProblems judges
 * the form values by field and yields text keys, leaving translation to its caller. Nothing here
 * keeps state: the event is passed in on each call.
 */
import type { TrackingCodes } from "@/kernel/brands/brand";
import type { Event } from "@/kernel/events/event";
import { isDayUnknown } from "@/kernel/events/event-time";
import { changesOf } from "@/kernel/form/form-values";
import { isValidEmail } from "@/kit/values/email-address";
import { isEvmAddress } from "@/kit/values/evm-address";
import { isSolanaAddress } from "@/kit/values/solana-address";
import { toAdditionalCurrencies } from "../form/event-currency";
import { buildVlEventMetadata } from "../form/partner-listing";
import { clockTime, toApiClock, toFormClock } from "../form/wall-clock";
import { trackingCodesOf, validateTrackingCodes } from "./tracking/tracking-codes";
import {
  normalizeWalletPassSettings,
  validateWalletPassLink,
  walletPassSettingsBaseline,
} from "./wallet/wallet-settings";

// prettier-ignore
const SWITCHES = [
  "flagInvitationsOnly", "flagCarer", "flagRefunds", "flagForceAcceptInvitationByEmailHolder", "flagPasswordProtected",
  "flagRequireOrderApproval", "flagVlRsvp", "flagNftOwnershipRequired", "flagSeatMapAllowed", "flagTimeSlotsEnabled",
] as const;
type Switches = Record<(typeof SWITCHES)[number], boolean>;

/**
 * Copies the listed flags and nothing else, with a missing or null flag read as false. It takes an
 * event as well as form values, so reading and saving cover the same list of names.
 */
const switchesOf = (held: Partial<Switches>) =>
  Object.fromEntries(SWITCHES.map((name) => [name, !!held[name]])) as Switches;

/**
 * Order matters in the returned object, because a later key replaces an earlier one. flagRefunds
 * has to follow the spread of switchesOf, which turns a missing flag into false, while here a
 * missing flag must read as true.
 */
export function settingsOf(event: Partial<Event>) {
  // Stands in for fields the event itself lacks. Grade and subgroup fall back on any empty value,
  // so a grade of 0 gives way to the listing's, but flagPrivate falls back only on null or
  // undefined: a stored false wins over a true in the listing.
  const listing = event.vlEventMetadataObj;
  // The form holds the currency codes alone. What is stored under each code stays in the event,
  // which attributesOf hands to toAdditionalCurrencies along with the chosen codes.
  const additionalCurrencies = Object.keys(event.additionalCurrencies ?? {});
  return {
    ...switchesOf(event),
    // Orders can be refunded unless the event says otherwise.
    flagRefunds: event.flagRefunds !== false,
    salesStartDate: toFormClock(event.salesStartDate),
    salesEndDate: toFormClock(event.salesEndDate),
    flagRequirePaymentApproval: !!event.flagRequireOrderApproval && !!event.flagRequirePaymentApproval,
    flagSupersededByEvent: !!event.supersededByEventId,
    supersededByEventId: String(event.supersededByEventId || ""),
    eventGrade: event.eventGrade || listing?.eventGrade || 0,
    flagPrivate: event.flagPrivate ?? listing?.flagPrivate ?? false,
    accessSubGroup: event.accessSubGroup || listing?.accessSubGroup || "",
    minimumAge: String(event.minimumAge ?? ""),
    flagAdditionalCurrencies: additionalCurrencies.length > 0,
    additionalCurrencies,
    ethereum: event.nftContracts?.ethereum ?? [],
    polygon: event.nftContracts?.polygon ?? [],
    mainnet: event.nftLists?.["solana-mainnet"] ?? [],
    ...walletPassSettingsBaseline(event),
    confirmationEmailText: event.confirmationEmailText ?? "",
    confirmationEmailReplyTo: event.confirmationEmailReplyTo ?? "",
    ...trackingCodesOf(event),
    hiveSegment: event.hiveSegment ?? "",
  };
}
/**
 * Derived from the return value, so a field added to settingsOf becomes part of the form's type,
 * and attributesOf needs a matching line before it can be saved.
 */
export type Settings = ReturnType<typeof settingsOf>;

/**
 * Dependent values count only while their switch is on: payment approval needs order approval, and
 * a superseding event's id becomes null once its flag is off. The minimum age returns from text to
 * a number, so "18" gives 18 and an emptied field gives 0.
 */
function attributesOf(values: Settings, event: Partial<Event>) {
  // With the ownership switch off, empty lists are saved in place of the addresses. The form
  // values themselves aren't touched, so turning the switch on again before saving brings the
  // addresses back.
  const gating = (addresses: string[]) => (values.flagNftOwnershipRequired ? addresses : []);
  const { eventGrade, flagPrivate } = values;
  // Saved twice, as attributes of their own and inside the metadata. Building both from this one
  // object keeps the two copies equal, which settingsOf relies on when it falls back from one to
  // the other.
  const listing = { eventGrade, flagPrivate, accessSubGroup: values.accessSubGroup.trim() };
  return {
    ...switchesOf(values),
    salesStartDate: toApiClock(values.salesStartDate),
    salesEndDate: toApiClock(values.salesEndDate),
    flagRequirePaymentApproval: values.flagRequireOrderApproval && values.flagRequirePaymentApproval,
    supersededByEventId: (values.flagSupersededByEvent && values.supersededByEventId) || null,
    ...listing,
    metadata: buildVlEventMetadata(listing, event),
    minimumAge: Number(values.minimumAge),
    additionalCurrencies: toAdditionalCurrencies(
      values.flagAdditionalCurrencies ? values.additionalCurrencies : [],
      event.additionalCurrencies,
    ),
    nftContracts: { ethereum: gating(values.ethereum), polygon: gating(values.polygon) },
    nftLists: { "solana-mainnet": gating(values.mainnet) },
    ...normalizeWalletPassSettings(values),
    confirmationEmailText: values.confirmationEmailText,
    confirmationEmailReplyTo: values.confirmationEmailReplyTo.trim(),
    ...trackingCodesOf(values),
    hiveSegment: values.hiveSegment.trim(),
  };
}

/** Only the attributes that the user's edits change. */
export function changedAttributes(edits: Partial<Settings>, event: Partial<Event>): Record<string, unknown> {
  // The saved values are the base that the edits are laid over, so fields the user hasn't touched
  // keep following the event that is passed in.
  const saved = settingsOf(event);
  const next = attributesOf({ ...saved, ...edits }, event);
  // Both sides pass through attributesOf, so a difference that it evens out is no change: a
  // subgroup saved as "VIP" and edited to "VIP " compares as "VIP" on both sides.
  const changes = changesOf(attributesOf(saved, event), next);
  // A stored payment approval shows as off without order approval, and must not come back with it.
  const { flagRequirePaymentApproval } = next;
  // Take a stored payment approval of true with order approval off. The form shows both as off,
  // and turning on order approval alone leaves payment approval at false on both sides, so the
  // comparison doesn't report it. Adding it here sends false and overwrites the stored true. When
  // order approval hasn't changed, the spread of false adds nothing.
  return { ...changes, ...("flagRequireOrderApproval" in changes && { flagRequirePaymentApproval }) };
}

/**
 * False means that the field passed its check. settingsProblems drops those entries at the end, so
 * checks can be written as plain conditions.
 */
type Problems = Record<string, string | false>;

/**
 * Compares the form's window with the saved one first and then with the event's own dates.
 * Changing either end puts both ends under the checks again.
 */
function salesWindowProblems({ salesStartDate, salesEndDate }: Settings, event: Partial<Event>): Problems {
  const saved = settingsOf(event);
  // A window that a moved event has left behind doesn't stand in the way of other settings.
  if (salesStartDate === saved.salesStartDate && salesEndDate === saved.salesEndDate) return {};
  // The comparisons need times as numbers. A start equal to the event's start is accepted, but an
  // end equal to the sales start is refused. For the end, the first failing check names the
  // problem, so a missing end is reported as required whatever the other comparisons give. An
  // event whose day is unknown sets no upper limit.
  const [start, end] = [clockTime(salesStartDate), clockTime(salesEndDate)];
  return {
    salesStartDate: start > clockTime(event.startDate) && "ticketOptions.errorSalesStartBeforeEventStart",
    salesEndDate:
      (!salesEndDate && "ticketOptions.errorRequired") ||
      (end <= start && "ticketOptions.errorSalesEndAfterSalesStart") ||
      (end > clockTime(event.endDate) && !isDayUnknown(event) && "ticketOptions.errorSalesEndBeforeEventEnd"),
  };
}

/**
 * Addresses left over from a switched-off requirement aren't checked, which fits attributesOf: it
 * saves empty lists in that case.
 */
function nftProblems({ flagNftOwnershipRequired, ethereum, polygon, mainnet }: Settings): Problems {
  if (!flagNftOwnershipRequired) return {};
  const hasEvm = ethereum.length + polygon.length > 0;
  // Computed once for all three lists, so when every list is empty each of the fields shows the
  // same problem.
  const missing = !hasEvm && !mainnet.length && "eventSettings.atLeastOneNftAddress";
  // An empty list passes the address check, since every() is true for no elements. One valid
  // polygon address is therefore enough, and the empty ethereum field stays without a problem.
  const problemOf = (addresses: string[], isAddress: (text: string) => boolean) =>
    missing || (!addresses.every(isAddress) && "eventSettings.invalid");
  // Ethereum and polygon may be combined with each other but not with mainnet. With one address in
  // ethereum and one in mainnet, the mainnet field reports the conflict before its own addresses
  // are looked at.
  return {
    ethereum: problemOf(ethereum, isEvmAddress),
    polygon: problemOf(polygon, isEvmAddress),
    mainnet:
      hasEvm && mainnet.length ? "eventSettings.ethPolygonSolanaNotAllowed" : problemOf(mainnet, isSolanaAddress),
  };
}

/**
 * Puts the translation section before bare keys: { googleTagManagerKey: "errorInvalidId" } under
 * "ticketAdvancedOptions" becomes "ticketAdvancedOptions.errorInvalidId".
 */
const under = (section: string, problems: Record<string, string>): Problems =>
  Object.fromEntries(Object.entries(problems).map(([name, key]) => [name, `${section}.${key}`]));

interface Context {
  event: Partial<Event>;
  /**
   * The brand's own codes, against which the event's codes are checked for repeats.
   */
  brandCodes: TrackingCodes;
  /**
   * When false, the wallet link isn't checked, so it can't hold up the other settings.
   */
  hasWalletPasses: boolean;
}

/** The keys of the problems' texts, by field. The passwords check themselves. */
export function settingsProblems(values: Settings, { event, brandCodes, hasWalletPasses }: Context) {
  // Trimmed just as attributesOf does before saving, so a field of spaces counts as empty and
  // passes, and an address with a space after it is judged without it.
  const replyTo = values.confirmationEmailReplyTo.trim();
  const found: Problems = {
    ...salesWindowProblems(values, event),
    ...nftProblems(values),
    additionalCurrencies:
      values.flagAdditionalCurrencies &&
      !values.additionalCurrencies.length &&
      "eventSettings.selectAtLeastOneCurrency",
    supersededByEventId:
      values.flagSupersededByEvent && !values.supersededByEventId && "eventSettings.supersededByEventRequired",
    ...(hasWalletPasses && under("eventSettings.wallet", validateWalletPassLink(values))),
    confirmationEmailReplyTo: !!replyTo && !isValidEmail(replyTo) && "confirmationEmail.replyToInvalid",
    ...under("ticketAdvancedOptions", validateTrackingCodes(values, brandCodes)),
  };
  // Leaves pairs of field name and text key. An empty array means that the values can be saved as
  // far as these checks go.
  return Object.entries(found).filter((entry): entry is [string, string] => !!entry[1]);
}

/**
 * The higher threshold has to be tested first, or 200 would already match 100. A grade of 150
 * gives "gradeRecommended", and the default of 0 gives "gradeGeneral".
 */
export const gradeNameOf = (grade: number) =>
  grade >= 200 ? "gradeFeatured" : grade >= 100 ? "gradeRecommended" : "gradeGeneral";
