/*
 * Renders the rate inputs of a commission, choosing them by the kind of terms held in the
 * surrounding form. Inputs are bound by dotted paths such as `terms.tiers.0.rate.amounts.GBP`, so
 * the components hand a path prefix (`at`) down to each other rather than values and change
 * handlers. The kind, the units and the currencies are read from the form's values and decide
 * which inputs appear. All of it must therefore be rendered inside a form whose values match
 * `CommissionStructureForm`, with those path segments kept equal to its keys.
 */
import { useQuery } from "@tanstack/react-query";
import { Trash2 } from "lucide-react";
import { useTranslation } from "react-i18next";
import { FigureTextField } from "@/kernel/form/FigureInput";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Field } from "@/kit/form/Field";
import { RowsField } from "@/kit/form/RowsField";
import { useField, useForm } from "@/kit/form/useForm";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Select } from "@/kit/select/Select";
import { ticketTypesQuery } from "@/tickets/inventory-queries";
import { ticketLabel } from "@/tickets/slot-groups";
import type { RateUnit } from "./commission-terms";
import { BLANK_RATE, isFlat, type CommissionStructureForm, type CommissionTermsForm } from "./structure-form";
import { LIMITS } from "./structure-problems";

/**
 * Below the `sm` breakpoint, as many columns of at least 124px as fit; from there up, three. Items
 * align to the top, so an input isn't stretched when its neighbour in the row is taller.
 */
const SIDE_BY_SIDE =
  "tw:grid tw:grid-cols-[repeat(auto-fill,minmax(124px,1fr))] tw:sm:grid-cols-3 tw:items-start tw:gap-3";
const PANEL = "tw:flex tw:flex-col tw:gap-3 tw:rounded-card tw:border tw:border-line tw:p-3";

const useTexts = () => useTranslation("promoterCommission").t;
const useTerms = () => useForm<CommissionStructureForm>().values.terms;

/** A percentage, or an amount in each chosen currency. */
function RateInputs({ at, unit }: { at: string; unit: RateUnit }) {
  const t = useTexts();
  const { currencies } = useTerms();
  // The two units write to separate keys: under `terms.base`, a percentage goes to
  // `terms.base.rate` and pounds to `terms.base.amounts.GBP`. A figure typed for one unit is
  // therefore not overwritten by a figure typed for the other.
  if (unit === "percent")
    return (
      <FigureTextField
        name={`${at}.rate`}
        label={t("editor.percent")}
        decimals={2}
        endIcon={<span aria-hidden>%</span>}
      />
    );
  // With no currency chosen, no input is rendered. The code is the last path segment, which is
  // also where validation places a wrong amount, as in `terms.rate.amounts.JPY`.
  return currencies.map((currency) => (
    <FigureTextField
      key={currency}
      name={`${at}.amounts.${currency}`}
      label={t("editor.amountIn", { currency })}
      currency={currency}
    />
  ));
}

/**
 * Sets only the unit at `name`. The figures beside it are left alone, so switching to amounts and
 * back brings the typed percentage into view again.
 */
function UnitSwitch({ name }: { name: string }) {
  const t = useTexts();
  const { value, set } = useField<RateUnit>(name);
  const options = (["percent", "amount"] as const).map((unit) => ({ value: unit, label: t(`editor.units.${unit}`) }));
  return (
    <SegmentedSwitch
      size="small"
      className="tw:self-start"
      isAutoWidth
      ariaLabel={t("editor.unit")}
      options={options}
      value={value}
      onChange={set}
    />
  );
}

/**
 * For a rate that carries its own unit. `unit` has to be the value stored at `${at}.unit`, because
 * the switch reads that path itself and the inputs would otherwise disagree with it.
 */
const RateWithUnit = ({ at, unit }: { at: string; unit: RateUnit }) => (
  <>
    <UnitSwitch name={`${at}.unit`} />
    <div className={SIDE_BY_SIDE}>
      <RateInputs at={at} unit={unit} />
    </div>
  </>
);

/**
 * All tiers share the one unit at `terms.tierUnit`, hence a single switch above the rows; the
 * `unit` inside a row's own rate plays no part here. Validation expects the first tier to start at
 * ticket 1 and each later one to start higher than the one before.
 */
function TierFields() {
  const t = useTexts();
  const { tierUnit } = useTerms();
  return (
    <>
      <UnitSwitch name="terms.tierUnit" />
      <RowsField
        name="terms.tiers"
        hint={t("editor.tiersHint")}
        newRow={{ fromTicket: "", rate: BLANK_RATE }}
        addLabel={t("editor.addTier")}
        min={1}
        max={LIMITS.tiers}
      >
        {(at) => (
          <div className={SIDE_BY_SIDE}>
            <FigureTextField name={`${at}.fromTicket`} label={t("editor.fromTicket")} />
            <RateInputs at={`${at}.rate`} unit={tierUnit} />
          </div>
        )}
      </RowsField>
    </>
  );
}

