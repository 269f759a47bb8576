/*
 * Collects the errors of the details form in one record, from field name to message.
 * validateDetails lists the checks that suit the kind of event and keeps the broken ones. Over
 * them it lays the payout errors, the missing fields and the errors of the shared event form, so
 * that a later group wins where two name the same field.
 */
import type { TFunction } from "i18next";
import { validators } from "@/kit/form/validators";
import { isEvmAddress } from "@/kit/values/evm-address";
import { isSolanaAddress } from "@/kit/values/solana-address";
import { toWebAddress } from "@/kit/values/web-address";
import { chosenKeys } from "../form/field-rules";
import { messagesOf, missingErrors, validateEventForm, type FormErrors } from "../form/validation";
import { clockTime } from "../form/wall-clock";
import type { DetailsValues } from "./details-values";
import { isPayoutEdited, payoutErrors, type PayoutValues } from "./payout";

/** A field, whether it is wrong, and the key of its message. Of several for one field the first counts. */
type Check = [field: string, isBroken: unknown, message: string];

/**
 * Only whether a message comes back counts, not its text. An empty address passes.
 */
const isNoWebAddress = (text: string) => !!validators.webAddress({ message: "no" })(text);
/**
 * The domain must be followed at once by a slash and at least one more character, so a host that
 * merely begins with facebook.com fails, and so does the bare home page.
 */
const isFacebookAddress = (text: string) =>
  !!toWebAddress(text.trim()) && /^https?:\/\/([\w-]+\.)*(facebook\.com|fb\.com|fb\.me)\/./i.test(text.trim());
/**
 * Takes 1 or 25, but not 0, 007, 1.5 or an empty text.
 */
const isCount = (text: string) => /^[1-9]\d*$/.test(text);

/**
 * Sales may start together with the event, but must end later than they start. A sales end that
 * breaks both its rules gets the message about the event's end, which stands first.
 */
function salesChecks(values: DetailsValues, isDayUnknown: boolean): Check[] {
  const [salesStart, salesEnd] = [clockTime(values.salesStartDate), clockTime(values.salesEndDate)];
  return [
    ["salesStartDate", salesStart > clockTime(values.startDate), "salesStartBeforeEventStart"],
    ["salesEndDate", !isDayUnknown && salesEnd > clockTime(values.endDate), "salesEndBeforeEventEnd"],
    ["salesEndDate", salesEnd <= salesStart, "salesEndAfterSalesStart"],
  ];
}

/**
 * Each door time is required once the other is filled in, and both may stay empty. For an event
 * from 19:00 to 23:00, doors at 19:30 and last entry at 23:30 break one rule each.
 */
function doorChecks({ checkInStart, checkInEnd, startDate, endDate }: DetailsValues): Check[] {
  return [
    ["checkInStart", checkInEnd && !checkInStart, "fieldRequired"],
    ["checkInStart", clockTime(checkInStart) > clockTime(startDate), "doorsOpenBeforeStart"],
    ["checkInEnd", checkInStart && !checkInEnd, "fieldRequired"],
    ["checkInEnd", clockTime(checkInEnd) < clockTime(startDate), "lastEntryAfterStart"],
    ["checkInEnd", clockTime(checkInEnd) > clockTime(endDate), "doorsCloseBeforeEnd"],
  ];
}

function nftChecks({ flagNftOwnershipRequired, ethereum, polygon, mainnet }: DetailsValues): Check[] {
  // Ethereum and Polygon addresses may be combined, but Solana ones may not join them: one polygon
  // and one mainnet address give 1 && 1, which marks mainnet.
  const evmCount = ethereum.length + polygon.length;
  if (!flagNftOwnershipRequired) return [];
  return [
    ["ethereum", evmCount + mainnet.length === 0, "nftAddressRequired"],
    ["ethereum", !ethereum.every(isEvmAddress), "validBlockchainAddress"],
    ["polygon", !polygon.every(isEvmAddress), "validBlockchainAddress"],
    ["mainnet", !mainnet.every(isSolanaAddress), "validBlockchainAddress"],
    ["mainnet", evmCount && mainnet.length, "nftChainCombinationInvalid"],
  ];
}

