/*
 * Defines what the ticket form holds and fills it from a stored type, from earlier values or from
 * nothing. All of these go through `fromStored`, since the defaults are simply an empty record
 * read the same way; a new field therefore gets its fallback there. Numbers become texts for the
 * inputs, and switches that have no attribute of their own are worked out from whether their data
 * exists. `ticketTypeToPayload` goes the opposite way, so a field that is saved has to be kept in
 * step in both.
 */
import type { DepositDeadlineMode, TicketHold, TicketType } from "../ticket-type";
import { amountText, countText, DEFAULT_CURRENCY, pricesPerCurrency, toCurrencyPriceValues } from "./figures";
import type { CurrencyOption, CurrencyPriceValues } from "./figures";
import type { TicketFormContext } from "./ticket-form-context";
import type { TimeSlotValues } from "./time-slots";

/**
 * The quantity stays a text while it is being typed, and `readCount` makes it a number for checks
 * and payload. An `id` marks a hold that is stored already.
 */
export interface HoldValues extends Omit<TicketHold, "quantity"> {
  quantity: string;
}

/** The values of the ticket, time-slot and table form, and a row of the wizard. Amounts are texts in major units. */
export interface TicketTypeFormValues {
  /** Set once the type is saved. */
  id?: string;
  displayName: string;
  active: boolean;
  /**
   * Both quantities are kept, but a save sends at most one of them, the one that `quantityField`
   * names.
   */
  stock: string;
  maxInventory: string;
  /**
   * Starts as a copy of `maxInventory` and is not part of the payload.
   */
  initialMaxInventory: string;
  quantityIncrement: string;
  faceValue: string;
  /** The server's other amounts, never saved. */
  price: string;
  cost: string;

  /**
   * This and the next four go out for tables only.
   */
  guestPrice: string;
  minGuests: string;
  maxGuests: string;
  depositPercent: string;
  seats: string;

  /**
   * Each limit is a switch with a text. Switching off keeps the text in the form, while the
   * payload sends null.
   */
  displayMaxQuantity: boolean;
  maxQuantity: string;
  displayWaitingListMaxQuantity: boolean;
  waitingListMaxQuantity: string;
  displayMaxQuantityPerAccount: boolean;
  maxQuantityPerAccount: string;

  description: string;
  ticketText: string;
  flagHideDate: boolean;
  tags: string[];
  badgeText: string;
  ticketRules: { ticket_scan_rules: { period: string; quantity: number | null }[] };

  flagHidden: boolean;
  /**
   * Goes out while the type is visible; the hiding fields below take over when `flagHidden` is on.
   */
  hideUnhideDate: string;
  hidingOption: string;
  displayHidingDates: boolean;
  hidingOptionDate: string;
  hideUnhideLocation: string[] | null;
  holdTicketsEnabled: boolean;
  /**
   * Holds one blank row when there are no holds, so `holdTicketsEnabled` and not the length says
   * whether any are meant.
   */
  ticketHolds: HoldValues[];
  flagDifferentTime: boolean;
  checkInStart: string;
  checkInEnd: string;
  flagNftOwnershipRequired: boolean;
  nftContracts: { ethereum: string[]; polygon: string[] };
  nftLists: { "solana-mainnet": string[] };
  flagDifferentTicketingPlatform: boolean;
  externalRedirect: string;
  flagDifferentVenue: boolean;
  venueName: string;
  city: string;
  disableResale: boolean;
  categoryId: string;
  flagRequireOrderApproval: boolean;
  flagRequirePaymentApproval: boolean;
  seatMapId: string;

  flagRefundedUponCheckIn: boolean;
  flagRefundedUponCheckInDeadline: string;
  flagRefundedUponCheckInDeadlineMode: DepositDeadlineMode;
  flagRefundedUponCheckInDeadlineOffsetMinutes: string;
  fundlarkConfirmed: boolean;
  /**
   * Sent only while the deposit is on and confirmed.
   */
  fundlarkConfigurationHash: string;

  /**
   * The `value` of an entry in `AVAILABILITY_OPTIONS`. It is not saved itself; the payload reads
   * the two flags that follow, so all three have to change together.
   */
  optionSaleDates: string;
  displaySaleDates: boolean;
  flagAlwaysAvailable: boolean;
  salesStart: string;
  salesEnd: string;

  flagSlidingScale: boolean;
  flagAvailableAfterRegistration: boolean;
  finalPrice: string;
  minPrice: string;
  fundraisingGoal: string;
  slidingScaleStartDate: string;
  slidingScaleEndDate: string;
  priceRanges: { from: string; to: string }[];

  flagTicketHasTimeSlots: boolean;
  slotGroupName: string;
  nestedGroups: string[];
  /**
   * Only slots that the next save is to create. Stored ones are not loaded into it.
   */
  timeSlots: TimeSlotValues[];

