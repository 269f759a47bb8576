/*
 * Lists a brand's prices, creates new ones and archives or restores them. Both the form and the
 * row menu write through useBrandWrite and name the brand's price key for refreshing, which is the
 * key the table reads from. The rows come from usePrices, which has already joined in the product
 * names and worked out isFlat and isActive from the raw answer. The create dialog stands apart
 * from the table, so that the page can also open it for a product that was just made.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useMay } from "@/kernel/roles/useMay";
import { Badge } from "@/kit/badges/Badge";
import { RadioField, SelectField } from "@/kit/form/fields";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { AmountWithCurrencyField } from "../money/AmountField";
import { formatBankingMoney, toWireAmount } from "../money/amounts";
import { currenciesForCountry } from "../currencies";
import { billingKeys, billingPath, usePrices, useProducts, type NamedPrice } from "./billing";
import { useBrandWrite } from "../requests/useBrandWrite";

/**
 * Given a productId, the form starts with that product, which can still be changed. The brand
 * comes from useOpenBrand, because the country is needed as well as the id.
 */
export function CreatePriceModal({ productId = "", onClose }: { productId?: string; onClose: () => void }) {
  const { t } = useTranslation("banking", { keyPrefix: "invoices.prices" });
  const { id: brandId, country } = useOpenBrand();
  const products = useProducts(brandId);
  // The currency starts as the first one listed for the brand's country. The write below takes its
  // type from this object, and a field added here reaches the request body through the rest
  // spread.
  const initialValues = {
    product_id: productId,
    pricing_model: "PER_UNIT",
    amount: "",
    currency: currenciesForCountry(country)[0] ?? "",
  };
  const create = useBrandWrite({
    brandId,
    // The amount is taken out of the spread because its name in the body depends on the model:
    // FLAT sends flat_amount, PER_UNIT sends unit_amount. One of the two goes out, and Price in
    // billing.ts later tells a flat price by the presence of flat_amount.
    write({ amount, ...price }: typeof initialValues, attempt) {
      const name = price.pricing_model === "FLAT" ? "flat_amount" : "unit_amount";
      // The conversion depends on the currency, so amount and currency must come from the same
      // submitted values.
      const body = { ...price, [name]: toWireAmount(amount, price.currency) };
      return apiClient.post(billingPath(brandId, "prices"), body, attempt);
    },
    refreshes: { queryKey: billingKeys.prices(brandId) },
    success: t("created"),
    failure: t("failed"),
  });
  return (
    <FormDialog
      title={t("create")}
      submitLabel={t("create")}
      initialValues={initialValues}
      onSubmit={create}
      onClose={onClose}
    >
      <SelectField
        name="product_id"
        label={t("product")}
        required
        isLoading={products.isLoading}
        noOptionsMessage={t(products.isError ? "productsFailed" : "noProducts")}
        options={products.data?.map(({ id, name }) => ({ value: id, label: name })) ?? []}
      />
      <AmountWithCurrencyField name="amount" required currencyField={{ name: "currency" }} />
      <RadioField
        name="pricing_model"
        label={t("charged")}
        options={[
          { value: "PER_UNIT", label: t("perUnit") },
          { value: "FLAT", label: t("flat") },
        ]}
      />
    </FormDialog>
  );
}

/** Invoices refer to a price, so its amount never changes: it is archived, and a new one is made. */
export function Prices({ brandId }: { brandId: string }) {
  const { t } = useTranslation("banking", { keyPrefix: "invoices" });
  // Without the permission the menu's single entry is false: the prices can be read but not
  // archived or restored.
  const mayManage = useMay("brand.moveMoney");
  const prices = usePrices(brandId);
  const toggle = useBrandWrite({
    brandId,
    // The target state is the reverse of the row's: an active price posts active as false, an
    // archived one posts true.
    write: ({ id, isActive }: NamedPrice, attempt) =>
      apiClient.post(billingPath(brandId, "prices", id, "update"), { active: !isActive }, attempt),
    refreshes: { queryKey: billingKeys.prices(brandId) },
    // This isActive belongs to the row as it was before the write, so true means that the price
    // has just been archived.
    success: (_, { isActive }) => t(isActive ? "prices.wasArchived" : "prices.wasRestored"),
    failure: t("prices.failed"),
  });
  const columns: DataTableColumn<NamedPrice>[] = [
    {
      key: "product",
      title: t("prices.product"),
      render: ({ productName }) => <b className="tw:font-medium">{productName}</b>,
    },
    { key: "model", title: t("prices.charged"), render: ({ isFlat }) => t(isFlat ? "prices.flat" : "prices.perUnit") },
    {
      key: "amount",
      title: t("line.amount"),
      align: "right",
      isMobileSummary: true,
      render: ({ amount }) => formatBankingMoney(amount),
    },
    {
      key: "status",
      title: t("column.status"),
      isMobileSummary: true,
      render: ({ isActive }) =>
        isActive ? <Badge text={t("prices.active")} variant="success" /> : <Badge text={t("prices.archived")} />,
    },
  ];
  return (
    <LoadState
      of={prices}
      empty={<EmptyState iconName="receipt" title={t("prices.emptyTitle")} description={t("prices.emptyBody")} />}
    >
      {(all) => (
        <DataTable
          aria-label={t("tabs.prices")}
          columns={columns}
          data={all}
          getRowId={({ id }) => id}
          isPaginationEnabled
          rowMenu={(price) => [
            mayManage && {
              label: t(price.isActive ? "prices.archive" : "prices.restore"),
              onClick: () => toggle.start(price),
            },
          ]}
        />
      )}
    </LoadState>
  );
}
