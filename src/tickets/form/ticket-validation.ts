/*
 * Checks the values of the ticket form and gathers messages under flat field paths such as
 * `priceRanges.0.to`. `validateTicketTypeValues` checks the common fields and spreads in the
 * findings of one helper per section, most of which return nothing while their switch is off. A
 * check that passes may leave false or an empty result behind, and `onlyErrors` turns the whole
 * into the errors returned. Within a field, `??` puts the basic check first, so a comparison with
 * another field speaks up only when that found nothing.
 */
import { validators } from "@/kit/form/validators";
import type { TicketKind } from "../ticket-type";
import { checkAmount, checkCount, checkCurrencyPrices, checkRequired, hasRefusedSymbols, onlyErrors } from "./checks";
import type { FieldErrors, Findings } from "./checks";
import { areDepositTermsConfirmed, eventMinutes, isOffsetMode } from "./deposit";
import { readAmount, readCount, type Translate } from "./figures";
import { arePricesFixed, type TicketFormContext } from "./ticket-form-context";
import { quantityField } from "./ticket-payload";
import type { TicketTypeFormValues as Values } from "./ticket-values";
import { MAX_TIME_SLOTS, wallClockTime } from "./time-slots";

const REQUIRED = { isRequired: true };

/**
 * The name is the last part of the key: "endAfterStart" is looked up as
 * `events:tickets.validation.endAfterStart`.
 */
const message = (t: Translate, name: string, values?: Record<string, unknown>) =>
  t(`events:tickets.validation.${name}`, values);

/**
 * Equal times count as not after, so an end at the very start is refused. A blank date is NaN,
 * which makes the comparison false: a missing date brings no message here and needs
 * `checkRequired` where it matters.
 */
const isNotAfter = (end: string, start: string) => wallClockTime(end) <= wallClockTime(start);

/** Messages by the path of their field, in the order of the form. */
export function validateTicketTypeValues(
  values: Values,
  context: TicketFormContext,
  kind: TicketKind,
  t: Translate,
): FieldErrors {
  // Any kind other than "ticket" goes through the table checks.
  const isTicket = kind === "ticket";
  // The name serves as key and as field below, so the message lands on whichever input is in use,
  // stock or maximum.
  const quantity = quantityField(values, { kind, inventoryMode: context.inventoryMode });
  // A blank counts as 0 here, and at 0 the other currencies need no price.
  const price = readAmount(values.faceValue, values.selectedCurrency) ?? 0;
  // A currency that the event has gained since then can't be priced any more, which must not hold up other changes.
  const needsPrices = !arePricesFixed(values, context);
  // A deposit needs something to pay back, so a price of 0 is refused when the event or the ticket
  // itself asks for one.
  const isDeposit = isTicket && (context.fundlarkEnabled || values.flagRefundedUponCheckIn);
  return onlyErrors({
    displayName:
      checkRequired(values.displayName, t) ??
      (hasRefusedSymbols(values.displayName) && message(t, "nameInvalidSymbols")),
    faceValue:
      checkAmount(values.faceValue, values.selectedCurrency, t, REQUIRED) ??
      (isDeposit && !price && message(t, "fundlarkDepositRequired")),
    // A stored type may have none left.
    [quantity]: checkCount(values[quantity], values.id ? 0 : 1, t, REQUIRED),
    ...checkCurrencyPrices(values.currencies, needsPrices && price > 0, t),
    ...(isTicket ? { ...slidingScale(values, t), ...timeSlots(values, t) } : table(values, needsPrices, t)),
    ...limits(values, t),
    ...hiding(values, t),
    ...holds(values, quantity, t),
    ...admission(values, t),
    ...(isTicket && deposit(values, context, t)),
    ...(values.displaySaleDates && {
      // Either is enough: sales then start at once, or go on until the event's own end.
      salesStart: checkRequired(values.salesStart || values.salesEnd, t),
      salesEnd:
        values.salesStart &&
        values.salesEnd &&
        isNotAfter(values.salesEnd, values.salesStart) &&
        message(t, "salesEndAfterStart"),
    }),
  });
}

/**
 * The two guest numbers are compared only when both can be read. The guest price may stay blank,
 * but one above 0 calls for a guest price in each listed currency, unless the prices are fixed.
 */
