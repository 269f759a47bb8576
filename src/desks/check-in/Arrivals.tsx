/*
 * Turns a check-in summary into headline figures, a chart of arrivals over time and, on request, a
 * breakdown by ticket type, zone, scanner and refusal. The whole summary is passed down and each
 * part derives its own figures from it, without fetching any. The headline figures change meaning
 * once the event has ended: those still to come become no-shows. The charts are left out while
 * there is no trace of a scan.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { SeriesChart } from "@/kit/charts/SeriesChart";
import { StatStrip } from "@/kit/display/StatStrip";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Card } from "@/kit/layout/Card";
import { refusedScansWalkthrough } from "@/kit/walkthrough/definitions/desks";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { RefusedScanBarList } from "./RefusedScanBarList";
import { wallTimeOf } from "./check-in-figures";
import type { CheckInSummary } from "./check-in-service";

type Props = { summary: CheckInSummary };
type Resolution = keyof CheckInSummary["series"];

/**
 * Sets the order of the switch. The type checks the names but not that the list is complete, so a
 * new series in the summary has to be added here by hand.
 */
const RESOLUTIONS: Resolution[] = ["fifteenMinutes", "hourly", "daily"];

export function Arrivals({ summary }: Props) {
  const { t } = useTranslation("events", { keyPrefix: "checkin.arrivals" });
  const format = useFormat();
  const { sold, checkedIn, notArrived, noShowRate, eventEnded, byScanner, refusedScans } = summary;
  // Members and season ticket holders come in by passes, which aren't among the tickets.
  const hasScans = checkedIn > 0 || byScanner.length > 0 || refusedScans.length > 0;
  const aside = (words: string) => (
    <span className="tw:text-sm tw:font-normal tw:tracking-normal tw:text-ink-soft">{words}</span>
  );
  // Whoever came in stays counted once their ticket is refunded, which then isn't among the valid ones.
  const all = Math.max(sold, checkedIn + notArrived);
  // With 100 sold, 60 checked in and 45 not arrived, the total is the larger of 100 and 105, so
  // this reads 60 of 105. Using the sold figure alone could show more arrivals than tickets.
  const arrived = (
    <>
      {format.number(checkedIn)} {aside(t("ofSold", { sold: format.number(all) }))}
    </>
  );
  // Where nobody was scanned, nobody knows who came.
  const isUnknown = eventEnded && !checkedIn;
  // The summary holds a fraction, so 0.08 becomes 8. A missing rate and a rate of 0 pass through
  // unchanged, which keeps "not known" apart from "nobody stayed away".
  const rate = isUnknown ? null : noShowRate && noShowRate * 100;
  const noShows = eventEnded ? format.percent(rate) : <>— {aside(t("noShowAfterEnd"))}</>;
  return (
    <>
      <StatStrip
        ariaLabel={t("title")}
        items={[
          { key: "in", label: t("checkedIn"), value: arrived },
          {
            key: "waiting",
            label: t(eventEnded ? "noShows" : "notArrived"),
            value: format.number(isUnknown ? null : notArrived),
          },
          { key: "noShow", label: t("noShowRate"), value: noShows },
        ]}
      />
      {hasScans && <ArrivalCharts summary={summary} />}
    </>
  );
}

/** Labels a point of a series; the weekday tells the days of a longer event apart. */
function useTimeLabel({ series }: CheckInSummary) {
  const format = useFormat();
  // With two or more days, 09:00 would be ambiguous and gets its weekday; on a single day the
  // option stays undefined and only the time is shown.
  const weekday = series.daily.length > 1 ? "short" : undefined;
  return (at: string) => format.venueTime(wallTimeOf(at), { weekday, hour: "numeric", minute: "2-digit" });
}

/**
 * Holds the chosen resolution and whether the breakdown is open. The breakdown is mounted only
 * when opened, so its tables and walkthrough wait until then.
 */
function ArrivalCharts({ summary }: Props) {
  const { t } = useTranslation("events", { keyPrefix: "checkin.arrivals" });
  const format = useFormat();
  const timeLabel = useTimeLabel(summary);
  const [chosen, setChosen] = useState<Resolution>();
  const [showsMore, setShowsMore] = useState(false);
  // Until somebody picks a resolution, it follows the data: 12 hourly points still show quarters
  // of an hour, 13 switch to hours. Days are shown only when chosen. Since the default is not
  // stored, it can change as the summary grows, but a choice stays.
  const resolution = chosen ?? (summary.series.hourly.length > 12 ? "hourly" : "fifteenMinutes");
  const title = t(`curve_${resolution}`);
  return (
    <>
      <Card title={title} subtitle={t("explainer")} contentClassName="tw:flex tw:flex-col tw:gap-4">
        <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
          <SegmentedSwitch
            size="small"
            ariaLabel={t("time")}
            options={RESOLUTIONS.map((value) => ({ value, label: t(`resolution.${value}`) }))}
            value={resolution}
            onChange={setChosen}
          />
          <Button variant="tertiary" size="sm" aria-expanded={showsMore} onClick={() => setShowsMore(!showsMore)}>
            {t(showsMore ? "hideBreakdown" : "showBreakdown")}
          </Button>
        </div>
        <SeriesChart
          kind="bar"
          height={200}
          data={summary.series[resolution]}
          xKey="at"
          series={[{ key: "count", name: t("title") }]}
          formatLabel={resolution === "daily" ? (at) => format.venueDay(wallTimeOf(at)) : timeLabel}
          ariaLabel={title}
        />
      </Card>
      {showsMore && <Breakdown summary={summary} />}
    </>
  );
}

