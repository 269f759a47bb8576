/*
 * Gives the brand its pixel tag to copy and shows whether events from it have been heard. The tag
 * is built from the configuration and the brand's id alone, so it can be copied while the status
 * is still loading or has failed. The status below it tells the latest event overall and then host
 * by host.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { recordQuery } from "@/kernel/cache/queries";
import { appConfig } from "@/kernel/config";
import { useFormat } from "@/kernel/format/useFormat";
import { Clipboard } from "@/kit/actions/Clipboard";
import { statusColors, StatusDot } from "@/kit/badges/StatusDot";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { PixelStatus } from "../ads-records";
import { adsPath } from "../ads-service";

export function PlatformPixelCard({ brandId }: { brandId: string }) {
  const { t } = useTranslation("ads", { keyPrefix: "pixel" });
  const format = useFormat();
  const status = useQuery(recordQuery({ path: adsPath(brandId, "pixel-status"), of: PixelStatus }));
  // One string is both displayed and copied, so the two can't differ. React renders it as text
  // inside the code element, so the script isn't run on this page.
  const tag = `<script async src="${appConfig.API_CONSUMER}/resources/js/ks-pixel.js" data-ks-brand="${brandId}"></script>`;
  // Where the status isn't available, a note stands in for the dot and the hosts. Otherwise a
  // missing lastEventAt means that the pixel is still waiting, and a host without an event of its
  // own is listed by its bare name.
  return (
    <Card
      icon="credentials"
      title={t("title")}
      subtitle={t("subtitle")}
      data-walkthrough="ads-accounts-pixel"
      contentClassName="tw:flex tw:flex-col tw:gap-3"
    >
      <div className="tw:flex tw:items-center tw:gap-3 tw:rounded-card tw:bg-sunken tw:p-3">
        <code className="tw:min-w-0 tw:grow tw:text-sm tw:break-all">{tag}</code>
        <Clipboard text={tag} ariaLabel={t("copy")} tooltipText={t("copy")} copiedTooltipText={t("copied")} />
      </div>
      <LoadState of={status}>
        {({ available, lastEventAt, hosts }) =>
          available ? (
            <div className="tw:flex tw:items-baseline tw:gap-2.5">
              <StatusDot color={lastEventAt ? statusColors.healthy : statusColors.waiting} />
              <div className="tw:min-w-0">
                <p>{lastEventAt ? t("heard", { time: format.moment(lastEventAt) }) : t("waiting")}</p>
                {hosts.map(({ host, lastEventAt: heardAt }) => (
                  <p key={host} className="tw:text-sm tw:text-ink-soft">
                    {heardAt ? t("hostHeard", { host, time: format.moment(heardAt) }) : host}
                  </p>
                ))}
              </div>
            </div>
          ) : (
            <p className="tw:text-ink-soft">{t("verificationComingSoon")}</p>
          )
        }
      </LoadState>
    </Card>
  );
}
