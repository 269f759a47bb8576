/*
 * Shows one file request in a side drawer: its status and key facts, a card for each team asked,
 * and its history. What is shown comes from the request passed in, and the drawer keeps no copy,
 * so a change appears once the parent passes a newer one. Whether the status is "open" decides
 * most of the rest: which way the first footer button works, whether reminders are offered, and
 * what the cards are told.
 */
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Drawer } from "@/kit/dialogs/Drawer";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { Part } from "@/kit/layout/Part";
import { useFileRequestLabels } from "@/site/useEquipmentLabels";
import { owesFile, type FileRequest } from "./file-requests";
import { RequestTargetCard } from "./RequestTargetCard";
import { useFileRequestMutations } from "./useFileRequestMutations";

/**
 * The parent owns both the editing and the closing. Closing or reopening the request doesn't call
 * onClose here, so the drawer stays up after either.
 */
interface FileRequestDrawerProps {
  request: FileRequest;
  onEdit: () => void;
  onClose: () => void;
}

export function FileRequestDrawer({ request, onEdit, onClose }: FileRequestDrawerProps) {
  const { t, dateTimeLabel, moneyLabel, historyLabel, actorLabel } = useFileRequestLabels();
  // The one footer button starts close or reopen by the current status, and shows as loading while
  // either is pending, so it doesn't matter if the status changes before the call is done.
  const { close, reopen, remind } = useFileRequestMutations();
  const {
    id: requestId,
    title,
    details,
    dueAt,
    remindDays,
    minimumCover,
    currency,
    status,
    targets,
    history,
  } = request;
  const isOpen = status === "open";
  // A reminder goes only to teams that still owe a file and have already been sent the request.
  // With four targets, three of them owing and one of those with no sentAt, the button counts two
  // and sends those two ids. With none left the button isn't drawn.
  const toRemind = isOpen ? targets.filter((target) => owesFile(target) && target.sentAt !== null) : [];
  // Facts that don't apply are false or null and are filtered out before the rest are joined. The
  // two numbers are compared with null and not tested for truth, so a value of 0 is still shown.
  // Without a due time there is no line about reminders, even if remindDays is set.
  const facts = [
    dueAt ? t("drawer.due", { when: dateTimeLabel(dueAt) }) : t("drawer.noDue"),
    dueAt && remindDays !== null && t("drawer.reminds", { count: remindDays }),
    minimumCover !== null && t("drawer.cover", { amount: moneyLabel(minimumCover, currency) }),
  ];
  return (
    <Drawer
      open
      isBodyTabStop
      title={title}
      closeLabel={t("actions.close")}
      panelClassName="tw:w-[560px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
      footer={
        <>
          <Button
            variant="tertiary"
            className="tw:mr-auto"
            data-confirms
            isLoading={close.isPending || reopen.isPending}
            onClick={() => (isOpen ? close : reopen).start(request)}
          >
            {t(isOpen ? "actions.closeRequest" : "actions.reopen")}
          </Button>
          <Button variant="tertiary" onClick={onEdit}>
            {t("actions.edit")}
          </Button>
          {toRemind.length > 0 && (
            <Button
              data-confirms
              isLoading={remind.isPending}
              onClick={() => remind.start({ requestId, targetIds: toRemind.map(({ id }) => id), kind: "reminder" })}
            >
              {t("actions.remindAll", { count: toRemind.length })}
            </Button>
          )}
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:items-start tw:gap-2">
        <StatusBadge status={status} texts="eventFileRequests:status" />
        <p>{facts.filter(Boolean).join(" · ")}</p>
        {details && <p className="tw:wrap-anywhere tw:whitespace-pre-line tw:text-ink-soft">{details}</p>}
      </div>
      <Part title={t("drawer.teams")}>
        {targets.map((target) => (
          <RequestTargetCard key={target.id} target={target} isOpen={isOpen} />
        ))}
      </Part>
      <Part title={t("drawer.history")}>
        <Timeline ariaLabel={t("drawer.history")}>
          {history.toReversed().map((entry, place) => {
            // toReversed gives a new array, so the request's own history keeps its order while the
            // last entry is drawn first.
            const what = historyLabel(entry);
            // An entry without a team shows only what happened.
            const team = entry.organisationName;
            return (
              <TimelineItem
                key={place}
                spacing="compact"
                title={team ? t("drawer.historyOf", { what, team }) : what}
                timestamp={dateTimeLabel(entry.createdAt)}
                meta={actorLabel(entry)}
              />
            );
          })}
        </Timeline>
      </Part>
    </Drawer>
  );
}