function Breakdown({ summary }: Props) {
  const { t } = useTranslation("events", { keyPrefix: "checkin.arrivals" });
  const { t: eventT } = useTranslation("events");
  const format = useFormat();
  const timeLabel = useTimeLabel(summary);
  const event = useOpenEvent();
  const mayEdit = useMay("event.manage");
  const { byZone, byScanner, byTicketType, refusedScans, eventEnded } = summary;
  // The hint about scan rules needs all three: the event is still running, its rules are missing
  // or empty, and at least one person was refused as already checked in. The link to the rules
  // additionally needs the right to manage the event.
  const lacksRule =
    !eventEnded &&
    !event.eventRules?.ticket_scan_rules?.length &&
    refusedScans.some(({ reason }) => reason === "already_checked_in");
  useWalkthrough(refusedScansWalkthrough, { enabled: refusedScans.length > 0 });
  // Collects the hours of all zones once each, since a zone may lack an hour that another has. The
  // sort compares text, which follows time as long as the moments share one fixed format.
  const hours = [...new Set(byZone.flatMap(({ hourly }) => hourly.map(({ at }) => at)))].toSorted();
  // Builds one row per hour with a column per zone. If zone 0 has 5 at nine and 3 at ten, and zone
  // 1 only 4 at ten, the rows hold 5 and 0, then 3 and 4. The zero gives each line a point at
  // every hour.
  const zonesByHour = hours.map((at): Record<string, string | number> => {
    // Columns are named by the zone's position, so zones with equal or blank names stay apart. The
    // chart's series below use the same positions as text, so both must go through byZone in the
    // same order.
    const counts = byZone.map(({ hourly }, zone) => [zone, hourly.find((point) => point.at === at)?.count ?? 0]);
    return { at, ...Object.fromEntries(counts) };
  });
  // Refusals are keyed by reason and zone together, because the same reason can occur in several
  // zones. A reason without a translation is shown as it came. A scanner's span of times is left
  // out when there is no first scan.
  return (
    <div className="tw:grid tw:grid-cols-1 tw:gap-4 tw:xl:grid-cols-2">
      <Card title={t("ticketTypesTitle")} subtitle={t("ticketTypesExplainer")}>
        <SeriesChart
          kind="bar"
          isStacked
          height={220}
          xAxisInterval={0}
          data={byTicketType.map((type) => ({ ...type, name: type.name || t("untitledTicketType") }))}
          xKey="name"
          series={[
            { key: "paid", name: t("paid") },
            { key: "guest", name: t("guest") },
          ]}
          ariaLabel={t("ticketTypesTitle")}
        />
      </Card>
      <Card title={t("zonesTitle")} subtitle={t("zonesExplainer")}>
        <SeriesChart
          height={220}
          data={zonesByHour}
          xKey="at"
          series={byZone.map(({ zone, count }, place) => ({
            key: String(place),
            name: t("zoneLegend", { zone: zone || "—", scans: format.number(count) }),
          }))}
          formatLabel={timeLabel}
          ariaLabel={t("zonesTitle")}
        />
      </Card>
      <RefusedScanBarList
        title={t("scannersTitle")}
        subtitle={t("scannersExplainer")}
        rows={byScanner.map(({ username, count, firstAt, lastAt }) => ({
          key: username,
          label: username || "—",
          sub: firstAt && `${timeLabel(firstAt)} – ${timeLabel(lastAt)}`,
          count,
        }))}
      />
      {refusedScans.length > 0 && (
        <RefusedScanBarList
          data-walkthrough={refusedScansWalkthrough.anchors.list}
          title={t("refusedTitle")}
          subtitle={t("refusedExplainer")}
          rows={refusedScans.map(({ reason, zone, count }) => ({
            key: `${reason} ${zone}`,
            label: t(`refusals.${reason}`, { defaultValue: reason }),
            sub: zone,
            count,
          }))}
        >
          {lacksRule && (
            <p className="tw:mt-4 tw:text-sm tw:text-ink-soft">
              {t("comeInAgain")}{" "}
              {mayEdit && (
                <Link className="tw:link" to={`/event/${event.id}/details#scroll-to-rules`}>
                  {eventT("entryRules.title")}
                </Link>
              )}
            </p>
          )}
        </RefusedScanBarList>
      )}
    </div>
  );
}
