/*
 * Shows which devices an event's buyers used, as a table of shares with a switch that adds the
 * orders that aren't valid. The data is a list of order groups, and each render filters them by
 * the switch, flattens their devices and turns the counts into shares. The switch plays no part in
 * the read itself.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { SwitchField } from "@/kit/inputs/SwitchField";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { useStreamedRead } from "../streamed-read";
import { devicesRead } from "../audience-service";
import { sharesOf, ShareTable } from "../ShareTable";
import { AudienceState } from "./AudienceState";

export function EventDevices({ eventId }: { eventId: string }) {
  const { t } = useTranslation("events");
  const [includeNonValidOrders, setIncludeNonValidOrders] = useState(false);
  const read = useStreamedRead(devicesRead(eventId));
  // Stays undefined until the read has data, which differs from an empty list. With the switch
  // off, a group that isn't valid adds no devices.
  const devices = read.data?.flatMap((orders) => (orders.isValid || includeNonValidOrders ? orders.devices : []));
  // A device with a missing or empty name is labelled as unknown, so its buyers still count in the
  // shares.
  const shares =
    devices && sharesOf(devices.map(({ name, count }) => ({ label: name || t("devices.unknown"), value: count })));

  return (
    <Card title={t("devices.title")} contentClassName="tw:flex tw:flex-col tw:gap-5">
      {/* Shares of half a list would be wrong. */}
      <AudienceState
        of={{ ...read, data: read.isError ? undefined : shares }}
        empty={<EmptyState iconName="statistics" title={t("devices.none")} description={t("devices.noneHint")} />}
      >
        {(rows) => (
          <ShareTable
            shares={rows}
            title={t("devices.device")}
            countTitle={t("devices.numberOfBuyers")}
            unit={(count) => t("devices.buyersWord", { count })}
          />
        )}
      </AudienceState>
      <SwitchField
        label={t("geographics.includeRefundedCancelledOrders")}
        checked={includeNonValidOrders}
        onChange={() => setIncludeNonValidOrders(!includeNonValidOrders)}
      />
    </Card>
  );
}
