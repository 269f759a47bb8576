/*
 * Draws the controls for one line of an invoice: type, item, quantity and custom price. The outer
 * component binds the four fields only to read their errors, and hands these as plain strings to a
 * memoised inner one, which does the costly work. What is shown comes from the `line` prop and the
 * catalogue, not from the bound fields. A new type or item replaces the whole line at
 * `items.<index>`, while quantity and custom price are written to their own paths below it.
 */
import { memo, useState } from "react";
import { useTranslation } from "react-i18next";
import { FigureInput, useFigureRefusal } from "@/kernel/form/FigureInput";
import { decimalToMinor, minorToDecimal } from "@/kernel/format/minor-units";
import { formatMinorForInput } from "@/kernel/format/typed-amount";
import { useFormat } from "@/kernel/format/useFormat";
import { FormControl } from "@/kit/form/FormControl";
import { useField, useForm } from "@/kit/form/useForm";
import { Select } from "@/kit/select/Select";
import type { BulkInvoiceAvailableItems } from "./bulk-invoice";
import { entriesOf, entryOf, pricingOf, withItem, type InvoiceLine } from "./invoice-form";

interface Props {
  line: InvoiceLine;
  index: number;
  catalogue: BulkInvoiceAvailableItems;
  currency: string;
}

/** Bound fields are drawn again at every key, which is too slow for dozens of lines: only this thin part is. */
export function InvoiceLineFields(props: Props) {
  const at = `items.${props.index}`;
  const form = useForm();
  // Keeps the `set` of the first draw, so that the memoised controls get the same function each
  // time. A new function in the props would make them draw again.
  const [set] = useState(() => form.set);
  return (
    <LineControls
      {...props}
      set={set}
      typeError={useField(`${at}.type`).error}
      itemError={useField(`${at}.id`).error}
      quantityError={useField(`${at}.quantity`).error}
      priceError={useField(`${at}.custom_price`).error}
    />
  );
}

/**
 * Each error comes in as a string or undefined, which memo can compare by value. `itemError`
 * belongs to the field `id`, and `priceError` to `custom_price`.
 */
type ControlsProps = Props &
  Record<`${"type" | "item" | "quantity" | "price"}Error`, string | undefined> & {
    set: (name: string, value: unknown) => void;
  };

/**
 * Props are compared shallowly, so a line stays as drawn only while `line` and `catalogue` are the
 * same objects as before.
 */
const LineControls = memo(function LineControls({ line, index, catalogue, currency, set, ...errors }: ControlsProps) {
  const { t } = useTranslation("events", { keyPrefix: "bulkInvoices" });
  const { t: common } = useTranslation();
  const format = useFormat();
  const notWhole = useFigureRefusal({});
  const at = `items.${index}`;
  const idOf = (name: keyof InvoiceLine) => `scroll-to-item-${index}-${name.replace("_", "-")}`;
  const frameOf = (name: keyof InvoiceLine) => ({ "data-field-name": `${at}.${name}`, htmlFor: idOf(name) });
  const entry = entryOf(catalogue, line);
  const { price, quantity } = pricingOf(line, catalogue, currency);
  // Catalogue prices are decimals, but `format.money` takes minor units: 24 in GBP becomes 2400. A
  // missing or unreadable price counts as 0.
  const minor = (decimal = 0) => decimalToMinor(decimal, currency) ?? 0;

  // A fee is offered only on a line that is one already, so that its type can be shown. No other
  // line can be turned into a fee here.
  const types = [
    { value: "ticket", label: t("ticket") },
    { value: "addon", label: t("addon") },
    ...(line.type === "fee" ? [{ value: "fee", label: t("traderFee") }] : []),
  ];
  // A price of 24 with 118 left reads "General Admission (£24.00) - 118 available". A count of
  // null leaves the suffix out, but a count of 0 still shows it.
  const items = entriesOf(catalogue, line.type).map(({ id, name, price: listed, availableQuantity: count }) => ({
    value: id,
    label: `${name} (${format.money(minor(listed), currency)})${count === null ? "" : t("availableSuffix", { count })}`,
  }));
  // A trader fee, or something that has left the catalogue since.
  if (!entry && line.name) items.push({ value: line.id, label: line.name });

  // A new type is passed with an empty id, because the old id belongs to the other type's list.
  const choose = (type: string, id: string) => set(at, withItem(line, catalogue, type, id));

  // A quantity of "0" turns into "1" at once. An empty or negative one may stand while typing and
  // becomes "1" on leaving the field, but "NaN" fails the `< 1` test, so it stays and is reported
  // with `notWhole`. An emptied custom price is stored as null and the placeholder shows the
  // listed price, whereas "0" is a non-empty string and stays a price of zero.
  return (
    <div className="tw:grid tw:grid-cols-2 tw:items-start tw:gap-3 tw:border-line tw:max-lg:border-b tw:max-lg:pb-4 tw:lg:grid-cols-[168px_minmax(0,1fr)_112px_136px]">
      <FormControl {...frameOf("type")} label={t("type")} error={errors.typeError} className="tw:max-sm:col-span-2">
        <Select
          id={idOf("type")}
          placeholder={t("selectType")}
          options={types}
          value={types.find(({ value }) => value === line.type) ?? null}
          onChange={(option) => option && option.value !== line.type && choose(option.value, "")}
        />
      </FormControl>
      <FormControl {...frameOf("id")} label={t("item")} error={errors.itemError} className="tw:max-sm:col-span-2">
        <Select
          id={idOf("id")}
          placeholder={t("selectItem")}
          options={items}
          disabled={!line.type}
          wrapLabels
          value={items.find(({ value }) => value === line.id) ?? null}
          onChange={(option) => option && option.value !== line.id && choose(line.type, option.value)}
        />
      </FormControl>
      <FormControl
        {...frameOf("quantity")}
        label={common("quantity")}
        error={errors.quantityError && line.quantity === "NaN" ? notWhole : errors.quantityError}
      >
        <FigureInput
          id={idOf("quantity")}
          step={1}
          value={line.quantity}
          onChange={(quantity) => set(`${at}.quantity`, quantity === "0" ? "1" : quantity)}
          onBlur={() => Number(line.quantity) < 1 && set(`${at}.quantity`, "1")}
        />
      </FormControl>
      <FormControl
        {...frameOf("custom_price")}
        label={t("customPrice")}
        hint={line.type && t("lineTotal", { amount: format.money(price * quantity, currency) })}
        error={errors.priceError}
      >
        <FigureInput
          id={idOf("custom_price")}
          currency={currency}
          startIcon={undefined}
          allowNegative
          step={Number(minorToDecimal(1, currency))}
          placeholder={formatMinorForInput(minor(entry?.price), currency, format.locale, { allDecimals: true })}
          value={line.custom_price ?? ""}
          onChange={(price) => set(`${at}.custom_price`, price || null)}
        />
      </FormControl>
    </div>
  );
});
