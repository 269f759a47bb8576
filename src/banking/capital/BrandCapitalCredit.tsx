/*
 * Shows a lender's application inside the brand's banking pages. The outer component checks the
 * permission to move money and the brand's country, and mounts the inner one only if both fit, so
 * no session is requested for anybody else. The inner one asks the server for a session address
 * and frames it, or shows loading, or a failure with a retry.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { isPassingFailure } from "@/kernel/api/failures";
import { readAnswer, record, text } from "@/kernel/api/record";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { holdsSecret } from "@/kernel/cache/query-options";
import { appConfig } from "@/kernel/config";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { sentences } from "@/kit/values/sentences";
import { toOwnPath, toWebAddress } from "@/kit/values/web-address";
import { bankingKey } from "../banking-keys";
import { BankingRouteFrame } from "../account/BankingRouteFrame";
import { bankCountryCode } from "../currencies";

const sessionKey = bankingKey("capital", "credit-session");

/** The lender's page for this brand; null where the address can't be trusted. */
async function openSession(brandId: string): Promise<string | null> {
  const { url } = readAnswer(record({ url: text }), await apiClient.post(`brand/${brandId}/capital/session`, {}));
  // An address that is a path on the own site is resolved against the API's base. That base may
  // itself be relative, so it is first resolved against the page, as URL needs an absolute base
  // and throws without one.
  return toWebAddress(toOwnPath(url) ? new URL(url, new URL(appConfig.API_BASE, location.href)).href : url);
}

export function BrandCapitalCredit() {
  const { t } = useTranslation("brands", { keyPrefix: "capitalCredit" });
  const brand = useOpenBrand();
  const mayApply = useMay("brand.moveMoney");
  const isInUs = bankCountryCode(brand.countryCode || brand.country) === "US";
  return (
    <BankingRouteFrame>
      <DashboardSectionShell title={t("title")}>
        {!mayApply && <EmptyState iconName="warning" title={t("accessDeniedHeader")} description={t("accessDenied")} />}
        {mayApply && (isInUs ? <Lender brandId={brand.id} /> : <EmptyState iconName="money" title={t("usOnly")} />)}
      </DashboardSectionShell>
    </BankingRouteFrame>
  );
}

function Lender({ brandId }: { brandId: string }) {
  const { t } = useTranslation("brands", { keyPrefix: "capitalCredit" });
  const session = useQuery({
    ...holdsSecret,
    queryKey: sessionKey(brandId),
    queryFn: () => openSession(brandId),
    // Another address would start the application afresh.
    staleTime: "static",
  });
  // Checked before the fetching state, so that a frame already open isn't replaced by the loading
  // panel and the applicant's entries lost.
  if (session.data)
    return (
      <iframe
        title={t("title")}
        src={session.data}
        sandbox="allow-forms allow-popups allow-popups-to-escape-sandbox allow-same-origin allow-scripts"
        className="tw:h-[70vh] tw:min-h-120 tw:w-full tw:rounded-control tw:border tw:border-line"
      />
    );
  // Fetching counts too: on a retry the query is no longer pending, and the old failure would
  // otherwise stay on screen.
  if (session.isFetching || session.isPending) return <LoadingPanel label={t("loading")} />;
  // A null address is no query error, so it skips both of these texts and gets
  // "initServiceFailed".
  const failed = isPassingFailure(session.error) ? "loadServiceFailed" : "fetchTokenFailed";
  return (
    <EmptyState
      role="alert"
      iconName="warning"
      title={sentences(t("errorPrefix"), t(session.isError ? failed : "initServiceFailed"))}
      actions={
        <Button variant="tertiary" onClick={() => void session.refetch()}>
          {t("retry")}
        </Button>
      }
    />
  );
}
