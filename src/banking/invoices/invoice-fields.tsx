/*
 * Supplies the parts of the invoice forms: a customer found by searching, the payment terms, and
 * one invoice line. Each part is tied to the surrounding form by its field names, which match the
 * keys of InvoiceDraft and LineDraft. Customers and prices are read for the given brand, and a
 * chosen price is written back into the form as a whole line.
 */
import { useQueryClient } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { notedOptions } from "@/kernel/pickers/noted-options";
import { SearchField } from "@/kernel/pickers/SearchSelect";
import { FieldRow } from "@/kit/form/Field";
import { DateField, NumberField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import type { SelectOption } from "@/kit/select/Select";
import { AmountField } from "../money/AmountField";
import { formatBankingMoney, toTypedAmount } from "../money/amounts";
import { optionSourceOf } from "../requests/banking-lists";
import { collectionMethodLabel } from "../cards/provider-labels";
import { billingCustomerQuery, billingCustomersQuery, usePrices, type BillingCustomer } from "./billing";
import type { InvoiceDraft, LineDraft } from "./invoice-rules";

/**
 * A customer without a name is listed by id, so that the option still has a label.
 */
const toOption = ({ id, name, email }: BillingCustomer) => ({ value: id, label: name || id, email });

export function CustomerField({ brandId }: { brandId: string }) {
  const { t } = useTranslation("banking", { keyPrefix: "invoices.createModal" });
  const queryClient = useQueryClient();
  const source = {
    ...optionSourceOf(billingCustomersQuery(brandId), toOption),
    // Goes through the query client, so a customer that is cached and still fresh isn't fetched
    // again.
    find: async (id: string) => toOption(await queryClient.fetchQuery(billingCustomerQuery(brandId, id))),
  };
  return (
    <SearchField
      name="billing_customer_id"
      label={t("customer")}
      placeholder={t("chooseCustomer")}
      noOptionsMessage={t("noCustomers")}
      required={t("validation.customerRequired")}
      source={source}
      {...notedOptions(({ email }: SelectOption & { email?: string }) => email)}
    />
  );
}

export function TermsFields() {
  const { t } = useTranslation("banking", { keyPrefix: "invoices.createModal" });
  const { t: banking } = useTranslation("banking");
  // The rule decides which due field is shown. termsOf reads the same rule, so a value that the
  // draft still holds for the hidden field isn't sent.
  const { days_until_due_type: rule, collection_method: method } = useForm<InvoiceDraft>().values;
  // An invoice may come with a method beyond the two on offer. Adding its own keeps that one
  // selectable, and the Set drops it where it is one of the two.
  const methods = [...new Set(["CHARGE_ON_CHECKOUT", "OUT_OF_BAND", method])];
  return (
    <>
      <FieldRow className="tw:sm:grid-cols-3">
        <SelectField
          name="collection_method"
          label={t("collectionMethod")}
          options={methods.map((value) => ({ value, label: collectionMethodLabel(value, banking) }))}
        />
        <SelectField
          name="days_until_due_type"
          label={t("dueRule")}
          options={(["none", "days", "date"] as const).map((value) => ({ value, label: t(`due.${value}`) }))}
        />
        {rule === "days" && <NumberField name="days_until_due" label={t("days")} max={365} />}
        {rule === "date" && <DateField name="due_date_string" label={t("dueDate")} />}
      </FieldRow>
      <TextAreaField name="memo" label={t("memo")} hint={t("memoHint")} rows={2} />
    </>
  );
}

interface LineFieldsProps {
  brandId: string;
  /**
   * Decides which prices are offered and how a typed amount is checked.
   */
  currency: string;
  /** The line's name in the form. */
  at: string;
  /**
   * The line's present values. They must be complete, as choosing a price writes all of them back.
   */
  line: LineDraft;
}

export function LineFields({ brandId, currency, at, line }: LineFieldsProps) {
  const { t } = useTranslation("banking", { keyPrefix: "invoices.line" });
  const { set } = useForm();
  const prices = usePrices(brandId);
  // A price without an amount drops out too, since its currency is undefined. The list is empty
  // while prices load or after they have failed.
  const offered = prices.data?.filter(({ isActive, amount }) => isActive && amount?.currency === currency) ?? [];

  // Copies the chosen price into the line. A value that matches no offered price changes nothing
  // here, so the description and the amount stay as they are.
  function takeOver(price_id: string) {
    const price = offered.find(({ id }) => id === price_id);
    // Sets the line in one go, so id, description and amount can't disagree, and the quantity is
    // kept. The amount is there to be seen: lineBodyOf sends only the id for such a line, and its
    // field is disabled.
    if (price) set(at, { ...line, price_id, description: price.productName, unit_amount: toTypedAmount(price.amount) });
  }

  return (
    <div className="tw:grid tw:items-start tw:gap-3 tw:sm:grid-cols-[3fr_3fr_5rem_2fr]">
      <SelectField
        name={`${at}.price_id`}
        label={t("product")}
        placeholder={t(prices.isError ? "pricesFailed" : "noProduct")}
        isClearable
        isLoading={prices.isLoading}
        options={offered.map(({ id, productName, amount, isFlat }) => ({
          value: id,
          label: t(isFlat ? "flatOption" : "option", { name: productName, price: formatBankingMoney(amount) }),
        }))}
        onChange={takeOver}
      />
      <TextField name={`${at}.description`} label={t("description")} required />
      <NumberField name={`${at}.quantity`} label={t("quantity")} required min={1} max={100_000} />
      <AmountField
        name={`${at}.unit_amount`}
        label={t("unitPrice")}
        currency={currency}
        required
        disabled={!!line.price_id}
      />
    </div>
  );
}
