/*
 * Lists a brand's products and holds the dialog that creates or edits one. ProductModal works in
 * two modes, decided by whether it gets a product: this picks the path, the texts, the draft
 * handling and the way the answer is read. The table opens it for editing, while InvoicesPage
 * opens it for creation and passes onCreate, so that a price dialog can follow. A save refreshes
 * the brand's product key, which usePrices also reads for its product names.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer, readSaved } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { KeptInMemory } from "@/kernel/form/KeptInMemory";
import { useMay } from "@/kernel/roles/useMay";
import { TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { billingKeys, billingPath, Product, productsQuery, useProducts } from "./billing";
import { fetchForSave } from "../requests/banking-reads";
import { textsBodyOf } from "./invoice-rules";
import { useBrandWrite } from "../requests/useBrandWrite";

interface ModalProps {
  brandId: string;
  /** The one that is edited. */
  product?: Product;
  /**
   * Gets the product as read from the bank's answer, with the id that a price needs. InvoicesPage
   * uses it to open the price dialog; the editing use below leaves it out.
   */
  onCreate?: (product: Product) => void;
  onClose: () => void;
}

export function ProductModal({ brandId, product, onCreate, onClose }: ModalProps) {
  const { t } = useTranslation("banking", { keyPrefix: "invoices.createProduct" });
  const initialValues = {
    name: product?.name ?? "",
    description: product?.description ?? "",
    unit: product?.unit ?? "",
  };
  // A new product posts to the collection itself, an existing one to its id followed by update.
  const path = billingPath(brandId, "products", ...(product ? [product.id, "update"] : []));
  const save = useBrandWrite({
    brandId,
    async write({ values, saved }: Record<"values" | "saved", typeof initialValues>, attempt) {
      // An edit also passes the saved values to compare with, so unchanged texts can be left out
      // of the body. A new product has no such base.
      const body = textsBodyOf(values, product && saved);
      // An edit that changes nothing sends no request and hands back the product it was opened
      // with.
      if (product && !Object.keys(body).length) return product;
      const answer = await apiClient.post(path, body, attempt);
      return product ? readSaved(Product, answer, product) : readAnswer(Product, answer);
    },
    refreshes: { queryKey: billingKeys.products(brandId) },
    success: t(product ? "saved" : "created"),
    failure: t(product ? "saveFailed" : "validation.createFailed"),
  });
  // An edit keeps its draft under the product's id, so drafts of two products don't mix. No query
  // reads a single product, so now fetches the whole list and picks this one by id, giving
  // undefined if it is no longer there.
  return (
    <FormDialog
      size="md"
      title={t(product ? "editTitle" : "modalTitle")}
      submitLabel={product ? undefined : t("buttonCreate")}
      draftPlace={product && `product/${product.id}`}
      initialValues={initialValues}
      now={product && (async () => (await fetchForSave(productsQuery(brandId))).find(({ id }) => id === product.id))}
      onSubmit={async (values, { saved }) => {
        // The product is handed on after the save has resolved. If the save throws, onCreate isn't
        // reached and no price dialog follows.
        const answer = await save({ values, saved });
        onCreate?.(answer);
      }}
      onClose={onClose}
    >
      {({ isSubmitting: disabled }) => (
        <>
          <KeptInMemory hasDraft name={`product:${product?.id}`} />
          <TextField
            name="name"
            label={t("labelName")}
            placeholder={t("placeholderName")}
            required={t("validation.nameRequired")}
            disabled={disabled}
            isFirst
          />
          <TextAreaField
            name="description"
            label={t("labelDescription")}
            placeholder={t("placeholderDescription")}
            disabled={disabled}
          />
          <TextField name="unit" label={t("labelUnit")} placeholder={t("placeholderUnit")} disabled={disabled} />
        </>
      )}
    </FormDialog>
  );
}

export function Products({ brandId, onAddPrice }: { brandId: string; onAddPrice: (product: Product) => void }) {
  const { t } = useTranslation("banking", { keyPrefix: "invoices" });
  // Guards three ways in: the row click and both menu entries. Without it the table is read-only.
  const mayManage = useMay("brand.moveMoney");
  const products = useProducts(brandId);
  // The product whose dialog is open. Setting it to undefined unmounts the dialog, so the next
  // product starts with its own initial values.
  const [edited, setEdited] = useState<Product>();
  const columns: DataTableColumn<Product>[] = [
    {
      key: "name",
      title: t("createProduct.labelName"),
      render: ({ name }) => <b className="tw:font-medium">{name}</b>,
    },
    {
      key: "description",
      title: t("createProduct.labelDescription"),
      width: "minmax(200px, 2fr)",
      // The || operator makes an empty text show the dash as well as a missing one.
      render: ({ description }) => description || "—",
    },
    { key: "unit", title: t("createProduct.labelUnit"), isMobileSummary: true, render: ({ unit }) => unit || "—" },
  ];
  return (
    <>
      <LoadState
        of={products}
        empty={<EmptyState iconName="receipt" title={t("products.emptyTitle")} description={t("products.emptyBody")} />}
      >
        {(all) => (
          <DataTable
            aria-label={t("tabs.products")}
            columns={columns}
            data={all}
            getRowId={({ id }) => id}
            isPaginationEnabled
            onRowClick={mayManage ? setEdited : undefined}
            rowMenu={(product) => [
              mayManage && { label: t("createProduct.editTitle"), onClick: () => setEdited(product) },
              mayManage && { label: t("prices.create"), onClick: () => onAddPrice(product) },
            ]}
          />
        )}
      </LoadState>
      {edited && <ProductModal brandId={brandId} product={edited} onClose={() => setEdited(undefined)} />}
    </>
  );
}
