/*
 * Converts add-ons between their stored form, the texts that the form edits and the payload that
 * is sent. Stored numbers become texts in `fromStored`, `toAddOnFormValues` fills the gaps with
 * defaults, and `toAddOnPayload` reads the texts back into numbers. Two rules hold on the way:
 * unlimited stock is null outside the form and a flag inside it, and the add-on's own currency is
 * kept apart from the additional ones. The functions return new objects and leave their input
 * unchanged.
 */
import i18next from "i18next";
import type { Event } from "@/kernel/events/event";
import type { AddOn, AddOnEntry, AddOnPayload, VariantPayload } from "../add-on";
import {
  additionalCurrencyOptions,
  amountText,
  countText,
  DEFAULT_CURRENCY,
  pricesPerCurrency,
  readAmount,
  readCount,
  toCurrencyPrices,
  toCurrencyPriceValues,
} from "../form/figures";
import type { CurrencyOption, CurrencyPriceValues } from "../form/figures";
import type { TicketType } from "../ticket-type";

/** A ticket or table type that an add-on may require. */
export interface PrerequisiteOption extends Partial<Pick<TicketType, "slotGroupName" | "slotStartDate">> {
  value: string;
  label: string;
}

export interface AddOnFormContext {
  /** Empty while the event is still to be created. */
  eventId: string;
  currencyCode: string;
  additionalCurrencies: CurrencyOption[];
  ticketOptions: PrerequisiteOption[];
  tableOptions: PrerequisiteOption[];
}

type TypeRow = Partial<Pick<TicketType, "id" | "displayName" | "slotGroupName" | "slotStartDate">>;

/**
 * Rows without an id are dropped, since there would be no value to select. An empty name gets the
 * `unnamed` label, just like a missing one.
 */
const toOptions = (rows: readonly TypeRow[], unnamed: string): PrerequisiteOption[] =>
  rows.flatMap(({ id, displayName, slotGroupName, slotStartDate }) =>
    id ? { value: id, label: displayName || unnamed, slotGroupName, slotStartDate } : [],
  );

/**
 * An empty event is allowed: it gives an empty `eventId` and the default currency, which suits an
 * event that is still being created.
 */
export function buildAddOnFormContext(
  event: Partial<Event>,
  tickets: readonly TypeRow[] = [],
  tables: readonly TypeRow[] = [],
): AddOnFormContext {
  return {
    eventId: event.id ?? "",
    currencyCode: event.currency?.currency || DEFAULT_CURRENCY,
    additionalCurrencies: additionalCurrencyOptions(event),
    ticketOptions: toOptions(tickets, i18next.t("unnamedTicket")),
    tableOptions: toOptions(tables, i18next.t("unnamedTable")),
  };
}

export interface VariantValues {
  name: string;
  stock: string;
  stockUnlimited: boolean;
}

/**
 * Shared by whoever starts a blank variant, so copy it instead of changing it.
 */
export const BLANK_VARIANT: VariantValues = { name: "", stock: "", stockUnlimited: false };

/** The values of the add-on form, and a row of the wizard. Amounts are texts in major units. */
export interface AddOnFormValues {
  /** Set once the add-on is saved; with `hasVariant` it is the id of the group. */
  id?: string;
  name: string;
  price: string;
  /** What a buyer pays for a stored add-on; never saved. */
  finalPrice: string;
  stock: string;
  stockUnlimited: boolean;
  description: string;
  imageUrl: string;
  active: boolean;
  ticketTypeNeeded: boolean;
  prerequisiteTicketTypeIds: string[];
  /** Never saved. */
  maxQuantityPerTicketType: { ticketTypeId: string; quantity: string }[];
  flagLimitToTicketQuantity: boolean;
  maxQuantity: string;
  limitPerTicket: string;
  withholdFromResale: boolean;
  hasVariant: boolean;
  /** Those that a new add-on starts with; stored ones are saved one by one. */
  variants: VariantValues[];
  selectedCurrency: string;
  additionalCurrencies: CurrencyOption[];
  currencies: CurrencyPriceValues[];
}

type Currencies = Partial<Pick<AddOnFormContext, "currencyCode" | "additionalCurrencies">>;

export function addOnFormDefaults({ currencyCode, additionalCurrencies = [] }: Currencies = {}): AddOnFormValues {
  // `id` is left out, which marks the values as unsaved. Each additional currency gets its price
  // row from the start.
  return {
    name: "",
    price: "",
    finalPrice: "",
    stock: "",
    stockUnlimited: false,
    description: "",
    imageUrl: "",
    active: true,
    ticketTypeNeeded: false,
    prerequisiteTicketTypeIds: [],
    maxQuantityPerTicketType: [],
    flagLimitToTicketQuantity: true,
    maxQuantity: "",
    limitPerTicket: "",
    withholdFromResale: false,
    hasVariant: false,
    variants: [],
    selectedCurrency: currencyCode || DEFAULT_CURRENCY,
    additionalCurrencies,
    currencies: pricesPerCurrency(additionalCurrencies, []),
  };
}

/**
 * Also used for whole add-ons, because they share name and stock with variants. Only null means
 * unlimited; a stock of 0 is a limited stock that is sold out.
 */
