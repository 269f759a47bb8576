/*
 * Turns a click in a list's buttons or menus into a write, a dialog or a call of the owner's seat
 * map handler. An action enters through `run`, which passes it to the newest `start`; that either
 * acts at once or puts a task into state, and `dialogOf` draws the dialog for that one task.
 * Activating and deactivating share one mutation, so `busyId` names the type while either is
 * pending. The caller has to place `dialogs` in its output, since confirmations and editors appear
 * nowhere else.
 */
import { useMutation, useQueryClient } from "@tanstack/react-query";
import { useCallback, useLayoutEffect, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { isEventCancelled } from "@/kernel/events/event-time";
import { notifyError, reportFailedWrite } from "@/kernel/store/notices";
import { whenWanted } from "@/kernel/when-wanted";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";
import { sentences } from "@/kit/values/sentences";
import { refreshInventory } from "../inventory-queries";
import { TicketTypesApi } from "../ticket-service";
import type { TicketKind, TicketType } from "../ticket-type";
import { DeleteTypeDialog } from "./DeleteTypeDialog";
import { KINDS } from "./kinds";
import type { Ordering } from "./ordering/useOrdering";
import { QuestionBody } from "./QuestionBody";
import { SoldOutDialog } from "./SoldOutDialog";

/**
 * The editor sits behind a dynamic import, so its module isn't loaded along with the list's own
 * code.
 */
const TypeEditor = whenWanted(async () => (await import("./TypeEditor")).TypeEditor);

export type TypeAction = "edit" | "duplicate" | "activate" | "deactivate" | "editSeatMap" | "soldOut" | "delete";

/** The dialog that is open. */
type Task =
  | { action: TypeAction; type: TicketType }
  | { action: "create" | "createSlots" | "saveOrder"; type?: undefined };

/**
 * The actions that have to wait while the list's order has unsaved changes. With such changes,
 * activating a ticket type still goes through, whereas activating a table opens the "saveOrder"
 * dialog instead.
 */
const NEED_SAVED_ORDER: Record<TicketKind, TypeAction[]> = {
  ticket: ["duplicate", "deactivate"],
  table: ["activate", "deactivate"],
};

interface Options {
  event: Event;
  kind: TicketKind;
  /** Those that are there already. */
  types: readonly TicketType[];
  /** Time slots have none, and so are never held up by an unsaved order. */
  ordering?: Ordering<TicketType>;
  onEditSeatMap?: (seatMapId: string) => void;
}

/** What the buttons and menus of a list do. The list places `dialogs` in its output. */
export function useTypeActions({ event, kind, types, ordering, onEditSeatMap }: Options) {
  const { t } = useTranslation("events", { keyPrefix: "eventTickets" });
  const client = useQueryClient();
  const [task, setTask] = useState<Task>();
  const close = () => setTask(undefined);
  const isCancelled = isEventCancelled(event);
  const hasUnsavedOrder = !!ordering?.isChanged;

  const reload = useMutation({
    mutationFn: () =>
      refreshInventory(client, event.id, kind === "table" ? ["tables"] : ["tickets", "tables", "slotGroups"]),
  });
  const switching = useMutation({
    mutationFn: ({ id, active }: { id: string; active: boolean }) =>
      reportFailedWrite(`type ${id}`, TicketTypesApi.updateTicketType(event.id, id, { attributes: { active } })),
    // Runs after a failure too, so that the list shows what the server holds either way. React
    // Query waits for a promise returned here before it ends the pending state, which keeps the
    // row busy until then.
    onSettled: () => refreshInventory(client, event.id, [KINDS[kind].list]),
  });
  const switchType = switching.mutate;

  function start(action: TypeAction, type: TicketType) {
    // The order of these checks matters: a cancelled event stops every action before anything is
    // written or opened, and the unsaved order is looked at before the switch that needs no
    // dialog.
    if (isCancelled) notifyError(t("cancelledEventRestriction"));
    else if (hasUnsavedOrder && NEED_SAVED_ORDER[kind].includes(action)) setTask({ action: "saveOrder" });
    else if (action === "activate") switchType({ id: type.id, active: true });
    else if (action !== "editSeatMap") setTask({ action, type });
    else if (type.seatMapId) onEditSeatMap?.(String(type.seatMapId));
    else notifyError(t("noSeatMapError"));
  }
  // Rows get one function for good, so that neither a move nor a dialog redraws hundreds of them.
  const latest = useRef(start);
  // Without a dependency list this runs after each render, so `run` works with the current event,
  // order and types although its own identity stays the same.
  useLayoutEffect(() => {
    latest.current = start;
  });
  const run = useCallback((action: TypeAction, type: TicketType) => latest.current(action, type), []);

  function dialogOf({ action, type }: Task) {
    if (action === "create" || action === "createSlots" || action === "edit" || action === "duplicate")
      return <TypeEditor event={event} kind={kind} purpose={action} type={type} types={types} onClose={close} />;
    if (action === "soldOut") return <SoldOutDialog event={event} type={type} types={types} onClose={close} />;
    if (action === "delete") return <DeleteTypeDialog eventId={event.id} kind={kind} type={type} onClose={close} />;
    // Deactivating writes only after this confirmation. The dialog closes once the write has
    // settled, whether it worked or not.
    if (action === "deactivate") {
      return (
        <ConfirmModal
          isOpen
          title={t("deactivateTitle")}
          confirmLabel={t("deactivateButton")}
          cancelLabel={t("cancelButton")}
          isLoading={switching.isPending}
          onConfirm={() => switchType({ id: type.id, active: false }, { onSettled: close })}
          onClose={close}
        >
          <QuestionBody type={type}>{sentences(t("deactivateMessage1"), t("deactivateMessage2"))}</QuestionBody>
        </ConfirmModal>
      );
    }
    // What is left is "saveOrder", because `start` never makes a task of "activate" or
    // "editSeatMap". Saving closes the dialog but doesn't resume the action that was held up; the
    // user has to choose it again.
    return (
      <ConfirmModal
        isOpen
        title={t("unsavedChangesTitle")}
        confirmLabel={t("saveChanges")}
        cancelLabel={t("cancelButton")}
        isLoading={ordering?.isSaving}
        onConfirm={() => ordering?.save().then(close)}
        onClose={close}
      >
        {t("unsavedChangesMessage")}
      </ConfirmModal>
    );
  }

  return {
    run,
    create: () => setTask({ action: "create" }),
    createSlots: () => setTask({ action: "createSlots" }),
    refresh: () => (hasUnsavedOrder ? setTask({ action: "saveOrder" }) : reload.mutate()),
    isRefreshing: reload.isPending,
    /** The type that is being switched on or off. */
    busyId: switching.isPending ? switching.variables.id : undefined,
    dialogs: task && dialogOf(task),
  };
}
