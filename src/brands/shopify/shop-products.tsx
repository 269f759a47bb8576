/*
 * Shows a shop's products in two places: the list of those offered, each with a delete button, and
 * a dialog with a checkbox for each product of the shop. Both draw their rows through `Products`,
 * which leaves the control at the end of a row to its caller. Both save through the same `update`,
 * which takes the complete list of ids and not a single change, along with the list it started
 * from.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import type { Write } from "@/kernel/form/useWrite";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { Icon } from "@/kit/icons/Icon";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";
import { EmptyState } from "@/kit/status/EmptyState";
import { toSafeAddress } from "@/kit/values/web-address";
import type { ShopifyInfo, ShopProduct } from "./shopify";

interface ProductsProps {
  products: ShopProduct[];
  /**
   * Called once for each row to render its control.
   */
  action: (product: ShopProduct) => ReactNode;
}

function Products({ products, action }: ProductsProps) {
  const format = useFormat();
  // The currency is needed to turn the decimal text into minor units. Without one the price is
  // shown as it came, and an empty price stays empty.
  const priceOf = ({ price, currency }: ShopProduct) =>
    price && currency ? format.money(decimalToMinor(price, currency), currency) : price;
  return (
    <ul className="tw:divide-y tw:divide-line tw:rounded-control tw:border tw:border-line">
      {products.map((product) => (
        <li key={product.id} className="tw:px-3 tw:py-2">
          <fieldset aria-label={product.title} className="tw:flex tw:min-w-0 tw:items-center tw:gap-3">
            <InlineAvatar
              name={product.title}
              imageUrl={toSafeAddress(product.imageUrl)}
              size={40}
              shape="rounded"
              tone="ghost"
              ariaHidden
            >
              <Icon name="basket" />
            </InlineAvatar>
            <div className="tw:min-w-0 tw:grow">
              <p className="tw:font-medium tw:wrap-anywhere">{product.title}</p>
              <p className="tw:text-sm tw:text-ink-soft">{priceOf(product)}</p>
            </div>
            <div className="tw:shrink-0">{action(product)}</div>
          </fieldset>
        </li>
      ))}
    </ul>
  );
}

interface ShopProps {
  shop: ShopifyInfo;
  /** Saves the ids of all products that are offered. */
  update: Write<Record<"values" | "saved", string[]>, unknown>;
}

export function ShopifyProductList({ shop: { allProducts, addedIds }, update }: ShopProps) {
  const { t } = useTranslation("marketing");
  // Keeps the order of the shop's products, not that of the ids. With products 1, 2, 3 and added
  // ids 3, 1, 9, the list shows 1 and 3.
  const offered = allProducts.filter(({ id }) => addedIds.includes(id));
  if (!offered.length)
    return <EmptyState iconName="basket" title={t("shopify.noProducts")} description={t("shopify.noProductsHint")} />;
  // Deleting filters `addedIds` rather than the visible rows, so in that example deleting 1 saves
  // 3 and 9. All buttons are disabled during a write: a second list made from the same `addedIds`
  // would bring back the product just removed. Only the button whose id the pending list lacks
  // shows as loading; with nothing pending the comparison is with undefined, so none does.
  return (
    <Products
      products={offered}
      action={({ id }) => (
        <Button
          variant="tertiary"
          size="xs"
          data-confirms
          disabled={update.isPending}
          isLoading={update.pendingInput?.values.includes(id) === false}
          onClick={() => update.start({ values: addedIds.filter((each) => each !== id), saved: addedIds })}
        >
          {t("common:delete")}
        </Button>
      )}
    />
  );
}

/**
 * Ticking changes only the form's `ids`, and one write on submit sends them all. `saved.ids` goes
 * along as the list that the edit is based on. A newly ticked id is added at the end, and
 * unticking filters it out.
 */
export function ShopifyAddProductsDialog({ shop, update, onClose }: ShopProps & { onClose: () => void }) {
  const { t } = useTranslation("marketing", { keyPrefix: "shopify" });
  return (
    <FormDialog
      title={t("addNewProducts")}
      draftName={false}
      initialValues={{ ids: shop.addedIds }}
      onSubmit={({ ids }, { saved }) => update({ values: ids, saved: saved.ids })}
      onClose={onClose}
    >
      {({ values: { ids }, patch }) => (
        <Products
          products={shop.allProducts}
          action={({ id }) => (
            <TwCheckbox
              id={`a_p${id}`}
              label={t("addProduct")}
              checked={ids.includes(id)}
              onChange={({ target }) => patch({ ids: target.checked ? [...ids, id] : ids.filter((one) => one !== id) })}
            />
          )}
        />
      )}
    </FormDialog>
  );
}
