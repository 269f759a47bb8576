/*
 * Lets the organiser change the rows that a template comes to. What is shown is read from the
 * applied template, while changes are written to the edits, so the parent has to apply the new
 * edits before a change appears in the fields. Rows are addressed by key throughout, also when
 * they are removed or brought back. Kinds without rows get no heading, but their add button is
 * still there.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FigureInput } from "@/kernel/form/FigureInput";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { Icon } from "@/kit/icons/Icon";
import { Input } from "@/kit/inputs/Input";
import { labelled } from "@/kit/values/labelled";
import { countText } from "@/tickets/form/figures";
import type { AppliedRow, AppliedTemplate } from "../templates/apply-template";
import { additionKey, editTemplateRow, type RowOverride, type TemplateEdits } from "../templates/edits";
import { ROW_KINDS, type RowKind } from "../templates/template";

interface Props {
  applied: AppliedTemplate;
  edits: TemplateEdits;
  currency: string;
  onChange: (edits: TemplateEdits) => void;
}

/**
 * Shared by the heading and the rows so that their columns line up. On small screens there are
 * three columns and the name spans all of them, which puts price, quantity and the remove button
 * on the line below.
 */
const columns = "tw:grid tw:grid-cols-[1fr_1fr_auto] tw:items-center tw:gap-2 tw:sm:grid-cols-[1fr_120px_120px_36px]";

/** The template's rows, to rename, price, count, remove and add to. */
export function TemplateRowEditor({ applied, edits, currency, onChange }: Props) {
  const { t } = useTranslation("events");
  // Key of the row added last from here, so that its name field gets the focus when it appears.
  const [newKey, setNewKey] = useState<string>();
  // Changes to fields, removal and restoring all pass through here; only adding a row does not.
  const edit = (key: string, change: RowOverride) => onChange(editTemplateRow(edits, key, change, { keepBlank: true }));

  function add(kind: RowKind) {
    // The new row's index is the length before it is added: with two additions already there, it
    // is 2. Reading the length from the extended list would point one too far, and the new row
    // would not get the focus.
    setNewKey(additionKey(edits.additions.length));
    // The row starts without a name. If it is removed while still blank, no restore button is
    // offered, as there would be no name to put on it.
    onChange({ ...edits, additions: [...edits.additions, { kind, name: "" }] });
  }

  return (
    <Card
      title={t("wizard.templateGallery.editor.title")}
      subtitle={t("wizard.templateGallery.editor.subtitle")}
      data-walkthrough="wizard-template-editor"
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      {ROW_KINDS.filter((kind) => applied[kind].length > 0).map((kind) => (
        <div key={kind} className="tw:flex tw:flex-col tw:gap-2">
          <div className={`${columns} tw:text-xs tw:font-medium tw:text-ink-faint`}>
            <span className="tw:max-sm:col-span-3">{t(`wizard.rows.${kind}.title`)}</span>
            <span className="tw:max-sm:hidden">{t("wizard.rows.price")}</span>
            <span className="tw:max-sm:hidden">{t("wizard.rows.quantity")}</span>
          </div>
          {applied[kind].map((row, position) => (
            <RowFields
              key={row.key}
              row={row}
              waitsItsTurn={!!row.isAfterPrevious && position > 0}
              isNew={row.key === newKey}
              currency={currency}
              onChange={(change) => edit(row.key, change)}
            />
          ))}
        </div>
      ))}
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        {ROW_KINDS.map((kind) => (
          <Button key={kind} variant="tertiary" size="sm" startIcon={<Icon name="plus" />} onClick={() => add(kind)}>
            {t(`wizard.rows.${kind}.add`)}
          </Button>
        ))}
        {applied.removedRows
          .filter(({ name }) => name.trim() !== "")
          .map(({ key, name }) => (
            <Button
              key={key}
              variant="ghost"
              size="sm"
              startIcon={<Icon name="refund" />}
              onClick={() => edit(key, { removed: false })}
            >
              {t("wizard.templateGallery.editor.restore", { name })}
            </Button>
          ))}
      </div>
    </Card>
  );
}

interface RowProps {
  row: AppliedRow;
  /**
   * Set for a row marked as following the previous one, unless it stands first in its kind, where
   * there is none to wait for.
   */
  waitsItsTurn: boolean;
  isNew: boolean;
  currency: string;
  /**
   * Each field sends only the property it changes, such as { price } or { removed: true }.
   */
  onChange: (change: RowOverride) => void;
}

/**
 * Defined outside the component so that it stays the same function between renders. React calls a
 * ref callback again when it is a new one, and an inline function would pull the focus back to the
 * name at each render.
 */
const focus = (input: HTMLInputElement | null) => input?.focus();

/**
 * The guest field of a table reads maxGuests from the applied row but reports its change as seats.
 */
function RowFields({ row, waitsItsTurn, isNew, currency, onChange }: RowProps) {
  const { t } = useTranslation("events");
  const { name } = row;
  return (
    <div className={`${columns} tw:max-sm:mb-2`}>
      <Input
        ref={isNew ? focus : undefined}
        className="tw:max-sm:col-span-3"
        aria-label={t("wizard.rows.name")}
        placeholder={t("wizard.rows.name")}
        value={name}
        onChange={(event) => onChange({ name: event.target.value })}
      />
      <FigureInput
        aria-label={t("wizard.rows.priceOf", { name })}
        currency={currency}
        value={row.price}
        onChange={(price) => onChange({ price })}
      />
      <FigureInput
        aria-label={t("wizard.rows.quantityOf", { name })}
        placeholder={row.kind === "addons" ? t("wizard.rows.unlimited") : undefined}
        startIcon="×"
        value={row.quantity}
        onChange={(quantity) => onChange({ quantity })}
      />
      <Button
        variant="transparent"
        size="icon"
        aria-label={t("wizard.rows.remove", { name })}
        startIcon={<Icon name="trash" />}
        onClick={() => onChange({ removed: true })}
      />
      {row.kind === "tables" && (
        <label className="tw:col-span-full tw:flex tw:items-center tw:gap-2 tw:text-sm tw:text-ink-soft">
          {t("paymentPlanPreview.numberOfGuests")}
          <FigureInput
            className="tw:w-20"
            aria-label={labelled(t("paymentPlanPreview.numberOfGuests"), name)}
            value={countText(row.maxGuests)}
            onChange={(seats) => onChange({ seats })}
          />
        </label>
      )}
      {waitsItsTurn && (
        <p className="tw:col-span-full tw:text-xs tw:text-ink-soft">{t("eventTickets.details.afterPrevious")}</p>
      )}
    </div>
  );
}
