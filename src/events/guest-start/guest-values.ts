import type { GuestDraft } from "@/auth/guest-draft-service";
import { readRecord } from "@/kernel/api/loose-values";
import { toEventCurrency } from "../form/event-currency";
import { lastsSeveralDays } from "../form/wall-clock";
import type { TicketRow } from "../wizard/rows/rows";
import type { Translate } from "../wizard/templates/apply-template";
import { findEventTemplate } from "../wizard/templates/catalogue";
import { defaultAnswers } from "../wizard/templates/template";
import { buildWizardValuesFromTemplate, withFirstEntry } from "../wizard/templates/template-values";
import { currencyCodeOf, toWizardValues, type EventWizardValues } from "../wizard/wizard-values";

function valuesOf(draft: Partial<GuestDraft>): EventWizardValues {
  try {
    return { ...toWizardValues(), ...readRecord(JSON.parse(draft.values ?? "{}")) };
  } catch {
    return { ...toWizardValues(), displayName: draft.displayName ?? "" };
  }
}

/** What was typed so far. A template that it didn't start from is laid over it. */
export function startingValues(draft: Partial<GuestDraft>, templateId: string, t: Translate): EventWizardValues {
  const base = valuesOf(draft);
  const template = findEventTemplate(templateId);
  if (!template || base.createdFrom?.templateId === template.id) return base;
  const currencyCode = currencyCodeOf(base);
  return buildWizardValuesFromTemplate(template, defaultAnswers(template, currencyCode), t, { base, currencyCode })
    .values;
}

/** With the currency that the prices were shown in, and a first guess whether the visitor's own tickets let in each day. */
export function toGuestDraft(values: EventWizardValues): GuestDraft {
  const offered = values.tickets.filter(({ templateKey }) => templateKey);
  const withEntry = (row: TicketRow) =>
    withFirstEntry({ ...row, ticketRules: { ticket_scan_rules: [] } }, offered, lastsSeveralDays(values));
  const tickets = values.tickets.map((row) => (row.templateKey ? row : withEntry(row)));
  return {
    values: JSON.stringify({ ...values, tickets, currency: toEventCurrency(currencyCodeOf(values)) }),
    displayName: values.displayName.trim(),
    templateId: values.createdFrom?.templateId ?? null,
  };
}

/** The wizard's rows hold prices as decimal text. */
export const isPrice = (typed: string): boolean => /^\d+(\.\d*)?$/.test(typed.trim());

/** A ticket type that is only half typed would arrive as a free one, or not at all. */
export const hasUnfinishedTicket = ({ tickets }: EventWizardValues): boolean =>
  tickets.some((row) => !row.displayName.trim() || !isPrice(row.faceValue) || !/^\d+$/.test(row.maxInventory));
