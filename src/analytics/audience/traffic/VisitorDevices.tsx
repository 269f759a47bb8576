/*
 * Breaks page visits down by the device they came from. `DeviceBreakdown` is used twice, for the
 * whole period and for each day opened in `VisitorsByDay`, while `DevicesByDate` lists every
 * combination of day and device. All of them count the same `pageVisits` in the browser, so
 * switching category needs no new request.
 */
import { useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useColumn } from "@/kernel/lists/columns";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Card } from "@/kit/layout/Card";
import { DataTable } from "@/kit/table/DataTable";
import { capitalised } from "@/kit/values/capitalised";
import { groupBy } from "@/kit/values/group-by";
import { sharesOf, ShareTable } from "../ShareTable";
import { DEVICE_CATEGORIES, type DeviceCategory, type TrafficData, type TrafficVisit } from "./traffic-service";
import { VisitorsByDay } from "./VisitorsByDay";
import { dayOf } from "./visits";

/**
 * Categories without an entry here use the general "devices.other" label for the rest of their
 * shares.
 */
const REST_LABELS: Partial<Record<DeviceCategory, string>> = {
  browser: "traffic.otherBrowsers",
  device_brand_name: "traffic.otherBrands",
};

export function VisitorDevices({ traffic: { pageVisits } }: { traffic: TrafficData }) {
  const { t } = useTranslation("events", { keyPrefix: "traffic" });
  return (
    <>
      <Card title={t("totalByDevice")}>
        <DeviceBreakdown visits={pageVisits} />
      </Card>
      <VisitorsByDay visits={pageVisits}>{(ofDay) => <DeviceBreakdown visits={ofDay} />}</VisitorsByDay>
      <DevicesByDate visits={pageVisits} />
    </>
  );
}

/**
 * Empty parts are dropped before joining, so a visit without a platform reads as device and
 * browser with a single separator. A visit with none of the three gives empty text, which
 * `DevicesByDate` shows as not available.
 */
const deviceInfoOf = ({ device_name, platform_description, browser }: TrafficVisit) =>
  [device_name, platform_description, browser].filter(Boolean).join(" · ");

function DevicesByDate({ visits }: { visits: readonly TrafficVisit[] }) {
  const { t } = useTranslation("events", { keyPrefix: "traffic" });
  const format = useFormat();
  const column = useColumn<{ total: number }>();
  // Groups by day first and by device text within the day: five visits on one day, three from one
  // device and two from another, give two rows with 3 and 2. `t` is a dependency because the
  // translated fallback is stored in the rows.
  const rows = useMemo(
    () =>
      groupBy(visits, dayOf).flatMap(([date, ofDay]) =>
        groupBy(ofDay, deviceInfoOf).map(([device, own]) => ({ date, device: device || t("na"), total: own.length })),
      ),
    [visits, t],
  );
  const dateOf = ({ date }: { date: string }) => format.day(date);
  // Keyed by column, so the footer can look its text up directly and the device column, which has
  // no entry, stays blank. The total counts all visits, whichever page of the table is open.
  const totals: Record<string, string> = { date: t("totalVisitors"), total: format.number(visits.length) };
  return (
    <DataTable<(typeof rows)[number]>
      tableHeader={{ title: t("deviceInfo"), isCopyAction: true }}
      columns={[
        { key: "date", title: t("date"), sortable: true, render: dateOf, copyValueNormalizer: dateOf },
        { key: "device", title: t("deviceInfo"), sortable: true, width: "minmax(110px, 2fr)", isMobileSummary: true },
        column.count("total", t("noOfVisitors"), { width: "140px", isMobileSummary: true }),
      ]}
      data={rows}
      getRowId={({ date, device }) => `${date} ${device}`}
      initialSort={{ key: "date", direction: "desc" }}
      footer={({ key }) => totals[key]}
      isPaginationEnabled
      initialPageSize={10}
    />
  );
}

function DeviceBreakdown({ visits }: { visits: readonly TrafficVisit[] }) {
  const { t } = useTranslation("events");
  // Held by each breakdown, so an opened day can show another category than the card above it.
  const [category, setCategory] = useState<DeviceCategory>("browser");
  const titleOf = (each: DeviceCategory) => t(`devices.${DEVICE_CATEGORIES[each]}`);
  // Each share is the number of visits with the same value in the chosen category. A name made up
  // solely of lower-case letters goes through `capitalised`, as "tablet" does; "smart tv" has a
  // space and stays as it is. An empty name gets the not available label.
  const shares = groupBy(visits, (visit) => visit[category]).map(([name, own]) => ({
    label: name.replace(/^\p{Ll}+$/u, capitalised) || t("traffic.na"),
    value: own.length,
  }));

  // The table is keyed by category, so switching mounts a new one and no state from the previous
  // category carries over.
  return (
    <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-5">
      <SegmentedSwitch
        isAutoWidth
        wrap
        className="tw:self-start"
        ariaLabel={t("traffic.deviceInfo")}
        options={(Object.keys(DEVICE_CATEGORIES) as DeviceCategory[]).map((value) => ({
          value,
          label: titleOf(value),
        }))}
        value={category}
        onChange={setCategory}
      />
      <ShareTable
        key={category}
        shares={sharesOf(shares)}
        title={titleOf(category)}
        countTitle={t("traffic.noOfVisitors")}
        unit={(count) => t("traffic.visitorsWord", { count })}
        restLabel={t(REST_LABELS[category] ?? "devices.other")}
      />
    </div>
  );
}