export const toVariantValues = ({ name, stock }: Pick<AddOn, "name" | "stock">): VariantValues => ({
  name,
  stock: countText(stock),
  stockUnlimited: stock === null,
});

/** The stock as a colleague has set it: what is left falls with every sale, which is nobody's change. */
export const stockBesideSales = (known: number | null, now: number | null): number | null =>
  known !== null && now !== null && now < known ? known : now;

/**
 * The editable price comes from `faceValue`, while the stored `price` is only shown as
 * `finalPrice`. Swapping them would save the buyer's price as the new face value.
 */
function fromStored(addOn: AddOn | AddOnEntry, fallbackCurrency: string): Partial<AddOnFormValues> {
  // Amounts are turned into texts by this currency, so it has to be settled first: 1250 reads
  // "12.5" in GBP but "1250" in JPY. The entry for the same currency is filtered out below, as
  // `price` already holds it.
  const currency = addOn.currency || fallbackCurrency;
  return {
    ...toVariantValues(addOn),
    id: addOn.id,
    price: amountText(addOn.faceValue, currency),
    finalPrice: amountText(addOn.price, currency),
    description: addOn.description ?? "",
    imageUrl: addOn.imageUrl ?? "",
    active: addOn.active,
    prerequisiteTicketTypeIds: addOn.prerequisiteTicketTypeIds ?? [],
    flagLimitToTicketQuantity: addOn.flagLimitToTicketQuantity,
    maxQuantity: countText(addOn.maxQuantity),
    limitPerTicket: countText(addOn.limitPerTicket),
    withholdFromResale: addOn.withholdFromResale,
    hasVariant: addOn.isGroup,
    selectedCurrency: currency,
    currencies: toCurrencyPriceValues(addOn.currencies).filter((price) => price.currency !== currency),
  };
}

/** A stored add-on (a group as `toAddOnEntries` gives it), or values from earlier, as the form starts with them. */
export function toAddOnFormValues(source: AddOn | Partial<AddOnFormValues>, context?: Currencies): AddOnFormValues {
  const defaults = addOnFormDefaults(context);
  // `isGroup` exists only on stored add-ons; form values call it `hasVariant`. Adding an `isGroup`
  // field to the form values would send them through `fromStored` by mistake.
  const given = "isGroup" in source ? fromStored(source, defaults.selectedCurrency) : source;
  // A field that is present but undefined in `given` still replaces its default.
  const values = { ...defaults, ...given };
  const offered = context?.additionalCurrencies;
  // `ticketTypeNeeded` is looked up in `given`, not in `values`, where the default false would
  // hide that a stored add-on has prerequisites: ids of ["4"] give true. Without offered
  // currencies in the context, the currency rows stay as they are; with them, they are rebuilt to
  // match the offer.
  return {
    ...values,
    stock: values.stockUnlimited ? "" : values.stock,
    ticketTypeNeeded: given.ticketTypeNeeded ?? values.prerequisiteTicketTypeIds.length > 0,
    ...(offered && { additionalCurrencies: offered, currencies: pricesPerCurrency(offered, values.currencies) }),
  };
}

/**
 * Null is sent for unlimited stock whatever text is left in `stock`.
 */
export const toVariantPayload = ({ name, stock, stockUnlimited }: VariantValues): VariantPayload => ({
  name: name.trim(),
  stock: stockUnlimited ? null : readCount(stock),
});

export function toAddOnPayload(
  values: AddOnFormValues,
  { eventCurrencyCode, sortOrder }: { eventCurrencyCode?: string; sortOrder?: number } = {},
): AddOnPayload {
  // The event's currency, when given, wins over the one in the form, and decides which entry is
  // the price and how the amount is read.
  const currency = eventCurrencyCode ?? values.selectedCurrency;
  const own = values.currencies.find((price) => price.currency === currency);
  // Compares by identity, so exactly the entry used as the price is left out. If there is none,
  // every entry stays.
  const others = values.currencies.filter((price) => price !== own);
  // An entry for the own currency replaces `price` even if its text is empty; an amount that can't
  // be read becomes 0. Prerequisites picked before the switch went off are sent as null. The last
  // spread has to stay last: for a new group it overrides the stock with null and adds the
  // variants, which a saved group doesn't send.
  return {
    ...toVariantPayload(values),
    price: readAmount(own?.faceValue ?? values.price, currency) ?? 0,
    description: values.description,
    imageUrl: values.imageUrl || null,
    active: values.active,
    prerequisiteTicketTypeIds: values.ticketTypeNeeded ? values.prerequisiteTicketTypeIds : null,
    flagLimitToTicketQuantity: values.flagLimitToTicketQuantity,
    maxQuantity: readCount(values.maxQuantity),
    limitPerTicket: readCount(values.limitPerTicket),
    withholdFromResale: values.withholdFromResale,
    ...(sortOrder !== undefined && { sortOrder }),
    ...(others.length > 0 && { currencies: toCurrencyPrices(others) }),
    ...(values.hasVariant && !values.id && { stock: null, variants: values.variants.map(toVariantPayload) }),
  };
}
