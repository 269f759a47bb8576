/*
 * Renders the purchase limits of a ticket or table type, and the limits on how often one code may
 * be scanned. The figure inputs bind to the form by field name, while the scan rules are a list
 * that TicketScanRulesField reads from the form values and hands back whole through change. The
 * optional maximums sit inside flag fields; the multiple is shown without a switch. The scan part
 * has to know whether the type is a table, because a table's guest count sets the number of scans
 * that a new rule starts with.
 */
import { FigureTextField } from "@/kernel/form/FigureInput";
import { NumberField } from "@/kit/form/fields";
import { Select } from "@/kit/select/Select";
import { Field, FieldRow } from "@/kit/form/Field";
import { FieldGroup, FlagField, Setting } from "./fields";
import { useOrderLimitHint } from "./useOrderLimitHint";
import { readCount } from "./figures";
import { RowButton } from "./RowButton";
import type { SectionProps } from "./TicketMainFields";
import type { TicketTypeFormValues } from "./ticket-values";
import { useTicketFields } from "./useTicketFields";

/** How many may be bought, and how often each may be scanned. */
export function TicketRulesFields({ kind, context }: SectionProps) {
  const { t, typeLabel, values } = useTicketFields(kind);
  const limitHint = useOrderLimitHint(context.eventId);
  const isTable = kind === "table";
  // A plain function that returns a row, not a component, so it adds no component of its own to
  // the tree. The hint may be false because callers pass a condition straight in: a table gets no
  // order limit hint for its multiple.
  const count = (name: string, label: string, hint?: string | false) => (
    <FieldRow>
      <FigureTextField name={name} label={label} hint={hint} required />
    </FieldRow>
  );
  return (
    <FieldGroup title={t("tickets.ticketRules")}>
      {count(
        "quantityIncrement",
        t("tickets.mustBeBoughtInMultiplesOf"),
        !isTable && limitHint(readCount(values.quantityIncrement)),
      )}
      <FlagField name="displayMaxQuantity" label={t("tickets.setCustomMaxQuantityPerOrder")}>
        {count(
          "maxQuantity",
          t(isTable ? "tickets.maximumTableQuantityPerOrder" : "tickets.maximumTicketQuantityPerOrder"),
        )}
      </FlagField>
      <FlagField name="displayMaxQuantityPerAccount" label={t("tickets.setCustomMaxQuantityPerAccount")}>
        {count("maxQuantityPerAccount", t("tickets.maxTypeQuantityPerAccount", { typeLabel }))}
      </FlagField>
      <FlagField name="displayWaitingListMaxQuantity" label={t("tickets.setCustomMaxQuantityForWaitingList")}>
        {count("waitingListMaxQuantity", t("tickets.maximumTicketsForWaitingList"))}
      </FlagField>
      <TicketScanRulesField isTable={isTable} hasEventRules={context.hasScanRules} />
    </FieldGroup>
  );
}

type ScanRules = TicketTypeFormValues["ticketRules"]["ticket_scan_rules"];

function TicketScanRulesField({ isTable, hasEventRules }: { isTable: boolean; hasEventRules: boolean }) {
  const { t, values, change } = useTicketFields();
  // The guests at a table come in one by one, with the same code.
  const mostGuests = (isTable && readCount(values.maxGuests)) || 1;
  // mostGuests is the table's guest count, or 1 for a ticket and for a count that reads as null or
  // 0. A new rule for a table of 8 therefore starts at 8 scans a day. The same figure decides the
  // hint below: 6 scans for that table bring it up, 8 don't, and an empty quantity shows nothing.
  const newRule = { period: "day", quantity: mostGuests };
  const rules = values.ticketRules.ticket_scan_rules;
  // Takes the complete next list. Removing and adding build a new array with toSpliced or a
  // spread, so the array in the form values isn't mutated.
  const setRules = (next: ScanRules) => change({ ticketRules: { ticket_scan_rules: next } });
  // A stored period that isn't among these is displayed as the first one, without being written to
  // the form.
  const periods = [
    { value: "day", label: t("entryRules.periodDay") },
    { value: "hour", label: t("entryRules.periodHour") },
  ];
  // The setting has no flag of its own: it is on exactly when the list has a rule. That is why a
  // single rule has no trash button, as removing it would close the setting; the switch does that
  // job. Field names contain the index, so once rule 0 is removed, the former rule 1 is edited
  // under the names of rule 0.
  return (
    <Setting
      label={t("tickets.scannedMultipleTimes")}
      description={!rules.length && hasEventRules && t("tickets.eventScanRules")}
      isOn={rules.length > 0}
      onChange={(isOn) => setRules(isOn ? [newRule] : [])}
    >
      {rules.map(({ quantity }, index) => (
        <div key={index} className="tw:grid tw:grid-cols-[1fr_1fr_4.5rem] tw:items-start tw:gap-2 tw:sm:gap-4">
          <Field<string> name={`ticketRules.ticket_scan_rules.${index}.period`} label={t("tickets.timePeriod")}>
            {({ id, value, set }) => (
              <Select
                id={id}
                options={periods}
                value={periods.find((period) => period.value === value) ?? periods[0]}
                onChange={(period) => set(period?.value ?? "day")}
              />
            )}
          </Field>
          <NumberField
            name={`ticketRules.ticket_scan_rules.${index}.quantity`}
            label={t(isTable ? "tickets.scansPerTable" : "tickets.maxScans")}
            hint={!!quantity && quantity < mostGuests && t("tickets.moreGuestsThanScans")}
            min={1}
          />
          <div className="tw:flex">
            {rules.length > 1 && (
              <RowButton
                icon="trash"
                label={t("tickets.removeRule")}
                isBesideFields
                onClick={() => setRules(rules.toSpliced(index, 1))}
              />
            )}
            {index === rules.length - 1 && (
              <RowButton
                icon="plus"
                label={t("tickets.addRule")}
                isBesideFields
                onClick={() => setRules([...rules, newRule])}
              />
            )}
          </div>
        </div>
      ))}
    </Setting>
  );
}
