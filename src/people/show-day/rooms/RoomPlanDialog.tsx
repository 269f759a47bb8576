/*
 * Asks the server for a room proposal for the given day, shows it in a dialog and saves the
 * bookings that are handed back from there. The answer splits in two: the bookings become the
 * dialog's rows, and the names that got no room become a warning. Saving posts to a path below the
 * one the proposal came from, refreshes the bookings and the show day, then shows a toast and
 * closes the dialog.
 */
import { useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { flag, list, number, readAnswer, record, text, toSnakeCase, type Infer } from "@/kernel/api/record";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import { showToast } from "@/kit/popups/toast";
import { Badge } from "@/kit/badges/Badge";
import { Callout } from "@/kit/status/Callout";
import { comma } from "@/kit/values/sentences";
import { showDayPath } from "../../cues";
import { useShowDayLabels } from "../useShowDayLabels";
import { ProposalDialog } from "../ProposalDialog";
import { describeShowDayFailure } from "../run-of-show";

const PlannedRoom = record({
  talentBookingId: number,
  performerName: text,
  roomId: number,
  roomName: text,
  startsAt: text,
  endsAt: text,
  isHeadliner: flag,
});
type PlannedRoom = Infer<typeof PlannedRoom>;
const RoomPlan = record({ bookings: list(PlannedRoom), unplaced: list(record({ name: text })) });

/** Orin's rooms for the acts of a day that have none. */
export function RoomPlanDialog({ day, onClose }: { day: string; onClose: () => void }) {
  const { t, clocks } = useShowDayLabels();
  const { id: eventId } = useOpenEvent();
  const path = `event/${eventId}/dressing-rooms/plan`;
  // The proposal comes from a POST but is held as a query. The infinite staleTime keeps a window
  // focus or a remount from replacing the rows while somebody decides on them, and the gcTime of 0
  // drops the answer once the dialog is gone, so that the next opening asks anew.
  const plan = useQuery({
    queryKey: ["dressing-room-plan", eventId, day],
    queryFn: async () => readAnswer(RoomPlan, await apiClient.post(path, { day })),
    gcTime: 0,
    staleTime: Infinity,
  });
  // Undefined until the plan arrives, and an empty string when everybody got a room; both are
  // falsy, so no warning is drawn.
  const unplaced = plan.data?.unplaced.map(({ name }) => name).join(comma());
  const save = useWrite({
    write: async (bookings: PlannedRoom[], attempt) =>
      readAnswer(
        record({ saved: number, skipped: number }),
        await apiClient.post(`${path}/save`, { bookings: bookings.map(toSnakeCase) }, attempt),
      ),
    refreshes: { path: [`event/${eventId}/dressing-room-bookings`, showDayPath(eventId)] },
    failure: describeShowDayFailure,
    onSuccess({ saved, skipped }) {
      // With 3 saved and 1 skipped this gives the warning "planSavedSkipped"; with 4 and 0, the
      // success "planSaved".
      const key = skipped ? "planSavedSkipped" : "planSaved";
      showToast(t(`dressingRooms.toasts.${key}`, { saved, skipped }), skipped ? "warning" : "success");
      onClose();
    },
  });
  // Serves twice: below the intro when there are rows, and in place of the "nothing to do" message
  // when there are none.
  const notPlaced = unplaced && (
    <Callout iconName="warning">
      <p>{t("dressingRooms.plan.unplaced", { names: unplaced })}</p>
    </Callout>
  );
  return (
    <ProposalDialog
      title={t("dressingRooms.plan.title")}
      proposals={{ ...plan, data: plan.data?.bookings }}
      working={t("dressingRooms.plan.working")}
      intro={
        <div className="tw:flex tw:flex-col tw:gap-3">
          {t("dressingRooms.plan.intro")}
          {notPlaced}
        </div>
      }
      empty={notPlaced || <Callout>{t("dressingRooms.plan.nothingToDo")}</Callout>}
      label={({ performerName, roomName }) => `${performerName} → ${roomName}`}
      aside={(booking) => (
        <>
          {booking.isHeadliner && <Badge size="small" text={t("dressingRooms.plan.headliner")} />}
          <span className="tw:tabular-nums">{clocks(booking)}</span>
        </>
      )}
      saveLabel={(rooms) => t("dressingRooms.plan.save", { rooms })}
      isSaving={save.isPending}
      onSave={save.start}
      onClose={onClose}
    />
  );
}
