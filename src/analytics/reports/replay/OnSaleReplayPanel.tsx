/*
 * Replays how an event's tickets sold, bucket by bucket, or follows the sale live. The panel holds
 * the chosen ticket types and hands them to useOnSaleReplay, whose result carries the query, the
 * mode, the cursor and the playback. The panel settles refusals, loading and emptiness first, so
 * Replay gets only a payload with something to show. Slider, markers and play button act on the
 * playback, while the counters, bars and times are drawn from the hook's state.
 */
import { Pause, Play } from "lucide-react";
import { useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { seriesColor } from "@/kit/charts/chart-colors";
import { SeriesChart } from "@/kit/charts/SeriesChart";
import { StatCard } from "@/kit/display/StatCard";
import { RangeSlider } from "@/kit/inputs/RangeSlider";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Card } from "@/kit/layout/Card";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { RefreshFailedAlert } from "@/kit/status/RefreshingSection";
import { failureMessage } from "@/kernel/api/failures";
import { useFormat } from "@/kernel/format/useFormat";
import { useEventTablesQuery, useEventTicketsQuery } from "@/tickets/inventory-queries";
import { ticketLabel } from "@/tickets/slot-groups";
import { reportProblemOf } from "../../report-problem";
import { hasActivity, replayBars, type OnSaleReplayPayload } from "./on-sale-replay";
import { useOnSaleReplay, type ReplayMode } from "./useOnSaleReplay";

/**
 * The select finds the current speed by its value, so the playback's speed has to be one of these,
 * or none is shown as chosen.
 */
const SPEEDS = [60, 300, 1800, 7200, 43_200];
const DAY_AND_TIME = { day: "numeric", month: "short", hour: "2-digit", minute: "2-digit" } as const;

interface PanelProps {
  eventId: string;
  /** The venue's. */
  timeZone?: string;
}

export function OnSaleReplayPanel({ eventId, timeZone }: PanelProps) {
  const { t } = useTranslation("onSaleReplay");
  const format = useFormat();
  // Tickets and tables are offered in one list. A query without data yet adds nothing, so the list
  // may grow as the answers come in.
  const types = [useEventTicketsQuery(eventId).data, useEventTablesQuery(eventId).data]
    .flatMap((some) => some ?? [])
    .map((type) => ({ value: type.id, label: ticketLabel(type, format) }));
  // An empty choice stands for all ticket types.
  const [typeIds, setTypeIds] = useState<string[]>([]);
  const replay = useOnSaleReplay(eventId, typeIds);
  const { data: payload, error, refetch } = replay.query;
  const problem = reportProblemOf(error);

  function content() {
    // A refusal comes first, so it also hides a payload that is still held from an earlier
    // request.
    if (problem?.isRefusal) {
      const refusal = problem.kind === "role" ? "accessDenied" : "notAvailableYet";
      return <EmptyState iconName="statistics" title={t(`${refusal}Title`)} description={t(`${refusal}Body`)} />;
    }
    // After a failure without a payload nothing is drawn here, as the alert above already tells of
    // it. If there is a payload, it stays on show below that alert.
    if (!payload) return !problem && <LoadingPanel rows={6} />;
    if (!hasActivity(payload))
      return <EmptyState iconName="statistics" title={t("emptyTitle")} description={t("emptyBody")} />;
    return <Replay types={types} timeZone={timeZone} payload={payload} replay={replay} />;
  }

  // The select stands outside content(), so it remains when the chosen types have no activity.
  // Otherwise the user would be stuck on the empty state with no way to change the choice. With a
  // single type there is nothing to choose, and it is left out.
  return (
    <Card
      title={t("title")}
      subtitle={t("subtitle")}
      contentClassName="tw:flex tw:flex-col tw:gap-5"
      rightAction={
        <SegmentedSwitch<ReplayMode>
          ariaLabel={t("modeSwitchLabel")}
          options={[
            { value: "replay", label: t("modeReplay") },
            { value: "live", label: t("modeLive") },
          ]}
          value={replay.mode}
          onChange={replay.setMode}
        />
      }
    >
      {types.length > 1 && !problem?.isRefusal && (
        <Select
          isMulti
          isClearable
          className="tw:sm:max-w-md"
          ariaLabel={t("ticketTypesLabel")}
          placeholder={t("allTicketTypes")}
          isDropdownSearchable={types.length > 10}
          options={types}
          value={types.filter(({ value }) => typeIds.includes(value))}
          onChange={(chosen) => setTypeIds(chosen.map(({ value }) => value))}
        />
      )}
      {problem && !problem.isRefusal && (
        <RefreshFailedAlert message={failureMessage(error, t("loadError"))} onRetry={refetch} />
      )}
      {content()}
    </Card>
  );
}

