/*
 * Shows promo code sales to whoever opens a link carrying a `token` query parameter. The token
 * goes from the address into a public list query, and its outcome decides between a notice, a
 * loading panel and the table.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { PromoCodeSalesRow } from "@/analytics/performance-service";
import { PromoCodeSalesTable } from "@/analytics/PromoCodeSalesTable";
import { listQuery } from "@/kernel/cache/queries";
import { PageNotice } from "@/kernel/frame/PageNotice";
import { SharedPage } from "@/kernel/frame/SharedPage";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { LoadingPanel } from "@/kit/status/LoadingPanel";

const salesQuery = (token: string) =>
  listQuery({ path: "get-promo-codes-breakdown/", params: { token }, of: PromoCodeSalesRow, isPublic: true });

export function PromoCodeSalesPage() {
  const { t } = useTranslation("marketing", { keyPrefix: "promo" });
  // `?token=` and no parameter at all both end as an empty string, which counts as no token.
  const token = useSearchParams()[0].get("token") ?? "";
  // Without a token the query stays disabled and the notice shows instead. `gcTime: 0` drops the
  // rows from the cache once the page unmounts.
  const { data, isError } = useQuery({ ...salesQuery(token), enabled: !!token, gcTime: 0 });

  return (
    <SharedPage>
      {!token || isError ? (
        <PageNotice iconName="link" title={t(token ? "invalidToken" : "noToken")}>
          {t("askForLink")}
        </PageNotice>
      ) : (
        <DashboardSectionShell title={t("title")} subtitle={!data && t("loadingSales")}>
          {data ? <PromoCodeSalesTable data={data} currency={data[0]?.currency ?? ""} hideGross /> : <LoadingPanel />}
        </DashboardSectionShell>
      )}
    </SharedPage>
  );
}
