import { Badge } from "@/kit/badges/Badge";
import { Card } from "@/kit/layout/Card";
import { useNetworkingLabels } from "../useNetworkingLabels";
import type { MeetingExhibitor } from "./networking";

/** Which exhibitors can be met, and how many ask for it. They set it up on their own pages. */
export function ExhibitorMeetingsList({ exhibitors }: { exhibitors: MeetingExhibitor[] }) {
  const { t, countLabel } = useNetworkingLabels();
  const lineOf = ({ booth, ownTimes, usesEventTimes, meetingsAtOnce }: MeetingExhibitor) =>
    [
      booth && t("exhibitors.booth", { booth }),
      ownTimes > 0 && t("exhibitors.ownTimes", { count: ownTimes, formatted: countLabel(ownTimes) }),
      usesEventTimes && t("exhibitors.usesEventTimes"),
      t("exhibitors.atOnce", { count: meetingsAtOnce }),
    ]
      .filter(Boolean)
      .join(" · ");
  return (
    <Card title={t("exhibitors.title")} subtitle={t("exhibitors.body")} data-walkthrough="em-networking-exhibitors">
      {exhibitors.length ? (
        <ul className="tw:divide-y tw:divide-line">
          {exhibitors.map((exhibitor) => (
            <li
              key={exhibitor.exhibitorId}
              className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-x-4 tw:gap-y-1 tw:py-3"
            >
              <div className="tw:min-w-0 tw:wrap-anywhere">
                <span className="tw:mr-2 tw:font-medium">{exhibitor.name}</span>
                <Badge
                  size="small"
                  variant={exhibitor.taking ? "success" : "silver"}
                  text={t(exhibitor.taking ? "exhibitors.taking" : "exhibitors.notTaking")}
                />
                <p className="tw:text-sm tw:text-ink-soft">{lineOf(exhibitor)}</p>
              </div>
              <span className="tw:text-ink-soft">
                {t("exhibitors.counts", {
                  booked: countLabel(exhibitor.booked),
                  waiting: countLabel(exhibitor.waiting),
                })}
              </span>
            </li>
          ))}
        </ul>
      ) : (
        <p className="tw:text-ink-soft">{t("exhibitors.empty")}</p>
      )}
    </Card>
  );
}
