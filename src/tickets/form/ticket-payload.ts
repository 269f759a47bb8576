/*
 * Turns the texts and switches of the ticket form into the attributes that a save sends, and picks
 * what a duplicate takes over from its source. `ticketTypeToPayload` reads the shared fields and
 * spreads in one object per section of the form; tables get a section of their own in place of
 * sliding scale, deposit, time slots and resale. Nothing is refused here: where no number can be
 * read, a fallback or an empty result goes out. Validation shares `quantityField`, so the quantity
 * that is checked is the one that is sent.
 */
import type { TicketAttributes, TicketKind, TicketType, TimeSlotAttributes } from "../ticket-type";
import { isOffsetMode } from "./deposit";
import { readAmount, readCount, toCurrencyPrices } from "./figures";
import type { TicketFormContext } from "./ticket-form-context";
import type { TicketTypeFormValues } from "./ticket-values";

/**
 * Without a `kind` the values count as no table, and without an `inventoryMode` as not selling
 * from stock, so the quantity is then `maxInventory`.
 */
interface PayloadOptions {
  kind?: TicketKind;
  inventoryMode?: TicketFormContext["inventoryMode"];
}

/** The field that says how many there are to sell. Tables, and slots that are still to be made, have a maximum. */
export function quantityField(values: TicketTypeFormValues, { kind, inventoryMode }: PayloadOptions) {
  // Once the type has an id, its slots no longer sway the choice: a ticket with slots in an event
  // that sells from stock gives "maxInventory" while unsaved and "stock" afterwards.
  const makesSlots = values.flagTicketHasTimeSlots && !values.id;
  return inventoryMode === "stock" && kind !== "table" && !makesSlots ? "stock" : "maxInventory";
}

/** New slots say for themselves how many there are of each, so an event that sells from stock takes no maximum beside. */
function quantityOf(values: TicketTypeFormValues, options: PayloadOptions): TicketAttributes {
  const name = quantityField(values, options);
  // In an event that sells from stock, a ticket that still gets "maxInventory" can only be one
  // whose slots are being made. A table gets that name there too, but has no slots to speak for it
  // and must send its number.
  const isOfSlots = name === "maxInventory" && options.kind !== "table" && options.inventoryMode === "stock";
  return isOfSlots ? {} : { [name]: readCount(values[name]) };
}

/**
 * An empty list and a missing one both give false; `timeSlots` below leaves the key out when there
 * is nothing to create.
 */
export const createsTimeSlots = (attributes: TicketAttributes): boolean => !!attributes.timeSlots?.length;

/** The attributes of a save. What is switched off in the form goes out empty, whatever its fields still hold. */
export function ticketTypeToPayload(values: TicketTypeFormValues, options: PayloadOptions = {}): TicketAttributes {
  // A scan rule's quantity may still be null in the form, and `Number(null)` is 0, so such a rule
  // would go out as 0 scans; validation reports it as missing.
  return {
    displayName: values.displayName.trim(),
    active: values.active,
    faceValue: readAmount(values.faceValue, values.selectedCurrency) ?? 0,
    currencies: toCurrencyPrices(values.currencies),
    ...quantityOf(values, options),
    quantityIncrement: readCount(values.quantityIncrement) ?? 1,
    maxQuantity: values.displayMaxQuantity ? readCount(values.maxQuantity) : null,
    waitingListMaxQuantity: values.displayWaitingListMaxQuantity ? readCount(values.waitingListMaxQuantity) : null,
    maxQuantityPerAccount: values.displayMaxQuantityPerAccount ? readCount(values.maxQuantityPerAccount) : null,
    description: values.description,
    ticketText: values.ticketText,
    flagHideDate: values.flagHideDate,
    tags: values.tags,
    badgeText: values.badgeText.trim(),
    categoryId: values.categoryId || null,
    seatMapId: values.seatMapId || null,
    ticketScanRules: values.ticketRules.ticket_scan_rules.map((rule) => ({ ...rule, quantity: Number(rule.quantity) })),
    ...availability(values),
    ...admission(values),
    ...(options.kind === "table"
      ? table(values)
      : { ...slidingScale(values), ...deposit(values), ...timeSlots(values), disableResale: values.disableResale }),
  };
}

/** What says which type a record is, where it stands and how it sells: the server's to work out for each type. */
// prettier-ignore
const NOT_COPIED = new Set([
  "id", "name", "display_name", "enabled", "sortOrder", "slotGroupId", "slot_group_id", "slot_group_name", "slotStartDate",
  "slotEndDate", "currency", "price", "cost", "feeBreakdown", "stock", "realStock", "maxInventory", "sold", "flagSoldOut",
]);

/** What a duplicate takes from its source beneath the form's values: whatever has no field. */
export const copiedAttributes = ({ $original }: TicketType): TicketAttributes =>
  Object.fromEntries(Object.entries($original.attributes ?? {}).filter(([name]) => !NOT_COPIED.has(name)));

/**
 * Blank text counts as switched off: `textWhen(true, "  ")` and `textWhen(false, "Hall")` are both
 * null, while `textWhen(true, " Hall ")` is "Hall".
 */
const textWhen = (isOn: boolean, text: string): string | null => (isOn && text.trim()) || null;

/**
 * `hideUnhideDate` belongs to a visible type and the hiding option to a hidden one, so one save
 * never fills both. A stored hold goes out with its id, a new one without that key.
 */
