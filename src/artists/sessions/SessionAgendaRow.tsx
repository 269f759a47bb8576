/*
 * Draws one session as a list item: its time, title, state and places on one side, the buttons for
 * it on the other. Two separate rules choose the buttons. Opening, editing, finishing and
 * cancelling follow a list of allowed actions, whereas the door and deletion follow the status and
 * whether the session is editable. The row changes nothing itself; each press is handed to a
 * callback of the parent.
 */
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { useSessionLabels } from "@/desks/useSessionLabels";
import { NamedItem } from "@/kit/layout/NamedItem";
import { useWorkspace } from "@/workspace/useWorkspace";
import type { SessionRecord } from "../sessions";
import type { SessionMove } from "./useSessionActions";

/** What can be done with a session where the platform doesn't say it. */
const USUAL_ACTIONS: Partial<Record<string, string[]>> = {
  draft: ["open", "edit", "cancel"],
  open: ["edit", "finish", "cancel"],
};

interface SessionAgendaRowProps {
  session: SessionRecord;
  /** It is being opened for picking. */
  isOpening: boolean;
  /**
   * Called with "open", "finish" or "cancel", each only when the list of actions holds that word.
   */
  onMove: (move: SessionMove) => void;
  /**
   * Offered for an editable session in any status but cancelled, whatever the allowed actions say.
   */
  onDoor: () => void;
  onEdit: () => void;
  /**
   * Offered only once an editable session is cancelled, so a session that isn't has to be
   * cancelled before this row lets it be deleted.
   */
  onDelete: () => void;
}

export function SessionAgendaRow({ session, isOpening, onMove, onDoor, onEdit, onDelete }: SessionAgendaRowProps) {
  const { t, timeRangeLabel, kindLabel, stateOf } = useSessionLabels(useOpenEvent().timezone);
  const { title, status, room, track, capacity, pickedCount: picked } = session;
  const { canManage } = useWorkspace();
  // The platform's list wins whenever there is one, even an empty one, which leaves no action at
  // all. Only null falls back to the usual actions, and then only for those who can manage. A
  // status without an entry there, such as finished, ends as an empty list, so the lookup below
  // always has an array.
  const actions = (session.allowedActions ?? (canManage && USUAL_ACTIONS[status])) || [];
  const allows = (action: string) => actions.includes(action);
  // A missing room or an empty track is filtered out, so that no separator is left standing beside
  // a gap.
  const facts = [kindLabel(session.kind), room?.name, track && t("list.track", { track })].filter(Boolean);
  // Null and zero differ here: a null count of picks means that it isn't known, a null capacity
  // that there is no limit. With neither the result is false and no line is drawn.
  function placesText() {
    if (picked === null) return capacity !== null && t("totals.places", { count: capacity });
    // Without a limit only the picks are told, say 12; with a capacity of 20 both numbers go into
    // the text, and the bar below stands at 60 percent. A capacity of 0 still gets its text but no
    // bar, which would divide by zero.
    return capacity === null ? t("totals.picked", { count: picked }) : t("list.places", { count: capacity, picked });
  }
  // Used twice, as the visible line and as the spoken label of the bar, so the two can't disagree.
  const places = placesText();
  return (
    <NamedItem
      as="li"
      aria-label={title}
      className="tw:flex tw:flex-col tw:gap-3 tw:border-t tw:border-line tw:px-4 tw:py-4 tw:first:border-0 tw:md:flex-row tw:md:items-center"
    >
      <div className="tw:flex tw:min-w-0 tw:grow tw:flex-col tw:gap-1">
        <div className="tw:text-sm tw:text-ink-soft">{timeRangeLabel(session) || t("time.noTime")}</div>
        <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:gap-y-1">
          <span className="tw:font-medium tw:text-ink tw:wrap-anywhere">{title}</span>
          <StatusBadge
            size="small"
            status={stateOf(session)}
            texts="eventSessions:states"
            exceptions={{ open: "success", full: "orin" }}
          />
        </div>
        <div className="tw:text-sm tw:text-ink-soft">{facts.join(" · ")}</div>
        {!!capacity && picked !== null && status !== "cancelled" && (
          <ProgressBar
            size="thin"
            hasDotAtZero={false}
            value={(picked / capacity) * 100}
            ariaLabel={places || undefined}
            className="tw:mt-1 tw:max-w-80"
          />
        )}
        {places && status !== "cancelled" && <div className="tw:text-sm tw:text-ink-soft">{places}</div>}
        {session.agendaTimeMoved && <Badge size="small" variant="pending" text={t("list.agendaMoved")} />}
        {!session.editable && <div className="tw:text-sm tw:text-ink-faint">{t("list.readOnly")}</div>}
      </div>
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:md:justify-end">
        {allows("open") && (
          <Button size="sm" variant="tertiary" data-confirms isLoading={isOpening} onClick={() => onMove("open")}>
            {t("moves.open.label")}
          </Button>
        )}
        {status !== "cancelled" && session.editable && (
          <Button size="sm" variant="tertiary" onClick={onDoor}>
            {t("list.door")}
          </Button>
        )}
        {allows("edit") && (
          <Button size="sm" variant="tertiary" onClick={onEdit}>
            {t("list.edit")}
          </Button>
        )}
        {allows("finish") && (
          <Button size="sm" variant="tertiary" onClick={() => onMove("finish")}>
            {t("moves.finish.label")}
          </Button>
        )}
        {allows("cancel") && (
          <Button size="sm" variant="tertiary" onClick={() => onMove("cancel")}>
            {t("moves.cancel.label")}
          </Button>
        )}
        {status === "cancelled" && session.editable && (
          <Button size="sm" variant="tertiary" onClick={onDelete}>
            {t("list.delete")}
          </Button>
        )}
      </div>
    </NamedItem>
  );
}
