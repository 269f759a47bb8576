import { useTranslation } from "react-i18next";
import { decimalToMinor, minorToDecimal } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { Field } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { Input } from "@/kit/inputs/Input";
import type { BulkInvoiceAvailableItems } from "./bulk-invoice";
import { entriesOf, entryOf, pricingOf, type InvoiceLine } from "./invoice-form";

interface Props {
  line: InvoiceLine;
  index: number;
  catalogue: BulkInvoiceAvailableItems;
  currency: string;
}

const typedQuantity = (typed: string) => typed && (Math.trunc(Number(typed)) || 1);

/** A number input gives no text for what it can't read: that is "", and an emptied one is null. */
const typedPrice = ({ value, validity }: HTMLInputElement) => value || (validity?.badInput ? "" : null);

export function InvoiceLineFields({ line, index, catalogue, currency }: Props) {
  const { t } = useTranslation("events", { keyPrefix: "bulkInvoices" });
  const { t: common } = useTranslation();
  const format = useFormat();
  const form = useForm();
  const at = `items.${index}`;
  const anchor = `scroll-to-item-${index}`;
  const entry = entryOf(catalogue, line);
  const { price, quantity } = pricingOf(line, catalogue, currency);
  const minor = (decimal = 0) => decimalToMinor(decimal, currency) ?? 0;

  const types = [
    { value: "ticket", label: t("ticket") },
    { value: "addon", label: t("addon") },
    ...(line.type === "fee" ? [{ value: "fee", label: t("traderFee") }] : []),
  ];
  const items = entriesOf(catalogue, line.type).map(({ id, name, price: listed, availableQuantity: count }) => ({
    value: id,
    label: `${name} (${format.money(minor(listed), currency)})${count === null ? "" : t("availableSuffix", { count })}`,
  }));
  // A trader fee, or something that has left the catalogue since.
  if (!entry && line.name) items.push({ value: line.id, label: line.name });

  function choose(type: string, id: string) {
    if (type === line.type && id === line.id) return;
    const chosen = entryOf(catalogue, { type, id });
    form.set(at, { ...line, type, id, name: chosen?.name ?? "", original_price: chosen?.price ?? null });
  }

  return (
    <div className="tw:grid tw:grid-cols-2 tw:items-start tw:gap-3 tw:border-line tw:max-lg:border-b tw:max-lg:pb-4 tw:lg:grid-cols-[136px_minmax(0,1fr)_112px_136px]">
      <SelectField
        name={`${at}.type`}
        id={`${anchor}-type`}
        label={t("type")}
        placeholder={t("selectType")}
        options={types}
        className="tw:max-sm:col-span-2"
        onChange={(type) => type !== line.type && choose(type, "")}
      />
      <SelectField
        name={`${at}.id`}
        id={`${anchor}-id`}
        label={t("item")}
        placeholder={t("selectItem")}
        options={items}
        disabled={!line.type}
        wrapLabels
        className="tw:max-sm:col-span-2"
        onChange={(id) => choose(line.type, id)}
      />
      <Field<InvoiceLine["quantity"]> name={`${at}.quantity`} id={`${anchor}-quantity`} label={common("quantity")}>
        {({ id, value, set }) => (
          <Input
            {...{ id, value }}
            type="number"
            min={1}
            step={1}
            showControls
            onChange={({ target }) => set(typedQuantity(target.value))}
            onBlur={() => Number(value) < 1 && set(1)}
          />
        )}
      </Field>
      <Field<InvoiceLine["custom_price"]>
        name={`${at}.custom_price`}
        id={`${anchor}-custom-price`}
        label={t("customPrice")}
        hint={line.type && t("lineTotal", { amount: format.money(price * quantity, currency) })}
      >
        {({ id, value, set }) => (
          <Input
            id={id}
            type="number"
            min={0}
            step={minorToDecimal(1, currency)}
            showControls
            placeholder={minorToDecimal(minor(entry?.price), currency)}
            value={value ?? ""}
            onChange={({ target }) => set(typedPrice(target))}
            // From empty to unreadable, or back, is no change to the browser.
            onBlur={({ target }) => typedPrice(target) !== value && set(typedPrice(target))}
          />
        )}
      </Field>
    </div>
  );
}
