/*
 * Lists the sessions under the day they fall on by the event's clock, with totals above them and,
 * for managers, the programme items that can still become sessions. Rows only report what was
 * pressed: the state behind the editor, the door and the notice is held here, and their dialogs
 * are rendered once, after the list. A move goes from a row through confirmSessionMove to the
 * shared actions and comes back as a notice. The sessions are a prop, so a change shows once the
 * parent passes a new list.
 */
import { useState } from "react";
import { isAbortError } from "@/kernel/api/failures";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { groupBy } from "@/kit/values/group-by";
import { sessionsWalkthrough } from "@/kit/walkthrough/definitions/site";
import { useSessionLabels } from "@/desks/useSessionLabels";
import { Part } from "@/kit/layout/Part";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { labelled } from "@/kit/values/labelled";
import { useRemoval } from "@/workspace/useRemoval";
import { toZonedInputValue } from "../event-clock";
import { programmingItems, type ProgrammingItemRecord } from "../programming-items";
import { pickableItems, type SessionRecord } from "../sessions";
import { useSessionActions, type SessionMove } from "./useSessionActions";
import { SessionAgendaRow } from "./SessionAgendaRow";
import { SessionDoorDialog } from "./SessionDoorDialog";
import { SessionEditor } from "./SessionEditor";

interface Notice {
  tone: "ok" | "error";
  text: string;
}

/** The sessions by day, with what can be done to each, and the talks that could become some. */
export function SessionsPane({ sessions }: { sessions: SessionRecord[] }) {
  const { timezone } = useOpenEvent();
  const { t, dayLabel } = useSessionLabels(timezone);
  const format = useFormat();
  const { eventId, canManage } = useWorkspace();
  // Needs both lists, because an item that already has its session is no longer offered.
  const agenda = pickableItems(useCollection(programmingItems).rows, sessions);
  const [notice, setNotice] = useState<Notice>();
  // One state serves both uses: a session is edited, an item is made into a new session. It is
  // spread into the editor as props, and undefined keeps the editor unmounted.
  const [editing, setEditing] = useState<{ session?: SessionRecord; item?: ProgrammingItemRecord }>();
  // Only the id is kept, and the record is looked up again on each render. An open door dialog
  // therefore follows a change of status, and goes away if the session leaves the list.
  const [doorId, setDoorId] = useState<string>();
  const atDoor = sessions.find(({ id }) => id === doorId);

  const { move, remove } = useSessionActions(eventId);

  // The old notice is cleared first, so that it can't be taken for the outcome of this move.
  async function confirmSessionMove(session: SessionRecord, to: SessionMove) {
    setNotice(undefined);
    try {
      await move({ session, to });
      setNotice({ tone: "ok", text: t(`moves.${to}.done`, { title: session.title }) });
    } catch (failure) {
      // The failure is claimed before the check for an abort, so an aborted move is claimed as
      // well, although it shows no notice.
      const text = claimFailure(failure) ?? t("errors.generic");
      if (!isAbortError(failure)) setNotice({ tone: "error", text });
    }
  }

  const removal = useRemoval({ remove }, ({ title }: SessionRecord) => ({
    title: t("list.deleteTitle", { title }),
    message: t("list.deleteBody"),
    label: t("list.delete"),
  }));

  // Sorting comes before grouping because the days are shown in the order groupBy returns them. A
  // session without a start sorts as "z", behind dates that begin with a digit. The first ten
  // characters of the zoned value are the day, so a session at 23:30 UTC on 1 June is listed under
  // 2 June where the event's clock is two hours ahead. toSorted leaves the prop untouched.
  const days = groupBy(
    sessions.toSorted((one, other) => (one.startsAt || "z").localeCompare(other.startsAt || "z")),
    ({ startsAt }) => toZonedInputValue(startsAt, timezone).slice(0, 10),
  );
  // Wider than the name suggests: everything that isn't cancelled, drafts included.
  const open = sessions.filter(({ status }) => status !== "cancelled");
  // Sums over the sessions that aren't cancelled. Capacities of 30, 20 and null make 50 places, as
  // a session without a limit adds nothing.
  const total = (countOf: (session: SessionRecord) => number) => open.reduce((sum, each) => sum + countOf(each), 0);
  // The picked total is left out as soon as one session has a null count, since the sum would then
  // look complete without being so. The entry becomes false and the filter drops it.
  const totals = [
    t("totals.sessions", { count: open.length }),
    t("totals.places", { count: total(({ capacity }) => capacity ?? 0) }),
    open.every(({ pickedCount }) => pickedCount !== null) &&
      t("totals.picked", { count: total(({ pickedCount }) => pickedCount ?? 0) }),
  ].filter(Boolean);

  // A failure gets the alert role, which screen readers announce at once, and a success only a
  // note. isOpening compares ids with the pending move's input, so just the row being moved shows
  // as busy.
  return (
    <>
      {notice && (
        <Callout
          role={notice.tone === "ok" ? "note" : "alert"}
          iconName={notice.tone === "ok" ? "tick-circle" : "error-circle"}
          onDismiss={() => setNotice(undefined)}
        >
          {notice.text}
        </Callout>
      )}
      {canManage && agenda.length > 0 && (
        <Card
          title={t("agenda.title")}
          subtitle={t("agenda.intro")}
          data-walkthrough={sessionsWalkthrough.anchors.agenda}
        >
          <ul>
            {agenda.map((item) => (
              <li
                key={item.id}
                className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-4 tw:gap-y-2 tw:border-t tw:border-line tw:py-2.5"
              >
                <span className="tw:min-w-0 tw:grow">
                  <span className="tw:font-medium tw:wrap-anywhere">{item.title}</span>
                  <span className="tw:block tw:text-sm tw:text-ink-soft">{format.venueTime(item.startAt)}</span>
                </span>
                <Button
                  size="sm"
                  variant="tertiary"
                  aria-label={labelled(t("agenda.pick"), item.title)}
                  onClick={() => setEditing({ item })}
                >
                  {t("agenda.pick")}
                </Button>
              </li>
            ))}
          </ul>
        </Card>
      )}
      {sessions.length ? (
        <div className="tw:flex tw:flex-col tw:gap-4" data-walkthrough={sessionsWalkthrough.anchors.list}>
          <p className="tw:text-ink-soft">{totals.join(" · ")}</p>
          {[...days].map(([day, ofDay]) => (
            <Part title={dayLabel(day)} key={day}>
              <SurfaceCard as="ul" className="tw:p-0 tw:md:p-0">
                {ofDay.map((session) => (
                  <SessionAgendaRow
                    key={session.id}
                    session={session}
                    isOpening={move.pendingInput?.session.id === session.id}
                    onMove={(to) => void confirmSessionMove(session, to)}
                    onDoor={() => setDoorId(session.id)}
                    onEdit={() => setEditing({ session })}
                    onDelete={() => removal.remove(session)}
                  />
                ))}
              </SurfaceCard>
            </Part>
          ))}
        </div>
      ) : (
        <EmptyState iconName="calendar-2" title={t("list.emptyTitle")} description={canManage && t("list.emptyBody")} />
      )}
      {editing && <SessionEditor {...editing} onClose={() => setEditing(undefined)} />}
      {atDoor && <SessionDoorDialog eventId={eventId} session={atDoor} onClose={() => setDoorId(undefined)} />}
      {move.dialog}
      {removal.dialog}
    </>
  );
}