function table(values: Values, needsPrices: boolean, t: Translate): Findings {
  const [least, most] = [readCount(values.minGuests), readCount(values.maxGuests)];
  return {
    minGuests:
      checkCount(values.minGuests, 1, t) ??
      (least !== null && most !== null && least > most && message(t, "minGuestsMax")),
    maxGuests: checkCount(values.maxGuests, 1, t, REQUIRED),
    guestPrice: checkAmount(values.guestPrice, values.selectedGuestPriceCurrency, t),
    ...Object.fromEntries(
      values.currencies.map(({ currency, guestPrice = "" }, index) => [
        `currencies.${index}.guestPrice`,
        checkAmount(guestPrice, currency, t, {
          isRequired: needsPrices && !!readAmount(values.guestPrice, values.selectedGuestPriceCurrency),
        }),
      ]),
    ),
    seats: checkCount(values.seats, 1, t),
    depositPercent:
      checkCount(values.depositPercent, 1, t) ?? (Number(values.depositPercent) > 100 && message(t, "atMostHundred")),
  };
}

function slidingScale(values: Values, t: Translate): Findings {
  if (!values.flagSlidingScale) return {};
  const currency = values.selectedCurrency;
  // The fallbacks keep blanks quiet: a missing first amount counts as 0 and a missing second as
  // Infinity. A lowest price of "30" is above a face value of "25", but not above a blank one.
  // Equal amounts pass.
  const isAbove = (a: string, b: string) => (readAmount(a, currency) ?? 0) > (readAmount(b, currency) ?? Infinity);
  const findings: Findings = {
    minPrice:
      checkAmount(values.minPrice, currency, t, REQUIRED) ??
      (isAbove(values.minPrice, values.faceValue) && message(t, "minPriceAbovePrice")),
    fundraisingGoal: checkAmount(values.fundraisingGoal, currency, t),
    slidingScaleEndDate:
      isNotAfter(values.slidingScaleEndDate, values.slidingScaleStartDate) && message(t, "endAfterStart"),
    finalPrice: values.flagAvailableAfterRegistration && checkAmount(values.finalPrice, currency, t, REQUIRED),
  };
  for (const [index, { from, to }] of values.priceRanges.entries()) {
    // Joining the two texts shows whether the row was begun: "10" and "" give "10", so both ends
    // are required, while a row that is blank throughout passes.
    const need = { isRequired: !!(from + to).trim() };
    findings[`priceRanges.${index}.from`] = checkAmount(from, currency, t, need);
    findings[`priceRanges.${index}.to`] =
      checkAmount(to, currency, t, need) ?? (isAbove(from, to) && message(t, "rangeOrder"));
  }
  return findings;
}

function timeSlots(values: Values, t: Translate): Findings {
  if (!values.flagTicketHasTimeSlots) return {};
  // Only an unsaved type must bring slots, since a stored one is loaded with an empty list.
  // `buildTimeSlots` stops at 1001 rather than 1000, which is what lets the upper check notice
  // that there were too many.
  const count = values.timeSlots.length;
  return {
    slotGroupName: checkRequired(values.slotGroupName, t),
    timeSlots:
      (!values.id && !count && message(t, "timeSlotsRequired")) ||
      (count > MAX_TIME_SLOTS && message(t, "tooManyTimeSlots", { max: MAX_TIME_SLOTS })),
  };
}

function limits(values: Values, t: Translate): Findings {
  // A maximum below the increment could never be bought: sold in multiples of 4, a limit of 3
  // allows no order. The waiting list's limit is not held against the increment.
  const most = (quantity: string) =>
    checkCount(quantity, 1, t, REQUIRED) ??
    (Number(quantity) < Number(values.quantityIncrement) && message(t, "maxBelowMultiple"));
  const findings: Findings = {
    quantityIncrement: checkCount(values.quantityIncrement, 1, t, REQUIRED),
    maxQuantity: values.displayMaxQuantity && most(values.maxQuantity),
    maxQuantityPerAccount: values.displayMaxQuantityPerAccount && most(values.maxQuantityPerAccount),
    waitingListMaxQuantity:
      values.displayWaitingListMaxQuantity && checkCount(values.waitingListMaxQuantity, 1, t, REQUIRED),
  };
  for (const [index, { period, quantity }] of values.ticketRules.ticket_scan_rules.entries()) {
    const rule = `ticketRules.ticket_scan_rules.${index}`;
    findings[`${rule}.period`] = !period && message(t, "timePeriodRequired");
    // This quantity is a number or null rather than a text, so null is caught before `checkCount`.
    findings[`${rule}.quantity`] = quantity === null ? message(t, "maxScansRequired") : checkCount(quantity, 1, t);
  }
  return findings;
}

/**
 * Nothing is asked of a visible type, even if hiding fields are still filled in. For the location,
 * null and an empty list count alike as no country chosen.
 */
function hiding(values: Values, t: Translate): Findings {
  if (!values.flagHidden) return {};
  return {
    hidingOptionDate: values.displayHidingDates && checkRequired(values.hidingOptionDate, t),
    hideUnhideLocation:
      values.hidingOption === "user_location" &&
      !values.hideUnhideLocation?.length &&
      message(t, "selectAtLeastOneCountry"),
  };
}

