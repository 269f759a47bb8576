/*
 * Fetches the list of things to prepare for an event and turns it into a printable sheet. The
 * answer is checked against `PickList`, then flattened from days and places into one group for
 * each place on a day, and handed to `PrintDialog`. As long as there are no days to print, a plain
 * modal stands in and shows how the request is doing, or that there is nothing to prepare.
 */
import { useQuery } from "@tanstack/react-query";
import { flag, list, number, optional, record, text } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { buildPrintableSheet } from "@/kit/print/printable-sheet";
import { PrintDialog } from "@/kit/print/PrintDialog";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { comma } from "@/kit/values/sentences";
import { equipmentKeys } from "../equipment";
import { useEquipmentLabels } from "../useEquipmentLabels";

const PickList = record({
  days: list(
    record({
      day: optional(text),
      places: list(
        record({
          location: optional(text),
          items: list(record({ quantity: number, name: text })),
          orders: list(record({ number: text, organisationName: text })),
        }),
      ),
    }),
  ),
  /** There was more than fits. */
  truncated: flag,
});

/** What to get ready for the approved orders, by day and by place, on paper. */
export function PickListDialog({ eventId, onClose }: { eventId: string; onClose: () => void }) {
  const { t, day: dayLabel } = useEquipmentLabels();
  const pickList = useQuery({
    ...recordQuery({ path: `${equipmentKeys(eventId).equipment}/pick-list`, of: PickList }),
    meta: { follows: ["equipment_order"] },
  });
  const title = t("pickList.title");
  // Before an answer is there `days` is an empty list, so waiting for data takes the same early
  // return below as an answer without days.
  const { days = [], truncated } = pickList.data ?? {};

  if (!days.length)
    return (
      <BaseModal
        isOpen
        title={title}
        onClose={onClose}
        actions={<Button onClick={onClose}>{t("actions.close")}</Button>}
      >
        <LoadState of={pickList}>
          {() => (
            <EmptyState iconName="orders" title={t("pickList.emptyTitle")} description={t("pickList.emptyBody")} />
          )}
        </LoadState>
      </BaseModal>
    );

  const page = buildPrintableSheet({
    title,
    subtitle: truncated ? t("pickList.truncated") : undefined,
    quantityLabel: t("pickList.quantity"),
    itemLabel: t("pickList.item"),
    detailLabel: t("pickList.orders"),
    emptyLabel: t("pickList.empty"),
    groups: days.flatMap(({ day, places }) =>
      places.map(({ location, items, orders }) => {
        const names = orders.map(({ number: orderNumber, organisationName: name }) =>
          t("pickList.order", { number: orderNumber, name }),
        );
        // The order names belong to the whole place, so they go on its first row alone: with three
        // items and two orders, row 0 lists both orders and the other two rows have no detail. A
        // missing day or place gets its own wording, so that a heading is never half blank.
        return {
          heading: `${dayLabel(day) || t("pickList.noDay")} · ${location || t("pickList.noPlace")}`,
          rows: items.map((item, place) => (place ? item : { ...item, detail: names.join(comma()) })),
        };
      }),
    ),
  });
  return <PrintDialog title={title} page={page} onClose={onClose} />;
}
