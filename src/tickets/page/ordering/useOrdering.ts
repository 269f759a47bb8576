import { useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { reportFailedWrite } from "@/kernel/store/notices";
import { showToast } from "@/kit/popups/toast";
import {
  atPosition,
  inOrderOf,
  inSavedOrder,
  numbered,
  withMove,
  type Orderable,
  type OrderHistory,
} from "./order-history";

const NO_MOVES: OrderHistory = { snapshots: [], position: 0 };

export interface Ordering<Row> {
  rows: Row[];
  history: OrderHistory;
  isChanged: boolean;
  isSaving: boolean;
  move: (from: number, to: number) => void;
  goTo: (position: number) => void;
  /** Never rejects: a failure is shown, and the moves stay for another try. */
  save: () => Promise<void>;
}

/** The order of a list as the user drags it, with undo and redo. `send` resolves once `records` hold the new order. */
export function useOrdering<Row extends Orderable>(
  records: readonly Row[] | undefined,
  send: (order: ReturnType<typeof numbered>) => Promise<unknown>,
): Ordering<Row> {
  const { t } = useTranslation("events");
  const [history, setHistory] = useState(NO_MOVES);
  const [isSaving, setSaving] = useState(false);
  const moved = history.position > 0 ? history.snapshots[history.position] : undefined;
  const rows = useMemo(() => inOrderOf(moved ?? [], inSavedOrder(records ?? [])), [records, moved]);
  const ids = rows.map(({ id }) => id);

  return {
    rows,
    history,
    isChanged: history.position > 0,
    isSaving,
    move(from, to) {
      if (!isSaving) setHistory(withMove(history, ids, from, to));
    },
    goTo: (position) => setHistory(atPosition(history, position)),
    async save() {
      setSaving(true);
      try {
        await reportFailedWrite("order", send(numbered(ids)));
        setHistory(NO_MOVES);
        showToast(t("eventTickets.sortOrderSaved"));
      } catch {
        // The user has been told.
      }
      setSaving(false);
    },
  };
}
