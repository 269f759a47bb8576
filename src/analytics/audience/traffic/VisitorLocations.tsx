/*
 * Shows where visitors came from, on a map and in tables by place or by day. The map and the
 * tables read the same `located` records and are linked through `useMapFocus`: a place chosen in a
 * table moves the map. The map is left out when maps can't be drawn, and the tables work without
 * it.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { canDrawMaps } from "@/kernel/places/maps-loader";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import type { Place } from "../geographics/places";
import { PlaceTable, PlaceTables, useMapFocus } from "../geographics/PlaceTables";
import { BuyerMap } from "../map/BuyerMap";
import type { TrafficData } from "./traffic-service";
import { VisitorsByDay } from "./VisitorsByDay";

/**
 * Compared with `createdAt` as text, which works because ISO dates sort in time order. A single
 * older record, such as one from "2019-12-31", is enough to show the warning.
 */
const PLACED_RELIABLY_SINCE = "2020-01-01";

export function VisitorLocations({ traffic: { located } }: { traffic: TrafficData }) {
  const { t } = useTranslation("events", { keyPrefix: "traffic" });
  const format = useFormat();
  const { venue } = useOpenEvent();
  const [tab, setTab] = useState("total");
  // One call has to serve both sides: `focus.view` is called from the tables and `focus.map` is
  // spread onto the map.
  const focus = useMapFocus();
  const tables = {
    countTitle: t("visitors"),
    // Returns to the totals as well as moving the map, so a place chosen inside an opened day is
    // then seen among the whole period's places.
    onView(place: Place) {
      setTab("total");
      focus.view(place);
    },
  };

  return (
    <>
      {located.some(({ createdAt }) => createdAt < PLACED_RELIABLY_SINCE) && (
        <Callout iconName="warning">{t("oldLocations", { date: format.day(PLACED_RELIABLY_SINCE) })}</Callout>
      )}
      {canDrawMaps() && (
        <Card title={t("visitorLocations")} icon="globe">
          <BuyerMap markers={located} venue={venue ?? undefined} legendLabel={t("numberOfVisitors")} {...focus.map} />
        </Card>
      )}
      <TabsGroup
        aria-label={t("visitorLocations")}
        tabs={[
          { value: "total", label: t("totalByLocation") },
          { value: "day", label: t("totalByDay") },
        ]}
        selectedValue={tab}
        onChange={(value) => setTab(value)}
      />
      {tab === "total" ? (
        <PlaceTables records={located} {...tables} />
      ) : (
        <VisitorsByDay visits={located}>
          {(ofDay) => <PlaceTable level="city" records={ofDay} {...tables} />}
        </VisitorsByDay>
      )}
    </>
  );
}
