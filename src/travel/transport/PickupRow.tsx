/*
 * Draws one pickup as a list item: its time, the traveller, the notes and phone links, then its
 * status and the buttons that move it on. The status in the pickup decides which mark can come
 * next, and a press only reports that mark, or the wish to plan, through the callbacks. No copy of
 * the status is kept here, so the row moves on when the parent passes in a changed pickup.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { RowMenu, type Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { useIsResting } from "@/kit/actions/useIsResting";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { NamedItem } from "@/kit/layout/NamedItem";
import { callTo } from "@/kit/phone/call-to";
import { NotedCell } from "@/kit/table/NotedCell";
import { labelled } from "@/kit/values/labelled";
import type { Pickup, PickupMark, Vehicle } from "./ground-day";
import { pickupTripSummary } from "./plan";

interface PickupRowProps {
  pickup: Pickup;
  /**
   * Serves only the trip summary; left out, it counts as an empty list.
   */
  vehicles?: Vehicle[];
  /**
   * When false, the menu and all the status and planning buttons are gone, and the row only
   * informs.
   */
  canMark: boolean;
  isMarking: boolean;
  /**
   * Gets the step that follows the status, or "undone" from the undo button.
   */
  onMark: (mark: PickupMark) => void;
  menu?: Actions;
  /** Where it has no driver yet, that comes first. */
  onPlan?: () => void;
  /** For phones. */
  large?: boolean;
  /** On a driver's own day it goes without saying. */
  hidesDriver?: boolean;
}

/** Who is fetched when and where, and how far that is. */
export function PickupRow({
  pickup,
  vehicles = [],
  canMark,
  isMarking,
  onMark,
  menu,
  onPlan,
  large,
  hidesDriver,
}: PickupRowProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "groundTransport" });
  // The row shows pickupAt, or arrivesAt while that is null. A null driverName reads as the
  // noDriver text, unless hidesDriver drops that part altogether.
  const { status, travellerName, travellerCount, pickupAt, arrivesAt, flightNumber, driverName } = pickup;
  // A status without an entry, such as completed, gives undefined, and the cast keeps that in the
  // type, so next has to be tested before it is sent. With a driver, en_route offers both undo and
  // dropped_off, while completed offers undo alone. A needed pickup without a driver offers
  // planning if onPlan is given, and picked_up if it isn't.
  const next = { needed: "picked_up", assigned: "picked_up", en_route: "dropped_off" }[status] as
    | PickupMark
    | undefined;
  const size = large ? "default" : "sm";
  // The hook has to stand before isMarking: behind it, || would skip the call while a mark is
  // being saved, and React needs the same hooks in each render.
  const isOff = useIsResting(status) || isMarking;
  const { clock } = useFormat();
  return (
    <NamedItem
      as="li"
      aria-label={travellerName}
      className="tw:flex tw:flex-wrap tw:items-start tw:gap-x-3 tw:gap-y-2 tw:py-3"
    >
      <span className="tw:min-w-12 tw:shrink-0 tw:font-medium tw:tabular-nums">{clock(pickupAt ?? arrivesAt)}</span>
      <div className="tw:min-w-40 tw:flex-1">
        <NotedCell
          isStacked
          notes={[
            [
              pickup.location,
              flightNumber && arrivesAt ? t("lands", { flight: flightNumber, time: clock(arrivesAt) }) : flightNumber,
            ]
              .filter(Boolean)
              .join(" · "),
            [!hidesDriver && (driverName ?? t("noDriver")), pickupTripSummary(t, pickup, vehicles)]
              .filter(Boolean)
              .join(" · "),
            pickup.notes,
          ]}
        >
          <span className="tw:font-medium">
            {travellerCount > 1 ? `${travellerName} (${travellerCount})` : travellerName}
          </span>
        </NotedCell>
        {pickup.contacts.map(({ name, phone }) => (
          <a key={phone} href={callTo(phone)} className="tw:block tw:py-1 tw:underline">
            {name ? labelled(name, phone) : phone}
          </a>
        ))}
      </div>
      {/* On a phone it stands beside the name, so that the buttons have the next line to themselves. */}
      {canMark && menu && (
        <div className="tw:md:order-last">
          <RowMenu name={travellerName} actions={menu} />
        </div>
      )}
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <StatusBadge status={status} texts="eventManagement:travel.pickupStatus" />
        {canMark && ["en_route", "completed"].includes(status) && (
          <Button size={size} variant="tertiary" data-confirms disabled={isOff} onClick={() => onMark("undone")}>
            {t("undo")}
          </Button>
        )}
        {canMark && onPlan && !driverName && next === "picked_up" && (
          <Button size={size} variant="tertiary" onClick={onPlan}>
            {t("planner.plan")}
          </Button>
        )}
        {canMark && next && (driverName || !onPlan) && (
          <Button
            size={size}
            variant={large ? "primary" : "tertiary"}
            data-confirms
            disabled={isOff}
            onClick={() => onMark(next)}
          >
            {t(next === "picked_up" ? "pickedUp" : "droppedOff")}
          </Button>
        )}
      </div>
    </NamedItem>
  );
}