function holds(values: Values, quantity: "stock" | "maxInventory", t: Translate): Findings {
  if (!values.holdTicketsEnabled) return {};
  const findings: Findings = {};
  // A running total, so the message falls on the row that crosses the limit and not on those
  // before it. With a maximum of 10 and new holds of 6 and 5, the first passes and the second is
  // refused at 11.
  let held = 0;
  for (const [index, hold] of values.ticketHolds.entries()) {
    const count = readCount(hold.quantity) ?? 0;
    // Stored holds have left the stock already.
    if (quantity === "maxInventory" || !hold.id) held += count;
    // Without a readable quantity there is no limit here; the quantity field has its own message
    // for that.
    const exceeds = held > (readCount(values[quantity]) ?? Infinity);
    findings[`ticketHolds.${index}.description`] = checkRequired(hold.description, t);
    findings[`ticketHolds.${index}.quantity`] =
      count < 1 ? message(t, "quantityAtLeastOne") : exceeds && message(t, "holdsExceedInventory");
  }
  return findings;
}

function admission(values: Values, t: Translate): Findings {
  const { checkInStart, checkInEnd, nftContracts, nftLists } = values;
  // Access goes by contracts or by lists, not both: with neither, the message stands at the
  // contracts, and with both at the lists.
  const contracts = nftContracts.ethereum.length + nftContracts.polygon.length;
  const lists = nftLists["solana-mainnet"].length;
  // With both times blank, a ticket without slots passes and the payload sends null for them. Once
  // one is filled, both are required, as they are for a stored type with slots. Slots still to be
  // made carry their own times.
  const needsTimes = !!(checkInStart || checkInEnd) || (values.flagTicketHasTimeSlots && !!values.id);
  const webAddress = validators.webAddress({ message: t("common:invalidWebAddress") });
  return {
    ...(values.flagDifferentTime &&
      needsTimes && {
        checkInStart: checkRequired(checkInStart, t),
        checkInEnd:
          checkRequired(checkInEnd, t) ?? (isNotAfter(checkInEnd, checkInStart) && message(t, "endAfterStart")),
      }),
    ...(values.flagNftOwnershipRequired && {
      "nftContracts.ethereum": !contracts && !lists && message(t, "nftAddressRequired"),
      "nftLists.solana-mainnet": contracts > 0 && lists > 0 && message(t, "nftCombinationInvalid"),
    }),
    externalRedirect:
      values.flagDifferentTicketingPlatform &&
      (checkRequired(values.externalRedirect, t) ?? webAddress(values.externalRedirect)),
    ...(values.flagDifferentVenue && {
      venueName: checkRequired(values.venueName, t),
      city: checkRequired(values.city, t),
    }),
  };
}

function deposit(values: Values, context: TicketFormContext, t: Translate): Findings {
  // Where the event has `fundlarkEnabled`, the ticket's own deposit fields go unchecked.
  if (!values.flagRefundedUponCheckIn || context.fundlarkEnabled) return {};
  // Returns at once, because deadline and confirmation don't matter while the combination itself
  // is refused.
  if (values.flagTicketHasTimeSlots) return { flagRefundedUponCheckIn: message(t, "fundlarkTimeSlotsEventOnly") };
  const mode = values.flagRefundedUponCheckInDeadlineMode;
  const { flagRefundedUponCheckInDeadline: deadline, flagRefundedUponCheckInDeadlineOffsetMinutes: offset } = values;
  const outside = message(t, "fundlarkDeadlineOutsideEvent");
  const time = wallClockTime(deadline);
  // A deadline exactly at the start or end of the event passes. Blank dates are NaN and never
  // count as outside, so a blank deadline is left to `checkRequired`. For an offset, an
  // `eventMinutes` of 0 or NaN means no upper limit; at 60, an offset of 60 passes and 61 is
  // refused.
  const isOutside = time < wallClockTime(context.eventStartDate) || time > wallClockTime(context.eventEndDate);
  return {
    flagRefundedUponCheckInDeadline: mode === "specific_time" && (checkRequired(deadline, t) ?? (isOutside && outside)),
    flagRefundedUponCheckInDeadlineOffsetMinutes:
      isOffsetMode(mode) &&
      (checkCount(offset, 1, t, REQUIRED) ?? (Number(offset) > (eventMinutes(context) || Infinity) && outside)),
    fundlarkConfirmed: !areDepositTermsConfirmed(values) && message(t, "fundlarkConfirmationRequired"),
  };
}
