/*
 * Shows the open brand's pipeline events as a list that two filters narrow together, one by
 * resource type and one by event id. The events, the connection state and the clearing come from
 * usePipelineEvents; the page holds just the two choices and derives the chips and the shown rows
 * from them on each render. When no row passes, PipelineEmptyState picks its words from the same
 * choices and the connection state.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Chip } from "@/kit/badges/Chip";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { pipelineResourceIcon } from "./pipeline-event";
import { PipelineRows } from "../PipelineRows";
import { usePipelineEvents } from "../usePipelineEvents";

/**
 * Apart from "all", each value is compared with an event's resource_type. It also completes the
 * translation keys under `filters` and `ofKind`, so a new value needs a text in both.
 */
const FILTERS = ["all", "document", "meeting", "thread"];

export function PipelinePage() {
  const { t } = useTranslation("pipeline");
  const { events, connected, clearEvents } = usePipelineEvents(useOpenBrand().id, { inBackground: true });
  const [filter, setFilter] = useState("all");
  const [eventIdFilter, setEventIdFilter] = useState<number>();
  // The chosen id joins those found in the events, so its chip stays and can be pressed off again
  // even after the events were cleared. The set drops duplicates: events with the ids 101, 101 and
  // none, while 101 is chosen, give one chip.
  const eventIds = new Set(
    [...events.map(({ data }) => data.event_id), eventIdFilter].filter((id) => id !== undefined),
  );
  // An event must pass both tests. With the filter "meeting", a document is looked up in
  // ["document", "all"], which lacks "meeting", so it goes; with "all" every type passes. Without
  // a chosen id the second test lets everything through.
  const shown = events.filter(
    ({ resource_type, data }) =>
      [resource_type, "all"].includes(filter) && (!eventIdFilter || data.event_id === eventIdFilter),
  );

  return (
    <DashboardSectionShell
      title={t("title")}
      actions={
        <>
          <Badge variant={connected ? "success" : "silver"} text={t(connected ? "live" : "offline")} />
          <Button variant="tertiary" disabled={!events.length} onClick={clearEvents}>
            {t("clear")}
          </Button>
        </>
      }
    >
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <SegmentedSwitch
          isAutoWidth
          wrap
          ariaLabel={t("show")}
          value={filter}
          onChange={setFilter}
          options={FILTERS.map((value) => ({
            value,
            label: t(`filters.${value}`),
            icon: <span aria-hidden>{value === "all" ? "⚡" : pipelineResourceIcon(value)}</span>,
          }))}
        />
        {[...eventIds]
          .toSorted((one, other) => one - other)
          .map((id) => (
            <Chip
              key={id}
              text={t("event", { id })}
              isSelected={id === eventIdFilter}
              onPress={() => setEventIdFilter(id === eventIdFilter ? undefined : id)}
            />
          ))}
      </div>
      <Card>
        {shown.length ? (
          <PipelineRows events={shown} rowClassName="tw:border-line tw:py-2.5 tw:not-first:border-t" />
        ) : (
          <PipelineEmptyState {...{ connected, filter, eventIdFilter }} />
        )}
      </Card>
    </DashboardSectionShell>
  );
}

function PipelineEmptyState({
  connected,
  filter,
  eventIdFilter,
}: {
  connected: boolean;
  filter: string;
  eventIdFilter?: number;
}) {
  const { t } = useTranslation("pipeline", { keyPrefix: "empty" });
  // The order decides which reason is told: a chosen event wins over a chosen type, and either
  // wins over the connection state. So an offline page with a filter set speaks of the filter.
  function describe() {
    if (eventIdFilter) return ["🔍", t("filtered"), t("ofEvent", { id: eventIdFilter })];
    if (filter !== "all") return ["🔍", t("filtered"), t(`ofKind.${filter}`)];
    return connected ? ["⚡", t("waiting"), t("waitingText")] : ["🔌", t("connecting"), t("connectingText")];
  }
  const [icon, heading, text] = describe();
  return (
    <div aria-live="polite" className="tw:mx-auto tw:flex tw:max-w-md tw:flex-col tw:gap-1.5 tw:py-12 tw:text-center">
      <span aria-hidden className="tw:text-2xl">
        {icon}
      </span>
      <h2 className="tw:text-lg tw:font-semibold">{heading}</h2>
      <p className="tw:text-ink-soft">{text}</p>
    </div>
  );
}
