/*
 * Finishes connecting a shop once the user returns from Shopify. The query's `state` is read into
 * an owner, a nonce and a way back; with a `code` beside it the connection is completed, at once
 * if this browser began the request and otherwise after a confirmation. Success leads back to the
 * owner's page, and everything else ends in an explanation with a link.
 */
import { useMutation } from "@tanstack/react-query";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { Link, useNavigate, useParams, useSearchParams } from "react-router";
import { failureMessage } from "@/kernel/api/failures";
import { refresh } from "@/kernel/cache/refresh";
import { Button } from "@/kit/actions/Button";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { showToast } from "@/kit/popups/toast";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { completeConnection, readState, shopPath } from "./shopify";

/** Where Shopify's consent page sends the user back. */
export function ShopifyRedirectPage() {
  const { t } = useTranslation("marketing", { keyPrefix: "shopify" });
  const navigate = useNavigate();
  const [query] = useSearchParams();
  const state = readState(useParams().type, query.get("state"));
  // Without a code nothing can be completed, but `state` is kept apart because it still gives the
  // link back.
  const granted = query.has("code") ? state : null;
  const connection = useMutation({
    async mutationFn({ owner, nonce, back }: NonNullable<typeof state>) {
      // The query is passed on whole. The nonce from the state comes last, so it wins over a query
      // parameter of the same name.
      await completeConnection(owner, { ...Object.fromEntries(query), nonce });
      // Awaited before navigating, so that the page the user returns to doesn't start from the
      // unconnected shop.
      await refresh({ path: shopPath(owner) });
      showToast(t("connected"));
      // Replaces this address in the history, as going back to it would bring up a used code.
      await navigate(back, { replace: true });
    },
  });

  // Somebody else's link could connect their store to this user's brand.
  const [isWanted, setWanted] = useState(!!state?.isBegunHere);
  // The code can be used once.
  const isSent = useRef(false);
  const complete = useEffectEvent(() => {
    // A ref is set at once and without rendering, so a repeated effect, as in React's strict mode,
    // finds it and sends nothing.
    if (!granted || isSent.current) return;
    connection.mutate(granted);
    isSent.current = true;
  });
  // Runs on arrival for a request begun here, or later when the button sets `isWanted`.
  useEffect(() => {
    if (isWanted) complete();
  }, [isWanted]);

  if (granted && !isWanted)
    return (
      <DashboardSectionShell title={t("connectToShopify")} width="focused">
        <EmptyState
          iconName="warning"
          title={t("confirmReturn", { shop: query.get("shop") })}
          description={t("confirmReturnHint")}
          actions={
            <>
              <Button data-confirms onClick={() => setWanted(true)}>
                {t("confirmReturnAction")}
              </Button>
              <Button as={Link} to={granted.back} replace variant="tertiary">
                {t("backToDetails")}
              </Button>
            </>
          }
        />
      </DashboardSectionShell>
    );

  // The order matters: an unreadable state comes first, then a failed completion, then what the
  // query says. A return with `error=access_denied` and a good state reads as declined.
  function problem(): string {
    if (!state) return t("invalidReturn");
    if (connection.isError) return failureMessage(connection.error, t("connectFailed"));
    return t(query.get("error") === "access_denied" ? "declined" : "connectFailed");
  }

  // A completed connection also keeps the loading panel until the navigation takes over.
  return (
    <DashboardSectionShell title={t("connectToShopify")} width="focused">
      {granted && !connection.isError ? (
        <LoadingPanel rows={2} />
      ) : (
        <EmptyState
          iconName="warning"
          title={t("notConnected")}
          description={problem()}
          actions={
            <Button as={Link} to={state?.back ?? "/brands"} replace>
              {t(state ? "backToDetails" : "backToBrands")}
            </Button>
          }
        />
      )}
    </DashboardSectionShell>
  );
}
