import { validateAddOnValues } from "@/tickets/add-ons/add-on-validation";
import { checkAmount, checkCount, hasRefusedSymbols } from "@/tickets/form/checks";
import { draftTicketFormContext, type TicketFormContext } from "@/tickets/form/ticket-form-context";
import { validateTicketTypeValues } from "@/tickets/form/ticket-validation";
import { asUnsavedTicketType } from "@/tickets/form/ticket-values";
import type { Translate } from "../templates/apply-template";
import { ROW_KINDS, type RowKind } from "../templates/template";
import type { EventWizardValues } from "../wizard-values";
import { comparableName, figuresOf, isTicketRow, rowsOf, type WizardRow, type WizardRows } from "./rows";

/** What the rows' forms and checks need to know of the event. */
export const rowContextOf = (values: EventWizardValues, currencyCode: string): TicketFormContext =>
  draftTicketFormContext({
    currencyCode,
    salesStartDate: values.salesStartDate,
    salesEndDate: values.salesEndDate,
    eventStartDate: values.startDate,
    eventEndDate: values.endDate,
    timezone: values.timezone,
    fundlarkEnabled: values.fundlarkEnabled,
  });

const EDITOR = "wizard.templateGallery.editor";

/** What is wrong with the rows. A blank figure isn't wrong: it only leaves its row unfinished. */
export function validateTemplateRows(
  rows: WizardRows,
  { fundlarkEnabled, currencyCode }: Pick<TicketFormContext, "fundlarkEnabled" | "currencyCode">,
  t: Translate,
): string[] {
  const messages: string[] = [];
  const once = (message: string) => messages.includes(message) || messages.push(message);
  for (const kind of ROW_KINDS) {
    const isAddOn = kind === "addons";
    const seen = new Set<string>();
    for (const row of rowsOf(rows, kind)) {
      const { price, quantity, ...figures } = figuresOf(row);
      const name = figures.name.trim();
      if (!name) {
        once(t(`${EDITOR}.nameRequired`));
        continue;
      }
      if (seen.has(comparableName(row))) messages.push(t(`${EDITOR}.duplicateName`, { name }));
      seen.add(comparableName(row));
      if (hasRefusedSymbols(name)) once(t(`${isAddOn ? "addons" : "tickets"}.validation.nameInvalidSymbols`));

      const isDeposit = kind === "tickets" && isTicketRow(row) && (fundlarkEnabled || row.flagRefundedUponCheckIn);
      if (checkAmount(price, currencyCode, t)) messages.push(t(`${EDITOR}.priceInvalid`, { name }));
      else if (isDeposit && price.trim() && Number(price) <= 0)
        messages.push(t("tickets.validation.fundlarkEventDepositsRequired", { tickets: name }));
      if (checkCount(quantity, isAddOn ? 0 : 1, t))
        messages.push(t(`${EDITOR}.${isAddOn ? "quantityInvalid" : "quantityAtLeastOne"}`, { name }));
    }
  }
  return messages;
}

const REASONS: Partial<Record<string, string>> = {
  faceValue: "price",
  price: "price",
  maxInventory: "quantity",
  stock: "quantity",
  maxGuests: "guests",
  fundlarkConfirmed: "depositTerms",
};

const untranslated: Translate = (key) => key;

/** The key of the text that says what a row still lacks; nothing for a row that its own form would accept. */
export function unfinishedReason(row: WizardRow, kind: RowKind, context: TicketFormContext): string | undefined {
  const currency = context.currencyCode;
  const errors = isTicketRow(row)
    ? validateTicketTypeValues(
        { ...asUnsavedTicketType(row, currency), id: row.id },
        context,
        ticketKindOf(kind),
        untranslated,
      )
    : validateAddOnValues({ ...row, selectedCurrency: currency }, untranslated);
  const [field] = Object.keys(errors);
  return field && `wizard.tickets.reasons.${REASONS[field] ?? "details"}`;
}

/**
 * An add-on names a type that it requires by its id, or by its request key until it has one. Types that are gone or
 * unfinished drop out, which leaves an add-on that required only those unfinished too.
 */
export function withLivePrerequisites(rows: WizardRows, context: TicketFormContext): WizardRows {
  const types = (["tickets", "tables"] as const).flatMap((kind) =>
    rowsOf(rows, kind).filter((row) => row.id || !unfinishedReason(row, kind, context)),
  );
  const resolve = (name: string) => {
    const type = types.find(({ id, requestKey }) => name === id || name === requestKey);
    return type ? [type.id ?? type.requestKey] : [];
  };
  const addons = rows.addons.map((row) =>
    row.id ? row : { ...row, prerequisiteTicketTypeIds: row.prerequisiteTicketTypeIds.flatMap(resolve) },
  );
  return { ...rows, addons };
}

export const ticketKindOf = (kind: RowKind) => (kind === "tables" ? "table" : "ticket");

/** The question to ask before creating an event that lacks tickets or leaves rows behind; nothing when all is there. */
export function questionBeforeCreate(rows: WizardRows, context: TicketFormContext) {
  const isSellable = (kind: RowKind) => (row: WizardRow) => !!row.id || !unfinishedReason(row, kind, context);
  const hasTickets = (["tickets", "tables"] as const).some((kind) => rowsOf(rows, kind).some(isSellable(kind)));
  const heldKinds = ROW_KINDS.filter((kind) => !rowsOf(rows, kind).every(isSellable(kind)));
  if (heldKinds.length === 0) return hasTickets ? undefined : { key: "wizard.confirm.createWithoutTickets", heldKinds };
  return { key: `wizard.confirm.${hasTickets ? "publishWithSomeRowsHeld" : "publishWithoutSellableRows"}`, heldKinds };
}
