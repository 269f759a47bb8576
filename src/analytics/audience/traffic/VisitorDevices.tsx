import { useState } from "react";
import { useTranslation } from "react-i18next";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Card } from "@/kit/layout/Card";
import { groupBy } from "../groups";
import { sharesOf, ShareTable } from "../ShareTable";
import { DEVICE_CATEGORIES, type DeviceCategory, type TrafficData, type TrafficVisit } from "./traffic-service";
import { VisitorsByDay } from "./VisitorsByDay";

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
    </>
  );
}

function DeviceBreakdown({ visits }: { visits: readonly TrafficVisit[] }) {
  const { t } = useTranslation("events");
  const [category, setCategory] = useState<DeviceCategory>("browser");
  const titleOf = (each: DeviceCategory) => t(`devices.${DEVICE_CATEGORIES[each]}`);
  const shares = groupBy(visits, (visit) => visit[category]).map(([name, own]) => ({
    label: name.replace(/^\p{Ll}+$/u, (word) => word[0]!.toUpperCase() + word.slice(1)) || t("traffic.na"),
    value: own.length,
  }));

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
        unit={t("traffic.visitors")}
        restLabel={t(REST_LABELS[category] ?? "devices.other")}
      />
    </div>
  );
}