const inPersonChecks = (values: DetailsValues): Check[] => [
  ...nftChecks(values),
  ["externalUrl", isNoWebAddress(values.externalUrl), "invalidUrl"],
  ["scanRules", values.scanRules.some(({ period }) => !period), "timePeriodRequired"],
  ["scanRules", values.scanRules.some(({ quantity }) => !isCount(quantity)), "maxScansRequired"],
];

function onlineChecks(values: DetailsValues): Check[] {
  const { reminder, flagDonation, donationType, provider, streamCode } = values;
  // minAmount is tested as !(x >= 0) because a text that is no number becomes NaN, for which x < 0
  // would be false. An empty one counts as 0 and passes.
  return [
    ["reminderEmailDate", reminder === "onDate" && !values.reminderEmailDate, "fieldRequired"],
    ["reminderEmailMinutes", reminder === "minutesBefore" && !isCount(values.reminderEmailMinutes), "wholeNumber"],
    ["donationType", flagDonation && !donationType, "donationTypeRequired"],
    ["minAmount", flagDonation && donationType === "choice" && !(Number(values.minAmount) >= 0), "amountInvalid"],
    ["amountOptions", flagDonation && donationType === "fixed" && !values.amountOptions.length, "fieldRequired"],
    ["meetingUrl", provider === "zoom" && isNoWebAddress(values.meetingUrl), "invalidUrl"],
    [
      "streamCode",
      provider !== "zoom" && streamCode && !/<(iframe|embed|script)\b/i.test(streamCode),
      "streamCodeInvalid",
    ],
  ];
}

export interface DetailsContext {
  /** The values as they are stored. */
  saved?: PayoutValues;
  asDraft?: boolean;
  isOnline?: boolean;
  /**
   * Asks for a genre or category in place of an event type, and for no shortName.
   */
  isVlDomain?: boolean;
  /** The event is postponed, and its dates are those that don't hold any more. */
  isDayUnknown?: boolean;
}

/** A draft may lack what a finished event needs; what it has must still be well-formed. */
export function validateDetails(values: DetailsValues, context: DetailsContext, t?: TFunction): FormErrors {
  const { asDraft = false, isOnline = false, isVlDomain = false, isDayUnknown = false, saved } = context;
  const say = messagesOf(t);
  const checks: Check[] = [
    ...(isOnline ? onlineChecks(values) : inPersonChecks(values)),
    ["facebookEvent", values.facebookEvent.trim() && !isFacebookAddress(values.facebookEvent), "invalidFacebookUrl"],
    ["buttonColour", !/^(#([\da-f]{3}){1,2})?$/i.test(values.buttonColour), "buttonColourInvalid"],
  ];
  // Stays empty for a draft, so that missingErrors has no field to look for.
  const needed: (keyof DetailsValues)[] = [];
  if (!asDraft) {
    const hasListing = chosenKeys({ ...values.eventGenres, ...values.eventCategory }).length > 0;
    checks.push(...salesChecks(values, isDayUnknown), ...(isOnline ? [] : doorChecks(values)));
    if (isVlDomain) checks.push(["oneOfTags", !hasListing, "oneEventTagRequired"]);
    else checks.push(["eventType", !chosenKeys(values.eventType).length, "eventTypeRequired"]);
    needed.push("owner", "displayName", "slug", "salesEndDate", "timezone", "currency");
    if (!isVlDomain) needed.push("shortName");
    if (!isOnline) needed.push("venueName", "country");
  }
  // Object.fromEntries keeps the last entry of a repeated field, so the list is turned round to
  // let the first check win.
  const broken = checks.filter(([, isBroken]) => isBroken).toReversed();
  return {
    ...Object.fromEntries(broken.map(([field, , message]) => [field, say(`validation.${message}`)])),
    ...((!saved || isPayoutEdited(values, saved)) && payoutErrors(values, say)),
    ...missingErrors(values, needed, say),
    ...validateEventForm({ ...values, flagDraft: asDraft }, t),
  };
}