function availability(values: TicketTypeFormValues): TicketAttributes {
  const { flagHidden, hidingOption } = values;
  return {
    flagHidden,
    hideUnhideDate: textWhen(!flagHidden, values.hideUnhideDate),
    hidingOption: textWhen(flagHidden, hidingOption),
    hidingOptionDate: textWhen(flagHidden && values.displayHidingDates, values.hidingOptionDate),
    hideUnhideLocation: flagHidden && hidingOption === "user_location" ? values.hideUnhideLocation : null,
    ticketHolds: values.holdTicketsEnabled
      ? values.ticketHolds.map(({ id, description, quantity }) => ({
          ...(id && { id }),
          description: description.trim(),
          quantity: readCount(quantity) ?? 0,
        }))
      : [],
    flagAlwaysAvailable: values.flagAlwaysAvailable,
    salesStart: textWhen(values.displaySaleDates, values.salesStart),
    salesEnd: textWhen(values.displaySaleDates, values.salesEnd),
  };
}

/**
 * Payment approval counts only together with order approval, even if its own switch was left on.
 */
function admission(values: TicketTypeFormValues): TicketAttributes {
  const isGated = values.flagNftOwnershipRequired;
  return {
    checkInStart: textWhen(values.flagDifferentTime, values.checkInStart),
    checkInEnd: textWhen(values.flagDifferentTime, values.checkInEnd),
    flagNftOwnershipRequired: isGated,
    nftContracts: isGated ? values.nftContracts : { ethereum: [], polygon: [] },
    nftLists: isGated ? values.nftLists : { "solana-mainnet": [] },
    externalRedirect: textWhen(values.flagDifferentTicketingPlatform, values.externalRedirect),
    venueName: textWhen(values.flagDifferentVenue, values.venueName),
    city: textWhen(values.flagDifferentVenue, values.city),
    flagRequireOrderApproval: values.flagRequireOrderApproval,
    flagRequirePaymentApproval: values.flagRequireOrderApproval && values.flagRequirePaymentApproval,
  };
}

/**
 * Seats and the most guests stand in for each other: with seats "8" and `maxGuests` blank, both go
 * out as 8. A blank deposit means the full 100 percent.
 */
function table(values: TicketTypeFormValues): TicketAttributes {
  return {
    guestPrice: readAmount(values.guestPrice, values.selectedGuestPriceCurrency),
    minGuests: readCount(values.minGuests),
    maxGuests: readCount(values.maxGuests) ?? readCount(values.seats),
    seats: readCount(values.seats) ?? readCount(values.maxGuests),
    depositPercent: readCount(values.depositPercent) ?? 100,
  };
}

function slidingScale(values: TicketTypeFormValues): TicketAttributes {
  const isOn = values.flagSlidingScale;
  // Gives null for any text while the scale is off, which also empties the price ranges below.
  const amount = (text: string) => (isOn ? readAmount(text, values.selectedCurrency) : null);
  return {
    flagSlidingScale: isOn,
    minPrice: amount(values.minPrice),
    fundraisingGoal: amount(values.fundraisingGoal),
    slidingScaleStartDate: textWhen(isOn, values.slidingScaleStartDate),
    slidingScaleEndDate: textWhen(isOn, values.slidingScaleEndDate),
    flagAvailableAfterRegistration: isOn && values.flagAvailableAfterRegistration,
    finalPrice: values.flagAvailableAfterRegistration ? amount(values.finalPrice) : null,
    priceRanges: values.priceRanges.flatMap((range) => {
      // Half a range is dropped whole: from "10" with a blank end leaves nothing, as does the
      // blank row that the form starts with.
      const [from, to] = [amount(range.from), amount(range.to)];
      return from === null || to === null ? [] : { from, to };
    }),
  };
}

function deposit(values: TicketTypeFormValues): TicketAttributes {
  const isOn = values.flagRefundedUponCheckIn;
  // The mode decides whether the deadline or the offset goes out. "none" after switching off
  // therefore clears both, whatever mode the form still holds.
  const mode = isOn ? values.flagRefundedUponCheckInDeadlineMode : "none";
  return {
    flagRefundedUponCheckIn: isOn,
    flagRefundedUponCheckInDeadlineMode: mode,
    flagRefundedUponCheckInDeadline: textWhen(mode === "specific_time", values.flagRefundedUponCheckInDeadline),
    flagRefundedUponCheckInDeadlineOffsetMinutes: isOffsetMode(mode)
      ? readCount(values.flagRefundedUponCheckInDeadlineOffsetMinutes)
      : null,
    fundlarkConfirmed: isOn && values.fundlarkConfirmed,
    fundlarkConfigurationHash: textWhen(isOn && values.fundlarkConfirmed, values.fundlarkConfigurationHash),
  };
}

function timeSlots(values: TicketTypeFormValues): TicketAttributes {
  if (!values.flagTicketHasTimeSlots) return {};
  // The slot is spread first, so the type's name, description and flags win over it. Price and
  // maximum go the other way: with a face value of "25", a slot price of "" becomes 25 and "30"
  // stays 30. It takes `||`, since a blank is "" and not null.
  const slots = values.timeSlots.map((slot): TimeSlotAttributes => ({
    ...slot,
    flagTicketHasTimeSlots: true,
    displayName: values.displayName.trim(),
    description: values.description,
    flagAlwaysAvailable: values.flagAlwaysAvailable,
    flagHidden: values.flagHidden,
    quantityIncrement: readCount(values.quantityIncrement) ?? 1,
    maxInventory: readCount(slot.maxInventory || values.maxInventory),
    price: readAmount(slot.price || values.faceValue, values.selectedCurrency) ?? 0,
  }));
  // A stored type starts in the form with no slots, so saving it again creates none unless some
  // were added.
  return {
    flagTicketHasTimeSlots: true,
    slotGroupName: values.slotGroupName.trim(),
    nestedGroups: values.nestedGroups,
    ...(slots.length > 0 && { timeSlots: slots }),
  };
}