/**
 * The payload is passed apart from replay because the panel has already made sure that it is
 * there, while replay.query.data may be undefined. The types serve only to name the markers.
 */
interface ReplayProps {
  types: { value: string; label: string }[];
  timeZone?: string;
  payload: OnSaleReplayPayload;
  replay: ReturnType<typeof useOnSaleReplay>;
}

function Replay({ types, timeZone, payload, replay }: ReplayProps) {
  const { t } = useTranslation("onSaleReplay");
  const format = useFormat();
  const { playback, cursor, totals, isLive, momentOf } = replay;
  // Each bar adds up all ticket types several times, so the bars are worked out again only when
  // the payload or the cursor changes.
  const bars = useMemo(() => replayBars(payload, cursor), [payload, cursor]);
  // The chart's labels, the slider's spoken value and the time beside the buttons all come from
  // here, so they agree on the time zone.
  const timeOf = (index: number) => format.moment(momentOf(index), { ...DAY_AND_TIME, timeZone });

  // A type that sold out in bucket 12 gets a marker at 12, and one with null gets none. Bucket 0
  // counts as sold out, hence the comparison with null. The name is looked up among the types, and
  // if it isn't there, the marker takes the text without a name.
  const markers = Object.entries(payload.ticketTypes).flatMap(([id, { soldOutBucket: value }]) => {
    const name = types.find((type) => type.value === id)?.label;
    return value === null
      ? []
      : [{ id, value, label: t(name ? "soldOutMarkerNamed" : "soldOutMarker", { ticketType: name ?? id }) }];
  });
  const speeds = SPEEDS.map((speed) => ({ value: speed, label: t("speedOption", { speed: format.number(speed) }) }));

  // Bars are keyed by the index of their first bucket, which the chart's label turns back into a
  // time. The slider runs over single buckets, so 240 of them give 0 to 239, and the lower limit
  // of 0 keeps an empty payload from giving -1. Live mode leaves out the slider, the playback and
  // the series still to come.
  return (
    <>
      <div className="tw:grid tw:grid-cols-2 tw:gap-3 tw:xl:grid-cols-4">
        <StatCard title={t("counterTicketsSold")} value={format.number(totals.cumulativeSold)} />
        <StatCard title={t("counterCartsOpened")} value={format.number(totals.cartsOpenedInBucket)} />
        <StatCard title={t("counterOrdersPlaced")} value={format.number(totals.ordersPlacedInBucket)} />
        <StatCard title={t("counterSoldOutTypes")} value={format.number(totals.soldOutTypeCount)} />
      </div>
      <SeriesChart
        kind="bar"
        isStacked
        data={bars}
        xKey="first"
        yAxisWidth={40}
        series={[
          { key: "sold", name: t("chartSoldPerBucket") },
          ...(isLive
            ? []
            : [
                {
                  key: "toCome" as const,
                  name: t("events:insights.stillToCome"),
                  color: `color-mix(in srgb, ${seriesColor(7)} 45%, white)`,
                },
              ]),
        ]}
        formatLabel={(index) => timeOf(Number(index))}
        formatValue={format.number}
        ariaLabel={t("chartSoldPerBucket")}
      />
      {!isLive && (
        <div className="tw:flex tw:flex-col tw:gap-3">
          <RangeSlider
            className="tw:ml-10"
            ariaLabel={t("timelineLabel")}
            ariaValueText={timeOf(cursor)}
            max={Math.max(0, payload.bucketCount - 1)}
            value={cursor}
            markers={markers}
            onChange={playback.seek}
          />
          <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-3">
            <Button
              className="tw:min-w-24"
              disabled={!playback.canPlay}
              startIcon={playback.isPlaying ? <Pause size={16} /> : <Play size={16} />}
              onClick={playback.isPlaying ? playback.pause : playback.play}
            >
              {t(playback.isPlaying ? "pause" : "play")}
            </Button>
            <Select
              ariaLabel={t("speedLabel")}
              className="tw:w-28"
              options={speeds}
              value={speeds.find(({ value }) => value === playback.speed)}
              onChange={(option) => option && playback.setSpeed(option.value)}
            />
            <span className="tw:grow tw:font-medium tw:tabular-nums">{timeOf(cursor)}</span>
            {markers.map(({ id, value, label }) => (
              <Button
                key={id}
                variant="tertiary"
                size="sm"
                className="tw:max-w-full"
                onClick={() => playback.seek(value)}
              >
                <span className="tw:mr-2 tw:inline-block tw:h-3 tw:w-[3px] tw:rounded-full tw:bg-chart-4 tw:align-middle" />
                {label}
              </Button>
            ))}
          </div>
        </div>
      )}
    </>
  );
}
