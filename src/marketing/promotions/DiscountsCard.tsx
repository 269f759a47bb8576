/*
 * Edits the discounts of a promotion within the surrounding form. As long as there are no items, a
 * single discount is filled in directly under "first"; once there are items, a table lists them
 * and dialogs add or change rows. Nothing is sent from here: each change patches the form's items
 * and waits for the form's own save. Whether the promotion has one shared limit decides if rows
 * may carry a limit of their own.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { isEventCancelled } from "@/kernel/events/event-time";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Field } from "@/kit/form/Field";
import { useForm } from "@/kit/form/useForm";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { getEventCurrencyCodes } from "@/tickets/event-currencies";
import { useSellableTypes } from "@/tickets/useSellableTypes";
import { AddTicketDiscountDialog, EditDiscountDialog, NewDiscountFields } from "./discount-dialogs";
import { formatDiscountValue } from "./promotion-facts";
import { rowProblem, rowsOf, type PromotionDiscountRow, type PromotionFormValues } from "./promotion-form";
import type { Promotion } from "../promotion-service";

/**
 * Also the point at which paging starts: 10 rows fit without it, an 11th turns it on.
 */
const PAGE_SIZE = 10;

/** The editor's rows: one discount for each ticket type, table or time slot. */
export function DiscountsCard({ promotion }: { promotion?: Promotion }) {
  const { t } = useTranslation("events", { keyPrefix: "promotions" });
  const format = useFormat();
  const event = useOpenEvent();
  const types = useSellableTypes(event.id);
  // Passes on the ticket name saved with the promotion besides the id. A new promotion, or a row
  // added since the last save, has none to give.
  const nameOf = (id: string) =>
    types.nameOf(id, promotion?.items.find(({ ticketTypeID }) => ticketTypeID === id)?.ticketName);
  const { values, patch } = useForm<PromotionFormValues>();
  const { first, items, useSharedQuantityLimit: isShared } = values;
  // What the discounts amount to at this moment, whether typed directly or listed. Adding starts
  // from these rows, so the discount typed under "first" isn't lost when a second one joins it.
  const rows = items.length ? items : rowsOf(first);
  // Undefined means that no dialog is open, "new" opens the one for adding, and a row opens the
  // one for editing that row.
  const [open, setOpen] = useState<PromotionDiscountRow | "new">();
  const dialog = { hasOwnLimit: !isShared, onClose: () => setOpen(undefined) };

  const columns: DataTableColumn<PromotionDiscountRow>[] = [
    {
      key: "ticketTypeID",
      title: t("ticketType"),
      width: "minmax(160px, 2fr)",
      render(row) {
        // Each row is judged together with all the other items and the event's currencies, so its
        // problem can appear or go when another row changes.
        const problem = rowProblem(row, items, getEventCurrencyCodes(event));
        return (
          <div>
            {nameOf(row.ticketTypeID)}
            {problem && <div className="tw:text-sm tw:font-normal tw:text-danger">{t(problem)}</div>}
          </div>
        );
      },
    },
    {
      key: "discount",
      title: t("discount"),
      align: "right",
      isMobileSummary: true,
      // The value may come in several lines, which tw:whitespace-pre keeps apart.
      render: (row) => <div className="tw:whitespace-pre">{formatDiscountValue(row, format, t).join("\n")}</div>,
    },
    {
      key: "quantityLimit",
      title: t("usesPerCode"),
      align: "right",
      // A shared limit takes precedence over whatever number the row still holds. Otherwise a
      // limit of 0 reads the same as a missing one: no limit.
      render({ quantityLimit }) {
        if (isShared) return t("sharedLimit");
        return quantityLimit ? format.number(quantityLimit) : t("noLimit");
      },
    },
  ];

  // Saving the add dialog moves everything into items: if rowsOf gives one row for the discount
  // typed first and two are added, items holds three and the table replaces the direct fields. The
  // ticket types of those rows are handed to the dialog as already used. An edited row is put back
  // by its ticket type, which the edit must therefore leave as it was.
  return (
    <Card icon="promotions" title={t("discountsTitle")}>
      <Field name="items">
        {() => (
          <div className="tw:flex tw:flex-col tw:gap-3">
            {items.length === 0 ? (
              <NewDiscountFields hasOwnLimit={!isShared} under="first." />
            ) : (
              <DataTable
                aria-label={t("discountsTitle")}
                columns={columns}
                data={items}
                getRowId={(_, place) => place}
                mobileBreakpoint={440}
                isPaginationEnabled={items.length > PAGE_SIZE}
                initialPageSize={PAGE_SIZE}
                rowMenu={(row) => [
                  { label: t("editDiscount"), onClick: () => setOpen(row) },
                  {
                    label: t("removeDiscount"),
                    variant: "danger",
                    // Compares the row objects themselves, so exactly the chosen row goes, even if
                    // another has the same ticket type. Removing the last one brings back the
                    // fields under "first".
                    onClick: () => patch({ items: items.filter((other) => other !== row) }),
                  },
                ]}
              />
            )}
            <Button
              variant="tertiary"
              fitContent
              startIcon={<Icon name="plus" />}
              disabled={isEventCancelled(event)}
              onClick={() => setOpen("new")}
            >
              {t(items.length ? "addTicketTitle" : "addOtherDiscount")}
            </Button>
          </div>
        )}
      </Field>
      {open === "new" && (
        <AddTicketDiscountDialog
          {...dialog}
          usedTicketTypeIDs={new Set(rows.map(({ ticketTypeID }) => ticketTypeID))}
          onSave={(added) => patch({ items: [...rows, ...added] })}
        />
      )}
      {open && open !== "new" && (
        <EditDiscountDialog
          {...dialog}
          title={nameOf(open.ticketTypeID)}
          row={open}
          onSave={(changed) =>
            patch({ items: items.map((row) => (row.ticketTypeID === changed.ticketTypeID ? changed : row)) })
          }
        />
      )}
    </Card>
  );
}
