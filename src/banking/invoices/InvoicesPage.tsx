/*
 * Shows the billing area of the open brand as four tabs: invoices, customers, products and prices.
 * One create button serves them, and the tab named in the address decides which dialog it opens.
 * Two results outlive that dialog: the id of a new invoice waits in a ref and a new product waits
 * in state, and what follows from them appears once the create request has ended. Permission to
 * move money gates both the button and the create dialog.
 */
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { vaultInvoicesWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useCreateRequest } from "../requests/useCreateRequest";
import type { Product } from "./billing";
import { BillingCustomerModal, BillingCustomers } from "./BillingCustomers";
import { CreateInvoiceModal } from "./invoice-dialogs";
import { InvoiceList } from "./InvoiceList";
import { InvoiceViewModal } from "./InvoiceViewModal";
import { CreatePriceModal, Prices } from "./Prices";
import { ProductModal, Products } from "./Products";

export function InvoicesPage() {
  const { t } = useTranslation("banking");
  const brandId = useOpenBrand().id;
  const mayManage = useMay("brand.moveMoney");
  const [address] = useSearchParams();
  const [isCreating, setCreating] = useCreateRequest();
  const { id: shownId, open, close } = useOpenRecord("invoice");
  // Set from a product's row menu and after a product is created. In the second case the create
  // dialog may still be up, so the price dialog below also waits for isCreating to be false.
  const [priced, setPriced] = useState<Product>();
  const onClose = () => setCreating(false);
  // A ref, since storing the id needs no render of its own: the effect below reads it when
  // isCreating turns false.
  const createdId = useRef<string>(undefined);
  // An effect event sees the current open without making it a dependency, so a new open function
  // doesn't run the effect again. Clearing the ref keeps a later, cancelled dialog from opening
  // the same invoice a second time. On mount the ref is empty and nothing opens.
  const openCreated = useEffectEvent(() => {
    if (createdId.current) open(createdId.current);
    createdId.current = undefined;
  });
  // The new invoice opens once its dialog has left the address.
  useEffect(() => {
    if (!isCreating) openCreated();
  }, [isCreating]);
  useWalkthrough(vaultInvoicesWalkthrough, { enabled: !isCreating && !shownId });

  const tabs = [
    {
      value: "invoices",
      label: t("invoices.tabs.invoices"),
      content: <InvoiceList brandId={brandId} onOpen={open} />,
      createLabel: t("invoices.createModal.title"),
      createDialog: <CreateInvoiceModal onCreate={(id) => (createdId.current = id)} onClose={onClose} />,
    },
    {
      value: "customers",
      label: t("billingCustomers.tableTitle"),
      content: <BillingCustomers brandId={brandId} />,
      createLabel: t("billingCustomers.buttonNew"),
      createDialog: <BillingCustomerModal brandId={brandId} onClose={onClose} />,
    },
    {
      value: "products",
      label: t("invoices.tabs.products"),
      content: <Products brandId={brandId} onAddPrice={setPriced} />,
      createLabel: t("invoices.createProduct.modalTitle"),
      // A product is of no use on an invoice until it has a price.
      createDialog: <ProductModal brandId={brandId} onCreate={setPriced} onClose={onClose} />,
    },
    {
      value: "prices",
      label: t("invoices.tabs.prices"),
      content: <Prices brandId={brandId} />,
      createLabel: t("invoices.prices.create"),
      createDialog: <CreatePriceModal onClose={onClose} />,
    },
  ];
  // With tab=prices in the address this gives the price dialog; a missing or unknown tab falls
  // back to the first entry, invoices.
  const { createLabel, createDialog } = tabs.find(({ value }) => value === address.get("tab")) ?? tabs[0]!;

  return (
    <DashboardSectionShell
      title={t("wrapper.invoices.pageTitle")}
      documentTitle={t("documentTitle.invoices")}
      subtitle={t("invoices.subtitle")}
      tabs={tabs}
      tabsWalkthroughId={vaultInvoicesWalkthrough.anchors.tabs}
      actions={
        mayManage && (
          <Button startIcon={<Icon name="plus" />} onClick={() => setCreating(true)}>
            {createLabel}
          </Button>
        )
      }
    >
      {isCreating && mayManage && createDialog}
      {!isCreating && priced && <CreatePriceModal productId={priced.id} onClose={() => setPriced(undefined)} />}
      {!isCreating && shownId && <InvoiceViewModal brandId={brandId} id={shownId} onClose={close} />}
    </DashboardSectionShell>
  );
}
