/*
 * Lays out the given slots as table rows with their status, times, price, sales and buttons. It
 * holds no data of its own: the parent chooses the slots and says which are being removed, which
 * one is busy and whether the buttons are locked, and presses go back up through `onAction` and
 * `onRemove`. Confirming and requesting happen in the parent.
 */
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { useLocale } from "@/kernel/format/useLocale";
import { Button } from "@/kit/actions/Button";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { slotTimeLabel } from "../../slot-groups";
import type { TicketType } from "../../ticket-type";
import { SaleStatus } from "../../SaleStatus";
import { Price, SoldOfTotal } from "../type-figures";
import type { TypeAction } from "../useTypeActions";

interface TimeSlotsTableProps {
  event: Event;
  slots: TicketType[];
  /**
   * Slots named here show a notice in place of their buttons. A removal by date or group leaves
   * this empty, and then `disabled` alone holds the buttons back.
   */
  removingIds: readonly string[];
  /**
   * At most one slot has its toggle button shown as loading; `undefined` means none.
   */
  busyId: string | undefined;
  disabled: boolean;
  onAction: (action: TypeAction, slot: TicketType) => void;
  onRemove: (slot: TicketType) => void;
}

export function TimeSlotsTable({
  event,
  slots,
  removingIds,
  busyId,
  disabled,
  onAction,
  onRemove,
}: TimeSlotsTableProps) {
  const { t } = useTranslation("events");
  const locale = useLocale();
  // A slot without a start or end goes to the formatter as an empty string, so the formatter has
  // to cope with that.
  const time = (date: string | null | undefined) => slotTimeLabel(date ?? "", locale);

  // Passed as the `render` of the last column, so it runs once per row with that row's slot.
  function actionsOf(slot: TicketType) {
    if (removingIds.includes(slot.id))
      return (
        <output className="tw:text-sm tw:leading-7 tw:text-ink-soft">{t("ticket.timeSlots.delete.removing")}</output>
      );
    // The word does double duty, as the action sent to the parent and as the last part of the
    // translation key. A renamed action therefore needs a matching text.
    const toggle = slot.active ? "deactivate" : "activate";
    return (
      <div className="tw:flex tw:flex-wrap tw:justify-end tw:gap-1.5">
        <Button variant="outline" size="xs" disabled={disabled} onClick={() => onAction("edit", slot)}>
          {t("common:edit")}
        </Button>
        <Button
          variant="tertiary"
          size="xs"
          disabled={disabled}
          isLoading={slot.id === busyId}
          onClick={() => onAction(toggle, slot)}
        >
          {t(`ticket.timeSlots.${toggle}`)}
        </Button>
        <Button variant="secondary" size="xs" disabled={disabled} onClick={() => onRemove(slot)}>
          {t("ticket.timeSlots.delete.slotAction")}
        </Button>
      </div>
    );
  }

  // The order matters: `primaryColumnIndex` below points at position 2, the start time. Putting a
  // column in front of it means changing that number too. The status and actions columns switch
  // off row expanding.
  const columns: DataTableColumn<TicketType>[] = [
    {
      key: "status",
      title: t("common:status"),
      width: "minmax(105px, 1.2fr)",
      isMobileSummary: true,
      disableRowExpand: true,
      render: (slot) => <SaleStatus of={slot} event={event} />,
    },
    { key: "displayName", title: t("common:name"), width: "minmax(90px, 1.6fr)", isMobileSummary: true },
    {
      key: "slotStartDate",
      title: t("eventTickets.colStartTime"),
      width: "minmax(90px, 1fr)",
      isPrimaryTextColor: true,
      render: (slot) => time(slot.slotStartDate),
    },
    {
      key: "slotEndDate",
      title: t("eventTickets.colEndTime"),
      width: "minmax(90px, 1fr)",
      render: (slot) => time(slot.slotEndDate),
    },
    {
      key: "price",
      title: t("common:price"),
      width: "minmax(140px, 1.8fr)",
      render: (slot) => <Price of={slot} event={event} />,
    },
    {
      key: "sold",
      title: t("eventTickets.colSold"),
      width: "minmax(105px, 1.2fr)",
      isMobileSummary: true,
      render: (slot) => <SoldOfTotal type={slot} />,
    },
    { key: "actions", align: "right", width: "216px", disableRowExpand: true, render: actionsOf },
  ];

  // Rows are identified by slot id and not by position, so a row keeps its identity when slots
  // above it disappear after a reload.
  return (
    <DataTable
      aria-label={t("eventTickets.timeSlotsTitle")}
      variant="embedded"
      className="tw:border-t tw:border-line tw:px-4 tw:md:px-5"
      columns={columns}
      primaryColumnIndex={2}
      columnFit="container"
      mobileBreakpoint={850}
      data={slots}
      getRowId={(slot) => slot.id}
    />
  );
}
