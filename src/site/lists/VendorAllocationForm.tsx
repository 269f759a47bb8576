/*
 * Adds or edits a vendor's allocation in one dialog; whether an allocation is passed decides the
 * title, the button and the notice. Starting values and saving come from the collection's form,
 * with the unit and the amount adjusted on the way in and out. Amounts are read and written in the
 * viewer's locale.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useFormat } from "@/kernel/format/useFormat";
import { notifySuccess } from "@/kernel/store/notices";
import { SelectField, TextAreaField } from "@/kit/form/fields";
import { FigureField } from "@/kit/form/FigureField";
import { TextField } from "@/kit/form/TextField";
import { readFigure } from "@/kit/values/typed-figure";
import { vendorAllocationWalkthrough } from "@/kit/walkthrough/definitions/site";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useCollection } from "@/workspace/useCollection";
import { ALLOCATION_UNITS, vendorAllocations, type VendorAllocation } from "./vendor-allocations";

interface VendorAllocationFormProps {
  /** None for a new one. */
  allocation?: VendorAllocation;
  /**
   * Handed on to the dialog, as nothing in this component closes it directly.
   */
  onClose: () => void;
}

/**
 * Used both for reading and in the message about unreadable amounts, so the two can't drift apart.
 */
const DECIMALS = 2;

/** A text without any digit counts as 0. */
function readAmount(typed: string, locale: string): number | null {
  // `\p{Nd}` matches decimal digits of any script, not just 0 to 9. "plenty" and an empty text
  // have none and become "0"; anything with a digit has to pass `readFigure`.
  const figure = /\p{Nd}/u.test(typed) ? readFigure(typed, locale, DECIMALS) : "0";
  // Null marks a text that can't be taken, which includes negative figures: "-3" is refused and
  // not turned into 0.
  return figure === null || figure.startsWith("-") ? null : Number(figure);
}

/**
 * Compares with `some`, which takes any string, where `includes` on a list of narrower literals
 * may not.
 */
const isKnownUnit = (unit: string) => ALLOCATION_UNITS.some((known) => known === unit);

export function VendorAllocationForm({ allocation, onClose }: VendorAllocationFormProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "lists" });
  const { t: common } = useTranslation();
  // Supplies the locale for reading and writes amounts without grouping. An amount of 0 is written
  // as an empty field, which reads back as 0.
  const format = useFormat();
  const form = useCollection(vendorAllocations).formOf(allocation);
  const { unit } = form.initialValues;
  useWalkthrough(vendorAllocationWalkthrough);
  // `form` is spread first so that the later `initialValues` and `onSubmit` replace its own. A
  // record whose unit isn't among the known ones opens with the first known unit, and saving then
  // stores that one.
  return (
    <FormDialog
      {...form}
      title={t(allocation ? "allocations.edit" : "allocations.form.title")}
      submitLabel={allocation ? undefined : t("allocations.form.submit")}
      initialValues={{ ...form.initialValues, unit: isKnownUnit(unit) ? unit : ALLOCATION_UNITS[0] }}
      isSubmitDisabled={({ vendorName, productName }) => !vendorName.trim() || !productName.trim()}
      data-walkthrough={vendorAllocationWalkthrough.anchors.form}
      onSubmit={async (values, submission) => {
        // An amount that is missing or null is sent as 0; the notice waits until saving has
        // succeeded.
        await form.onSubmit({ ...values, allocatedAmount: values.allocatedAmount || 0 }, submission);
        notifySuccess(t(allocation ? "updated" : "allocations.added"));
      }}
      onClose={onClose}
    >
      <TextField
        name="vendorName"
        id="alloc-vendor"
        label={t("allocations.form.vendor")}
        placeholder={t("allocations.form.vendorExample")}
        required
        isFirst={!allocation}
      />
      <TextField
        name="productName"
        id="alloc-product"
        label={t("allocations.form.product")}
        placeholder={t("allocations.form.productExample")}
        required
      />
      <SelectField
        name="unit"
        label={t("allocations.form.unit")}
        options={ALLOCATION_UNITS.map((value) => ({ value, label: t(`words.unit.${value}`) }))}
      />
      <FigureField
        name="allocatedAmount"
        id="alloc-amount"
        label={t("allocations.form.amount")}
        placeholder={t("allocations.form.amountExample")}
        read={(typed) => readAmount(typed, format.locale)}
        write={(amount) => (amount ? format.number(amount, { useGrouping: false }) : "")}
        unreadable={common("form.decimalNumber", { count: DECIMALS })}
      />
      <TextAreaField
        name="notes"
        id="alloc-notes"
        rows={2}
        label={t("allocations.form.notes")}
        placeholder={t("allocations.form.notesExample")}
      />
    </FormDialog>
  );
}