type TicketTypeRow = CommissionTermsForm["ticketTypes"][number];

/**
 * The ticket type's id has no input of its own, so the heading carries `data-field-name` for that
 * path and the field's error is printed by hand. A type chosen twice, for example, is reported at
 * `terms.ticketTypes.1.ticketTypeId` and shows in the second row.
 */
function TicketTypeRateRow({ row, at, onRemove }: { row: TicketTypeRow; at: string; onRemove: () => void }) {
  const t = useTexts();
  const { isSubmitting } = useForm();
  const { error } = useField(`${at}.ticketTypeId`);
  // A null name marks a ticket type that is shown as removed, and the hint below tests for null
  // too. An empty string is kept as it is.
  const name = row.ticketTypeName ?? t("ticketTypes.removed");
  return (
    <fieldset aria-label={name} className={`${PANEL} tw:min-w-0`}>
      <div data-field-name={`${at}.ticketTypeId`} className="tw:flex tw:items-center tw:justify-between tw:gap-3">
        <span className="tw:font-medium">{name}</span>
        <Button
          variant="tertiary"
          size="xs"
          startIcon={<Trash2 size={14} />}
          aria-label={t("ticketTypes.remove", { name })}
          disabled={isSubmitting}
          onClick={onRemove}
        >
          {t("common:remove")}
        </Button>
      </div>
      {row.ticketTypeName === null && <p className="tw:text-sm tw:text-ink-soft">{t("ticketTypes.removedHint")}</p>}
      {error && (
        <p role="alert" className="tw:text-sm tw:text-danger">
          {error}
        </p>
      )}
      <RateWithUnit at={`${at}.rate`} unit={row.rate.unit} />
    </fieldset>
  );
}

/**
 * Each change to the rows replaces the whole array: adding appends a blank rate, removing cuts out
 * one place. The row key joins id and place because the form can hold the same type twice. The
 * picker's value stays null, so it works as an "add" menu, and it leaves out types that already
 * have a row.
 */
function TicketTypeFields({ eventId }: { eventId?: string }) {
  const t = useTexts();
  const format = useFormat();
  const { base } = useTerms();
  // The loaded types feed only the picker and the failure hint. Rows take their names from the
  // form, so they can still be edited or removed while this loads or after it fails.
  const types = useQuery(ticketTypesQuery(eventId));
  return (
    <>
      <fieldset aria-label={t("ticketTypes.base")} className={`${PANEL} tw:min-w-0`}>
        <span className="tw:font-medium">{t("ticketTypes.base")}</span>
        <RateWithUnit at="terms.base" unit={base.unit} />
      </fieldset>
      <Field<TicketTypeRow[]> name="terms.ticketTypes" hint={types.isError && t("ticketTypes.loadFailed")}>
        {({ value: rows, set }) => (
          <div className="tw:flex tw:flex-col tw:gap-3">
            {rows.map((row, place) => (
              <TicketTypeRateRow
                key={`${row.ticketTypeId} ${place}`}
                row={row}
                at={`terms.ticketTypes.${place}`}
                onRemove={() => set(rows.toSpliced(place, 1))}
              />
            ))}
            <Select
              ariaLabel={t("ticketTypes.add")}
              placeholder={t("ticketTypes.add")}
              isLoading={types.isLoading}
              value={null}
              options={(types.data ?? [])
                .map((type) => ({ value: Number(type.id), label: ticketLabel(type, format) }))
                .filter(({ value }) => !rows.some(({ ticketTypeId }) => ticketTypeId === value))}
              onChange={(type) =>
                type && set([...rows, { ticketTypeId: type.value, ticketTypeName: type.label, rate: BLANK_RATE }])
              }
            />
          </div>
        )}
      </Field>
    </>
  );
}

/** The rates that the chosen kind needs. */
export function TermsFields({ eventId }: { eventId?: string }) {
  const terms = useTerms();
  // Terms of kind "none" have no rate to enter, so the wrapper with the walkthrough marker is left
  // out as well. For the single-rate kinds below, the unit follows from the kind and
  // `terms.rate.unit` isn't consulted.
  if (terms.kind === "none") return null;
  return (
    <div data-walkthrough="commission-editor-rates" className="tw:flex tw:flex-col tw:gap-3">
      {terms.kind === "tiered" && <TierFields />}
      {terms.kind === "per_ticket_type" && <TicketTypeFields eventId={eventId} />}
      {(terms.kind === "percentage" || isFlat(terms)) && (
        <div className={SIDE_BY_SIDE}>
          <RateInputs at="terms.rate" unit={isFlat(terms) ? "amount" : "percent"} />
        </div>
      )}
    </div>
  );
}
