/*
 * Draws a reorderable list with headings above it, and the rows in it. `InventoryList` takes its
 * rows from `ordering` and sends each drop back to `ordering.move`; it keeps no order itself. What
 * a row holds comes from the caller's `children`, which fill an `InventoryRow`. Headings and rows
 * share one column grid, which follows the width of the list's container and not that of the
 * window.
 */
import { useDeferredValue, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { DragHandle } from "@/kit/drag/DropZone";
import { SortableList } from "@/kit/drag/SortableList";
import { pressable } from "@/kit/table/row-press";
import type { Orderable } from "./ordering/order-history";
import type { Ordering } from "./ordering/useOrdering";

export const COLUMNS = "tw:@3xl:grid-cols-[minmax(0,1fr)_7.5rem_9.5rem_minmax(8rem,0.45fr)_7.5rem] tw:@3xl:gap-x-6";

/** The rows that are drawn at once. A longer list's others follow without holding the page up. */
const FIRST_ROWS = 40;

interface InventoryListProps<Row> {
  title: string;
  /** The heading over the rows' `quantity`. */
  quantityHead: string;
  /**
   * Dragging is off while its `isSaving` is set, so a second move can't start during the save of
   * the first.
   */
  ordering: Ordering<Row>;
  isLocked: boolean;
  /** Starts with an `InventoryRow`. */
  children: (row: Row) => ReactNode;
}

/** Ticket types, table types or add-ons in the order that buyers see, which the organiser drags. */
export function InventoryList<Row extends Orderable>({ ordering, ...props }: InventoryListProps<Row>) {
  const { t } = useTranslation();
  // False in the first render and true in a deferred one after it: a list of 100 draws 40 rows,
  // then all. The slice starts at 0, so a row has the same index in both and `move` gets the right
  // positions.
  const isWhole = useDeferredValue(true, false);
  return (
    <div className="tw:@container">
      <div
        aria-hidden
        className={cn(
          "tw:hidden tw:border-t tw:border-line tw:py-2 tw:pr-5 tw:pl-11 tw:text-xs tw:font-medium tw:text-ink-soft tw:@3xl:grid",
          COLUMNS,
        )}
      >
        <span>{t("name")}</span>
        <span>{t("status")}</span>
        <span>{t("price")}</span>
        <span>{props.quantityHead}</span>
      </div>
      <SortableList
        aria-label={props.title}
        items={isWhole ? ordering.rows : ordering.rows.slice(0, FIRST_ROWS)}
        getItemId={(row) => row.id}
        getItemLabel={(row) => row.displayName}
        disabled={ordering.isSaving || props.isLocked}
        onReorder={(_, { from, to }) => ordering.move(from, to)}
        className="tw:gap-0"
        itemClassName={cn(
          "tw:rounded-none tw:border-t tw:border-line",
          ordering.rows.length > FIRST_ROWS &&
            "tw:[contain-intrinsic-height:auto_116px] tw:[content-visibility:auto] tw:@3xl:[contain-intrinsic-height:auto_60px]",
        )}
        renderItem={props.children}
      />
    </div>
  );
}

interface InventoryRowProps {
  name: string;
  isActive: boolean;
  /** What sets it apart; the empty ones are left out. */
  details: ReactNode[];
  status: ReactNode;
  price: ReactNode;
  quantity: ReactNode;
  menu: ReactNode;
  isBusy: boolean;
  /**
   * Takes away the press and makes the name plain text, whereas `isBusy` leaves the name a button
   * but disables it.
   */
  isLocked: boolean;
  /**
   * Reached from the row, the name and the edit button. The row itself is no tab stop, as
   * `tabIndex` is cleared after the props of `pressable`.
   */
  onEdit: () => void;
}

/** A press on it edits, as does its name, by which the keyboard gets there. */
export function InventoryRow({ name, ...props }: InventoryRowProps) {
  const { t } = useTranslation("events");
  // "A", "" and "B" give "A · B". `join` makes text of them, so the details have to be strings or
  // numbers, not elements.
  const details = props.details.filter(Boolean).join(" · ");
  return (
    <div
      {...pressable(props.isLocked || props.isBusy ? undefined : props.onEdit)}
      tabIndex={undefined}
      className={cn(
        "tw:flex tw:items-start tw:gap-1.5 tw:py-3 tw:pr-3 tw:pl-2 tw:@3xl:items-center tw:@3xl:gap-2 tw:@3xl:pr-5 tw:@3xl:pl-3",
        !props.isLocked && "tw:cursor-pointer tw:hover:bg-hover",
      )}
    >
      <DragHandle />
      <div
        className={cn(
          "tw:grid tw:min-w-0 tw:grow tw:grid-cols-[minmax(0,1fr)_7rem] tw:items-center tw:gap-x-3 tw:gap-y-1.5",
          COLUMNS,
        )}
      >
        <div className="tw:min-w-0">
          <h3 className={cn("tw:font-medium tw:wrap-anywhere", !props.isActive && "tw:text-ink-soft")}>
            {props.isLocked ? (
              name
            ) : (
              <button
                type="button"
                disabled={props.isBusy}
                onClick={props.onEdit}
                className="tw:text-left tw:hover:underline"
              >
                {name}
              </button>
            )}
          </h3>
          {details && <p className="tw:text-xs tw:text-ink-soft">{details}</p>}
        </div>
        <div className="tw:col-span-2 tw:row-start-2 tw:flex tw:@3xl:col-span-1 tw:@3xl:row-auto">{props.status}</div>
        <div className="tw:row-start-3 tw:@3xl:row-auto">{props.price}</div>
        <div className="tw:row-start-3 tw:tabular-nums tw:@3xl:row-auto">{props.quantity}</div>
        <div className="tw:flex tw:items-center tw:justify-end tw:gap-1.5 tw:self-start tw:@3xl:self-center">
          <Button
            variant="tertiary"
            size="xs"
            isLoading={props.isBusy}
            disabled={props.isLocked}
            aria-label={t("tickets.editNamed", { name })}
            onClick={props.onEdit}
          >
            {t("common:edit")}
          </Button>
          {props.menu}
        </div>
      </div>
    </div>
  );
}