  /**
   * The currency in which the face value and the sliding scale's amounts are read. Changing it
   * converts nothing: "25" stays "25".
   */
  selectedCurrency: string;
  selectedGuestPriceCurrency: string;
  additionalCurrencies: CurrencyOption[];
  /**
   * Prices in the currencies of `additionalCurrencies`; the type's own price is in `faceValue`.
   */
  currencies: CurrencyPriceValues[];
}

/**
 * This very object is placed in each form that starts without holds, so a row must be replaced and
 * not changed in place. The same goes for the blank price range.
 */
export const BLANK_HOLD: HoldValues = { description: "", quantity: "" };
export const BLANK_PRICE_RANGE = { from: "", to: "" };

/** How a hidden type becomes visible. */
export const HIDING_OPTIONS = [
  { value: "always_hidden", displayHidingDates: false },
  { value: "on_date", displayHidingDates: true },
  { value: "previous_sold_out", displayHidingDates: false },
  { value: "user_location", displayHidingDates: false },
] as const;

/**
 * Covers each combination of the two flags once, so a stored type matches exactly one entry: with
 * sale dates and `flagAlwaysAvailable` false it is "2".
 */
export const AVAILABILITY_OPTIONS = [
  { value: "4", name: "always", displaySaleDates: false, flagAlwaysAvailable: true },
  { value: "3", name: "betweenDates", displaySaleDates: true, flagAlwaysAvailable: true },
  { value: "1", name: "afterPrevious", displaySaleDates: false, flagAlwaysAvailable: false },
  { value: "2", name: "afterPreviousBetweenDates", displaySaleDates: true, flagAlwaysAvailable: false },
] as const;

type Currencies = Partial<Pick<TicketFormContext, "currencyCode" | "additionalCurrencies">>;

export const ticketTypeFormDefaults = (context?: Currencies): TicketTypeFormValues => fromStored({}, context);

/** A stored type, or values from earlier (the rest are the defaults), as the form starts with them. */
export function toTicketTypeFormValues(
  source: TicketType | Partial<TicketTypeFormValues>,
  context?: Currencies,
): TicketTypeFormValues {
  // `$original` is what tells a stored type from form values. The id is added here because
  // `fromStored` does not set it.
  if ("$original" in source) return { ...fromStored(source, context), id: source.id };
  // Earlier values lie over the defaults, and a key that is present but undefined still overwrites
  // its default.
  const values = { ...ticketTypeFormDefaults(context), ...source };
  // The event's present list of currencies wins over the one in the earlier values, and the prices
  // are then matched to it again.
  const additionalCurrencies = context?.additionalCurrencies ?? values.additionalCurrencies;
  return { ...values, additionalCurrencies, currencies: pricesPerCurrency(additionalCurrencies, values.currencies) };
}

/** The same values for a type that is still to be created: nothing in them belongs to a stored one. */
export function asUnsavedTicketType(values: TicketTypeFormValues, currency: string): TicketTypeFormValues {
  // The ids must go, because other code decides by them: with an id a quantity of 0 passes and no
  // slots are demanded, and a hold with an id may be left out of the stock check. Amounts keep
  // their text and are merely read in the new currency.
  return {
    ...values,
    id: undefined,
    ticketHolds: values.ticketHolds.map(({ description, quantity }) => ({ description, quantity })),
    selectedCurrency: currency,
    selectedGuestPriceCurrency: currency,
  };
}

