/*
 * Turns an account id in the address into a redirect to the payments page of the brand that owns
 * it. The id is looked up through StripeConnectService, and the requested surface travels along in
 * the new address. An id of the wrong form isn't looked up and ends, like a failed lookup, in a
 * notice with a way home.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link, Navigate, useLocation } from "react-router";
import { failureStatus } from "@/kernel/api/failures";
import { PageNotice } from "@/kernel/frame/PageNotice";
import { Button } from "@/kit/actions/Button";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { StripeConnectService } from "./stripe-connect-service";
import { isStripeAccountId, stripeSurfaceFromPath } from "./stripe-links";

/** Where the links in Stripe's emails arrive: it finds the account's brand, and leads on to its payments page. */
export function StripeConnectEmailRedirect() {
  const { t } = useTranslation("brands", { keyPrefix: "paymentMethod.connectEmailRedirect" });
  const { pathname, search } = useLocation();
  const query = new URLSearchParams(search);
  const accountId = query.get("stripe_account_id") ?? "";
  // The path goes before the query parameter. If neither names a surface, the onward address has
  // none.
  const surface = stripeSurfaceFromPath(pathname) || query.get("surface");
  const account = useQuery({
    queryKey: ["stripe", "connect-redirect", accountId],
    queryFn: () => StripeConnectService.lookupConnectEmailAccount(accountId),
    enabled: isStripeAccountId(accountId),
  });

  if (account.data) {
    const { brandId, connectedAccountId } = account.data;
    // Uses the account id from the answer, not the one from the address.
    const onward = new URLSearchParams({ stripe_account_id: connectedAccountId, ...(surface && { surface }) });
    // Replaces the history entry, so that Back doesn't land here and redirect again.
    return <Navigate replace to={`/brand/${encodeURIComponent(brandId)}/payments?${onward}`} />;
  }
  // A query that isn't enabled is pending but not loading, so a malformed id passes this line and
  // reaches the "missing" notice.
  if (account.isLoading) return <LoadingBar title={<span className="tw:sr-only">{t("loading")}</span>} />;

  const failure = failureStatus(account.error) === 404 ? "notFound" : "failed";
  // The state is also the translation key: a 404 gives notFoundTitle and notFound, another error
  // failedTitle and failed, and no error at all missingTitle and missing.
  const state = account.isError ? failure : "missing";
  return (
    <PageNotice
      iconName="payments"
      title={t(`${state}Title`)}
      actions={
        <Button as={Link} to="/" variant="tertiary">
          {t("goHome")}
        </Button>
      }
    >
      {t(state)}
    </PageNotice>
  );
}
