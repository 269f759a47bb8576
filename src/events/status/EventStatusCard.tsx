/*
 * Offers the status changes an event allows and, where the viewer can't make one, shows the
 * support address instead. The event and user are turned into rules that decide which rows, texts
 * and buttons appear. Cancelling, disclosing the date and lifting a postponement start straight
 * from a button, while postponing and reinstating collect values in a form first. All of them go
 * through the same change object, whose own dialog is rendered at the end of the card.
 */
import { useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { FormDialog } from "@/kernel/form/FormDialog";
import { isCalledOff } from "@/kernel/events/event-time";
import { useAppSelector } from "@/kernel/store/store";
import { CLIENT_SUPPORT_EMAIL } from "@/kernel/support";
import { Button } from "@/kit/actions/Button";
import { CheckboxField } from "@/kit/form/fields";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { Callout } from "@/kit/status/Callout";
import { mayOperateEvent } from "../container/event-access";
import { PostponeDialog } from "./PostponeDialog";
import { hidesNewDate } from "./postponement";
import { StillToDo } from "./StillToDo";
import { statusRules } from "./status-rules";
import { useStatusChange } from "./useStatusChange";

/** Postponing, cancelling and reinstating; whoever can't do one of them is told whom to write to. */
export function EventStatusCard({ event }: { event: Event }) {
  const { t } = useTranslation("events", { keyPrefix: "statusActions" });
  const user = useAppSelector((state) => state.auth.user);
  // Set by the callback given to useStatusChange, so the list of things still to do shows only
  // after a change made from this card, not whenever a called-off event is opened. The box scrolls
  // into view through showInView, which is defined outside the component on purpose: React calls a
  // ref function again whenever its identity changes, so an inline one would scroll on every
  // render.
  const [hasChanged, setChanged] = useState(false);
  const change = useStatusChange(event, () => setChanged(true));
  // Only the two changes with a form of their own need this; the others call change.start and
  // leave the dialog to the change object.
  const [open, setOpen] = useState<"postpone" | "reinstate">();
  const close = () => setOpen(undefined);
  // A cancelled event gets the reinstate row alone, any other the postpone and cancel rows.
  const { isCancelled, isLocked, canReinstate } = statusRules(event, user);
  const mayOperate = mayOperateEvent(event, user);
  // Picks the explanation if the action is open to the viewer, otherwise the sentence with the
  // support address. For a locked event, an operator sees that address next to buttons that are
  // disabled rather than gone.
  const about = (isOpen: boolean, action: "Postpone" | "Cancel" | "Reinstate") =>
    isOpen ? t(`about${action}`) : t(`emailTo${action}`, { email: CLIENT_SUPPORT_EMAIL });
  // The lock doesn't apply once the event is cancelled: the only button left then is reinstating,
  // and canReinstate has already decided whether to show it.
  const button = (label: string, onClick: () => void, variant: "secondary" | "tertiary" = "tertiary") => (
    <Button size="sm" variant={variant} disabled={isLocked && !isCancelled} onClick={onClick}>
      {t(label)}
    </Button>
  );

  return (
    <CollapsibleCard title={t("title")} icon="calendar-2" contentClassName="tw:divide-y tw:divide-line">
      {/* Whoever has just changed it is here, far below the notice, which has pushed this card down. */}
      {isCalledOff(event) && hasChanged && (
        <div ref={showInView} className="tw:pb-3">
          <Callout role="status" iconName="warning">
            <StillToDo event={event} />
          </Callout>
        </div>
      )}
      {isCancelled ? (
        <Row text={about(canReinstate, "Reinstate")}>
          {canReinstate && button("reinstateEvent", () => setOpen("reinstate"))}
        </Row>
      ) : (
        <>
          <Row text={about(mayOperate && !isLocked, "Postpone")}>
            {mayOperate && (
              <>
                {button(event.flagPostponed ? "updatePostponement" : "postponeEvent", () => setOpen("postpone"))}
                {hidesNewDate(event) && button("discloseEventDate", () => change.start({ to: "disclose" }))}
                {event.flagPostponed && button("removePostponedStatus", () => change.start({ to: "removePostponed" }))}
              </>
            )}
          </Row>
          <Row text={about(mayOperate && !isLocked, "Cancel")}>
            {mayOperate && button("cancelEvent", () => change.start({ to: "cancel" }), "secondary")}
          </Row>
        </>
      )}
      {open === "postpone" && (
        <PostponeDialog event={event} onSubmit={(edit) => change({ to: "postpone", ...edit })} onClose={close} />
      )}
      {open === "reinstate" && (
        <FormDialog
          title={t("reinstateEvent")}
          submitLabel={t("reinstateConfirm")}
          initialValues={{ flagInvalidateResaleInvitations: false }}
          onSubmit={(values) => change({ to: "reinstate", ...values })}
          onClose={close}
        >
          <p>{t("reinstateWarning")}</p>
          <p>{t("reinstateLeavesOff")}</p>
          <CheckboxField name="flagInvalidateResaleInvitations" label={t("invalidateResaleInvitations")} />
        </FormDialog>
      )}
      {change.dialog}
    </CollapsibleCard>
  );
}

/** At once: the dialog that closes gives the focus back, which would stop a smooth scroll on its way. */
const showInView = (box: HTMLElement | null) => void box?.scrollIntoView({ block: "center" });

/**
 * The children may be false, when the viewer has no button for the action; the text then stands
 * alone in the row.
 */
const Row = ({ text, children }: { text: string; children: ReactNode }) => (
  <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-4 tw:gap-y-2 tw:py-3 tw:first:pt-0 tw:last:pb-0">
    <p className="tw:min-w-0 tw:grow tw:basis-72 tw:text-ink-soft">{text}</p>
    <div className="tw:flex tw:flex-wrap tw:gap-2">{children}</div>
  </div>
);
