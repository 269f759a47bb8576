import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { PromoCodeSalesRow } from "@/analytics/performance-service";
import { PromoCodeSalesTable } from "@/analytics/PromoCodeSalesTable";
import { listQuery } from "@/kernel/cache/queries";
import { HomeLink } from "@/kernel/frame/HomeLink";
import { PageNotice } from "@/kernel/frame/PageNotice";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { LoadingPanel } from "@/kit/status/LoadingPanel";

const salesQuery = (token: string) =>
  listQuery({ path: "get-promo-codes-breakdown/", params: { token }, of: PromoCodeSalesRow, isPublic: true });

export function PromoCodeSalesPage() {
  const { t } = useTranslation("marketing", { keyPrefix: "promo" });
  const token = useSearchParams()[0].get("token") ?? "";
  const { data, isError } = useQuery({ ...salesQuery(token), enabled: !!token, gcTime: 0 });

  return (
    <div className="tw:mx-auto tw:flex tw:w-full tw:max-w-[1120px] tw:flex-col tw:gap-6 tw:px-4 tw:py-6 tw:md:px-8">
      <header className="tw:flex">
        <HomeLink />
      </header>
      <main>
        {!token || isError ? (
          <PageNotice iconName="link" title={t(token ? "invalidToken" : "noToken")}>
            {t("askForLink")}
          </PageNotice>
        ) : (
          <DashboardSectionShell title={t("title")} subtitle={!data && t("loadingSales")}>
            {data ? <PromoCodeSalesTable data={data} currency={data[0]?.currency ?? ""} hideGross /> : <LoadingPanel />}
          </DashboardSectionShell>
        )}
      </main>
    </div>
  );
}