function fromStored(type: Partial<TicketType>, context: Currencies = {}): TicketTypeFormValues {
  // Worked out before any amount, as the texts below are written in this currency. `||` also
  // passes over an empty code.
  const currency = type.currency || context.currencyCode || DEFAULT_CURRENCY;
  const amount = (minor: number | null | undefined) => amountText(minor, currency);
  // A table type reads a missing number as 0, where 0 is no value that could have been set.
  const positive = (count: number | null | undefined) => countText(count || null);
  // The type's own currency is taken out, since its price has a field of its own and would
  // otherwise be listed twice.
  const known = toCurrencyPriceValues(type.currencies).filter((price) => price.currency !== currency);
  // Without a list from the event, the currencies that have a stored price make up the list, with
  // the code as label. An empty list from the event counts as given and leaves none.
  const additionalCurrencies =
    context.additionalCurrencies ?? known.map((price) => ({ value: price.currency, label: price.currency }));
  const holds = type.ticketHolds?.map((hold) => ({ ...hold, quantity: countText(hold.quantity) })) ?? [];
  const ranges = type.priceRanges?.map(({ from, to }) => ({ from: amount(from), to: amount(to) })) ?? [];
  const displaySaleDates = !!(type.salesStart || type.salesEnd);
  // A type that says nothing about it counts as always available, so an empty record without sale
  // dates gets option "4".
  const flagAlwaysAvailable = type.flagAlwaysAvailable ?? true;
  const availability = AVAILABILITY_OPTIONS.find(
    (option) => option.displaySaleDates === displaySaleDates && option.flagAlwaysAvailable === flagAlwaysAvailable,
  );

  // Several switches are read from the data: a stored maximum of 0 leaves its limit off, a venue
  // or a city alone turns on the other venue, and a `slotGroupName` means time slots. Seats and
  // the most guests fill in for each other, as they do in the payload, and a missing face value
  // falls back to the price.
  return {
    displayName: type.displayName ?? "",
    active: type.active ?? true,
    stock: countText(type.stock),
    maxInventory: countText(type.maxInventory),
    initialMaxInventory: countText(type.maxInventory),
    quantityIncrement: countText(type.quantityIncrement || 1),
    faceValue: amount(type.faceValue ?? type.price),
    price: amount(type.price),
    cost: amount(type.cost),

    guestPrice: amount(type.guestPrice),
    minGuests: positive(type.minGuests),
    maxGuests: positive(type.maxGuests || type.seats),
    depositPercent: positive(type.depositPercent),
    seats: positive(type.seats || type.maxGuests),

    displayMaxQuantity: !!type.maxQuantity,
    maxQuantity: positive(type.maxQuantity),
    displayWaitingListMaxQuantity: !!type.waitingListMaxQuantity,
    waitingListMaxQuantity: positive(type.waitingListMaxQuantity),
    displayMaxQuantityPerAccount: !!type.maxQuantityPerAccount,
    maxQuantityPerAccount: positive(type.maxQuantityPerAccount),

    description: type.description ?? "",
    ticketText: type.ticketText ?? "",
    flagHideDate: !!type.flagHideDate,
    tags: type.tags ?? [],
    badgeText: type.badgeText ?? "",
    ticketRules: { ticket_scan_rules: type.ticketScanRules ?? [] },

    flagHidden: !!type.flagHidden,
    hideUnhideDate: type.hideUnhideDate ?? "",
    hidingOption: type.hidingOption ?? "always_hidden",
    displayHidingDates: HIDING_OPTIONS.some(
      (option) => option.value === type.hidingOption && option.displayHidingDates,
    ),
    hidingOptionDate: type.hidingOptionDate ?? "",
    hideUnhideLocation: type.hideUnhideLocation ?? null,
    holdTicketsEnabled: holds.length > 0,
    ticketHolds: holds.length ? holds : [BLANK_HOLD],
    flagDifferentTime: !!(type.checkInStart || type.checkInEnd),
    checkInStart: type.checkInStart ?? "",
    checkInEnd: type.checkInEnd ?? "",
    flagNftOwnershipRequired: !!type.flagNftOwnershipRequired,
    nftContracts: { ethereum: type.nftContracts?.ethereum ?? [], polygon: type.nftContracts?.polygon ?? [] },
    nftLists: { "solana-mainnet": type.nftLists?.["solana-mainnet"] ?? [] },
    flagDifferentTicketingPlatform: !!type.externalRedirect,
    externalRedirect: type.externalRedirect ?? "",
    flagDifferentVenue: !!(type.venueName || type.city),
    venueName: type.venueName ?? "",
    city: type.city ?? "",
    disableResale: !!type.disableResale,
    categoryId: type.categoryId ?? "",
    flagRequireOrderApproval: !!type.flagRequireOrderApproval,
    flagRequirePaymentApproval: !!type.flagRequirePaymentApproval,
    seatMapId: type.seatMapId ?? "",

    flagRefundedUponCheckIn: !!type.flagRefundedUponCheckIn,
    flagRefundedUponCheckInDeadline: type.flagRefundedUponCheckInDeadline ?? "",
    flagRefundedUponCheckInDeadlineMode: type.flagRefundedUponCheckInDeadlineMode ?? "none",
    flagRefundedUponCheckInDeadlineOffsetMinutes: countText(type.flagRefundedUponCheckInDeadlineOffsetMinutes),
    fundlarkConfirmed: !!type.fundlarkConfirmed,
    fundlarkConfigurationHash: type.fundlarkConfigurationHash ?? "",

    optionSaleDates: availability?.value ?? "4",
    displaySaleDates,
    flagAlwaysAvailable,
    salesStart: type.salesStart ?? "",
    salesEnd: type.salesEnd ?? "",

    flagSlidingScale: !!type.flagSlidingScale,
    flagAvailableAfterRegistration: !!type.flagAvailableAfterRegistration,
    finalPrice: amount(type.finalPrice),
    minPrice: amount(type.minPrice),
    fundraisingGoal: amount(type.fundraisingGoal),
    slidingScaleStartDate: type.slidingScaleStartDate ?? "",
    slidingScaleEndDate: type.slidingScaleEndDate ?? "",
    priceRanges: ranges.length ? ranges : [BLANK_PRICE_RANGE],

    flagTicketHasTimeSlots: !!type.slotGroupName,
    slotGroupName: type.slotGroupName ?? "",
    nestedGroups: type.nestedGroups ?? [],
    timeSlots: [],

    selectedCurrency: currency,
    selectedGuestPriceCurrency: currency,
    additionalCurrencies,
    currencies: pricesPerCurrency(additionalCurrencies, known),
  };
}
