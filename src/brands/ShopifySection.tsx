/*
 * Shows the Shopify shop of one owner inside a collapsible card: a connect form until the shop is
 * connected, then its products with sync and disconnect. The shop query decides which of the two
 * appears. The writes of the connected view name the shop's path as what to refresh, so their
 * result comes back through that same query. Arriving at "#shopify" opens the card and scrolls to
 * it.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { useTranslation } from "react-i18next";
import { useLocation, useNavigate } from "react-router";
import { queryClient } from "@/kernel/cache/query-client";
import { withEdits } from "@/kernel/form/form-values";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { LoadState } from "@/kit/status/LoadState";
import { brandEditAnchors } from "@/kit/walkthrough/definitions/brands";
import { ShopifyAddProductsDialog, ShopifyProductList } from "./shopify/shop-products";
import { disconnectShop, offerProducts, shopPath, shopQuery, syncProducts } from "./shopify/shopify";
import type { ShopifyInfo, ShopOwner } from "./shopify/shopify";
import { ShopifyConnectForm } from "./shopify/ShopifyConnectForm";

function ConnectedShop({ owner, shop }: { owner: ShopOwner; shop: ShopifyInfo }) {
  const { t } = useTranslation("marketing", { keyPrefix: "shopify" });
  const [isChoosing, setChoosing] = useState(false);
  // Shared by the three writes below; a write without it would leave the card showing the shop as
  // it was before.
  const refreshes = { path: shopPath(owner) };
  const update = useWrite({
    async write({ values, saved }: Record<"values" | "saved", string[]>) {
      // `staleTime: 0` makes this ask the server even when the shop is cached. The merge then gets
      // three lists: the ids offered now, those the edit began from and those it ended with.
      const { addedIds } = await queryClient.fetchQuery({ ...shopQuery(owner), staleTime: 0 });
      return offerProducts(owner, withEdits({ ids: addedIds }, { ids: saved }, { ids: values }).ids);
    },
    refreshes,
  });
  const sync = useWrite({ write: () => syncProducts(owner), refreshes, success: t("synced") });
  const disconnect = useWrite({
    write: () => disconnectShop(owner),
    refreshes,
    success: t("disconnected"),
    confirm: {
      title: t("disconnectTitle"),
      message: t("disconnectMessage"),
      confirmLabel: t("disconnectShopify"),
      tone: "danger",
    },
  });
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        {shop.allProducts.some(({ id }) => !shop.addedIds.includes(id)) && (
          <Button variant="tertiary" onClick={() => setChoosing(true)}>
            {t("addNewProducts")}
          </Button>
        )}
        <Button variant="tertiary" data-confirms isLoading={sync.isPending} onClick={() => sync.start()}>
          {t("syncProducts")}
        </Button>
        <Button variant="secondary" className="tw:sm:ml-auto" onClick={() => disconnect.start()}>
          {t("disconnectShopify")}
        </Button>
      </div>
      <ShopifyProductList shop={shop} update={update} />
      {isChoosing && <ShopifyAddProductsDialog shop={shop} update={update} onClose={() => setChoosing(false)} />}
      {disconnect.dialog}
    </div>
  );
}

/** Whether the page was opened at "#shopify", as it is after connecting. */
function useIsAimedAt(): boolean {
  const { hash, search } = useLocation();
  const navigate = useNavigate();
  // Kept from the first render, because the effect below takes the hash away. Read anew on each
  // render, it would turn false at once and `closed` would flip under the reader.
  const [isAimedAt] = useState(hash === "#shopify");
  useEffect(() => {
    if (hash !== "#shopify") return;
    // Drops the hash but keeps the search part, and replaces the history entry so that Back
    // doesn't return to "#shopify". The effect then runs again with an empty hash and stops at the
    // check above.
    void navigate({ search }, { replace: true, preventScrollReset: true });
    // Waits for the next frame before looking for the card, and does nothing if it isn't on the
    // page.
    requestAnimationFrame(() => document.getElementById("shopify")?.scrollIntoView({ block: "center" }));
  }, [hash, search, navigate]);
  return isAimedAt;
}

/** The shop of a brand, tour or event. It stands inside the details form, saves by itself, and needs "marketing" texts. */
export function ShopifySection(owner: ShopOwner) {
  const { t } = useTranslation("marketing", { keyPrefix: "shopify" });
  const shop = useQuery(shopQuery(owner));
  const isAimedAt = useIsAimedAt();
  return (
    <CollapsibleCard
      id="shopify"
      title={t("title")}
      icon="basket"
      status={shop.data?.connected && t("connectedTo", { shop: shop.data.shopUrl || t("title") })}
      closed={!isAimedAt}
      data-walkthrough={brandEditAnchors.shopify}
    >
      <LoadState of={shop}>
        {(info) =>
          info.connected ? <ConnectedShop owner={owner} shop={info} /> : <ShopifyConnectForm owner={owner} />
        }
      </LoadState>
    </CollapsibleCard>
  );
}
