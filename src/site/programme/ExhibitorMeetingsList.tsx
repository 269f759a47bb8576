/*
 * Shows each exhibitor that can be met with its booked and waiting meetings and a badge for
 * whether it takes more. It only reads its props and changes nothing.
 */
import { Badge } from "@/kit/badges/Badge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Card } from "@/kit/layout/Card";
import { useNetworkingLabels } from "../useNetworkingLabels";
import type { MeetingExhibitor } from "./networking";

/** Which exhibitors can be met, and how many ask for it. They set it up on their own pages. */
export function ExhibitorMeetingsList({ exhibitors }: { exhibitors: MeetingExhibitor[] }) {
  const { t, countLabel } = useNetworkingLabels();
  // Conditions that don't hold leave a falsy entry instead of a text, and `RecordRow` receives the
  // list with those in it. An exhibitor without a booth, with 2 own times and no event times, gets
  // the notes for own times and for meetings at once; the latter is there for everyone.
  const notesOf = ({ booth, ownTimes, usesEventTimes, meetingsAtOnce }: MeetingExhibitor) => [
    booth && t("exhibitors.booth", { booth }),
    ownTimes > 0 && t("exhibitors.ownTimes", { count: ownTimes, formatted: countLabel(ownTimes) }),
    usesEventTimes && t("exhibitors.usesEventTimes"),
    t("exhibitors.atOnce", { count: meetingsAtOnce }),
  ];
  return (
    <Card title={t("exhibitors.title")} subtitle={t("exhibitors.body")} data-walkthrough="em-networking-exhibitors">
      {exhibitors.length ? (
        <RecordList>
          {exhibitors.map((exhibitor) => (
            <RecordRow key={exhibitor.exhibitorId} title={exhibitor.name} notes={notesOf(exhibitor)}>
              {t("exhibitors.counts", {
                booked: countLabel(exhibitor.booked),
                waiting: countLabel(exhibitor.waiting),
              })}
              <Badge
                size="small"
                variant={exhibitor.taking ? "success" : "silver"}
                text={t(exhibitor.taking ? "exhibitors.taking" : "exhibitors.notTaking")}
              />
            </RecordRow>
          ))}
        </RecordList>
      ) : (
        <p className="tw:text-ink-soft">{t("exhibitors.empty")}</p>
      )}
    </Card>
  );
}
