/*
 * Shows where an event's buyers are, on a map and in tables of cities, regions and countries. One
 * query brings four lists of locations, and the two switches choose among them without another
 * request. The chosen markers feed the map and the tables alike, so both show the same orders. A
 * press on a table row travels through useMapFocus back to the map.
 */
import { useQuery } from "@tanstack/react-query";
import { useId, useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { AskOrinButton } from "@/assistant/AskOrinButton";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { BuyerMap } from "../map/BuyerMap";
import { orderLocationsQuery, type OrderLocations } from "./geographics-service";
import { PlaceTables, useMapFocus } from "./PlaceTables";

/**
 * Another source would need a branch in recordsOf, a label in sources and an option in the switch.
 */
type LocationSource = "billing" | "ip";

function recordsOf(all: OrderLocations, source: LocationSource, includeNonValidOrders: boolean) {
  // In each pair the valid orders come first. The order matters, since the second list is the one
  // left out when the switch is off.
  const [valid, others] =
    source === "ip"
      ? [all.ipOrderLocations, all.nonValidIpOrderLocations]
      : [all.orderLocations, all.nonValidOrderLocations];
  // Joining makes a new array on every call, which is why the page keeps the result in a memo.
  return includeNonValidOrders ? [...valid, ...others] : valid;
}

export function EventGeographicsPage() {
  const { t } = useTranslation("events");
  const event = useOpenEvent();
  const hintId = useId();
  const locations = useQuery(orderLocationsQuery(event.id));
  const [source, setSource] = useState<LocationSource>("billing");
  // On from the start, unlike the switch of the devices card, so the first view counts the other
  // orders too.
  const [includeNonValidOrders, setIncludeNonValidOrders] = useState(true);
  const focus = useMapFocus();
  // The array stays the same until the data or a switch changes, so moving the map doesn't make
  // the tables group their records again. Before the data arrives it is empty, and the map is
  // drawn without markers.
  const markers = useMemo(
    () => (locations.data ? recordsOf(locations.data, source, includeNonValidOrders) : []),
    [locations.data, source, includeNonValidOrders],
  );
  const sources = { billing: t("geographics.billingAddress"), ip: t("geographics.purchaseLocation") };

  // Handed over as a function, so the text is put together when it is asked for, with the source
  // and the orders chosen on the page at that time.
  const buildOrinPrompt = () =>
    t("askOrin.geographics", {
      event: t("askOrin.eventWithId", { name: event.displayName ?? "", id: event.id }),
      source: sources[source],
      orders: t(includeNonValidOrders ? "askOrin.ordersAll" : "askOrin.ordersValid"),
    });

  // The key gives each event a map of its own, with nothing left over from the last one. The hint
  // paragraph stays in place without text because the source switch refers to it by id, and CSS
  // hides it while empty. Emptiness is judged by the markers and not by the answer, since an event
  // can have locations for one source and none for the other.
  return (
    <DashboardSectionShell title={t("geographics.title")} actions={<AskOrinButton buildPrompt={buildOrinPrompt} />}>
      <Card title={t("geographics.buyerLocations")} icon="globe" contentClassName="tw:flex tw:flex-col tw:gap-4">
        <BuyerMap key={event.id} markers={markers} venue={event.venue ?? undefined} {...focus.map} />
        <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-x-6 tw:gap-y-3">
          <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-3 tw:gap-y-1">
            <span className="tw:text-sm tw:text-ink-soft">{t("geographics.locationDataSource")}</span>
            <SegmentedSwitch<LocationSource>
              ariaLabel={t("geographics.locationDataSource")}
              ariaDescribedBy={hintId}
              options={[
                { value: "billing", label: sources.billing },
                { value: "ip", label: sources.ip },
              ]}
              value={source}
              onChange={setSource}
            />
          </div>
          <SwitchField
            id="includeNonValidOrders"
            label={t("geographics.includeRefundedCancelledOrders")}
            checked={includeNonValidOrders}
            onChange={() => setIncludeNonValidOrders(!includeNonValidOrders)}
          />
          <p id={hintId} className="tw:w-full tw:text-sm tw:text-ink-soft tw:empty:hidden">
            {source === "ip" && t("geographics.purchaseLocationDescription")}
          </p>
        </div>
      </Card>
      <SectionHeader title={t("geographics.topBuyerLocations")} />
      <LoadState
        of={locations}
        loading={<LoadingPanel title={t("geographics.loadingGeographics")} />}
        isEmpty={() => !markers.length}
        empty={
          <EmptyState iconName="geographics" title={t(source === "ip" ? "geographics.noIpData" : "geographics.none")} />
        }
      >
        {() => <PlaceTables records={markers} countTitle={t("geographics.buyers")} onView={focus.view} />}
      </LoadState>
    </DashboardSectionShell>
  );
}
