import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { FETCH_EVENT } from "@/kernel/events/event-actions";
import { useAppSelector } from "@/kernel/store/store";
import { CLIENT_SUPPORT_EMAIL } from "@/kernel/support";
import { Button } from "@/kit/actions/Button";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { mayOperateEvent } from "../container/event-access";
import type { Event } from "@/kernel/events/event";
import { StatusDialog } from "./StatusDialog";
import { useEventStatusActions, type StatusStep } from "./useEventStatusActions";

/** Postponing, cancelling and reinstating; whoever can't do one of them is told whom to write to. */
export function EventStatusCard({ event }: { event: Event }) {
  const { t } = useTranslation("events", { keyPrefix: "statusActions" });
  const user = useAppSelector((state) => state.auth.user);
  const actions = useEventStatusActions(event, user, () => FETCH_EVENT(event.id));
  const mayOperate = mayOperateEvent(event, user);
  const about = (isOpen: boolean, action: "Postpone" | "Cancel" | "Reinstate") =>
    isOpen ? t(`about${action}`) : t(`emailTo${action}`, { email: CLIENT_SUPPORT_EMAIL });
  const button = (name: Exclude<StatusStep["name"], "confirmPostpone">, label: string, disabled = false) => (
    <Button
      size="sm"
      variant={name === "cancel" ? "secondary" : "tertiary"}
      disabled={disabled}
      onClick={() => actions.setStep({ name })}
    >
      {t(label)}
    </Button>
  );

  return (
    <CollapsibleCard title={t("title")} icon="calendar-2" contentClassName="tw:divide-y tw:divide-line">
      {actions.eventCancelled ? (
        <Row text={about(actions.canReinstate, "Reinstate")}>
          {actions.canReinstate && button("reinstate", "reinstateEvent")}
        </Row>
      ) : (
        <>
          <Row text={about(mayOperate && !actions.postponeDisabled, "Postpone")}>
            {mayOperate && (
              <>
                {button(
                  "postpone",
                  actions.eventPostponed ? "updatePostponement" : "postponeEvent",
                  actions.postponeDisabled,
                )}
                {event.flagPostponedDateHidden && button("disclose", "discloseEventDate", actions.discloseDisabled)}
                {actions.eventPostponed &&
                  button("removePostponed", "removePostponedStatus", actions.removePostponedDisabled)}
              </>
            )}
          </Row>
          <Row text={about(mayOperate && !actions.cancelDisabled, "Cancel")}>
            {mayOperate && button("cancel", "cancelEvent", actions.cancelDisabled)}
          </Row>
        </>
      )}
      {actions.step && <StatusDialog key={actions.step.name} event={event} step={actions.step} actions={actions} />}
    </CollapsibleCard>
  );
}

const Row = ({ text, children }: { text: string; children: ReactNode }) => (
  <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-4 tw:gap-y-2 tw:py-3 tw:first:pt-0 tw:last:pb-0">
    <p className="tw:min-w-0 tw:grow tw:basis-72 tw:text-ink-soft">{text}</p>
    <div className="tw:flex tw:flex-wrap tw:gap-2">{children}</div>
  </div>
);
