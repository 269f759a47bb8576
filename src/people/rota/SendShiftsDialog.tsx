/*
 * Previews the e-mails of one day's shifts and sends them once confirmed. While open, it asks for
 * a summary, which gives how many people have an e-mail address, how many don't, and an example to
 * read. The confirming button posts the day alone; the texts aren't sent back from here. The
 * dialog closes when that has succeeded.
 */
import { useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { useCollection } from "@/workspace/useCollection";
import { holdsPlace, shifts } from "../shifts";
import { useStaffingLabels } from "./useStaffingLabels";
import { rotaPath, summariesQuery } from "./rota";

interface SendShiftsDialogProps {
  isOpen: boolean;
  eventId: string;
  day: string;
  onClose: () => void;
}

/** E-mails everybody their own shifts of a day. */
export function SendShiftsDialog({ isOpen, eventId, day, onClose }: SendShiftsDialogProps) {
  const { t, dayLabel, errorMessage } = useStaffingLabels();
  // The dialog is mounted together with the rota's buttons, so without `enabled` each visit to the
  // page would ask for the preview.
  const preview = useQuery({ ...summariesQuery(eventId, day), enabled: isOpen });
  // Stays 0 until the preview has come, which also keeps the confirming button disabled, as it
  // does when nobody has an address.
  const count = preview.data?.withEmail ?? 0;
  // What this screen knows of each loaded shift, whatever its day: id, version and who holds a
  // place. A person without an id is named instead, so an entry can look like ["s1", 3, ["p7",
  // "Sam"]].
  const told = useCollection(shifts).rows.map(({ id, version, assignments }) => [
    id,
    version,
    assignments.filter(holdsPlace).map(({ personId, personName }) => personId || personName),
  ]);
  // The number in the success text is the preview's, not one from the reply.
  const send = useWrite({
    isLetter: true,
    // `told` travels in the request's options beside the attempt, not in the body with the day.
    write: (_: void, attempt) => apiClient.post(`${rotaPath(eventId)}/summaries`, { day }, { ...attempt, tells: told }),
    refreshes: { path: rotaPath(eventId) },
    success: t("rota.toasts.shiftsSent", { count }),
    failure: errorMessage,
    onSuccess: onClose,
  });
  return (
    <BaseModal
      isOpen={isOpen}
      title={t("rota.sendShifts.title", { day: dayLabel(day) })}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" onClick={onClose}>
            {t("actions.cancel")}
          </Button>
          <Button disabled={!count} data-confirms isLoading={send.isPending} onClick={() => send.start()}>
            {t("rota.sendShifts.confirm", { count })}
          </Button>
        </>
      }
    >
      <LoadState of={preview} loading={<LoadingPanel title={t("rota.sendShifts.loading")} />}>
        {({ withEmail, withoutEmail, example }) =>
          withEmail ? (
            <div className="tw:flex tw:flex-col tw:gap-4">
              <p>{t("rota.sendShifts.summary", { count: withEmail })}</p>
              {withoutEmail > 0 && (
                <Callout iconName="warning">{t("rota.sendShifts.noEmail", { count: withoutEmail })}</Callout>
              )}
              {example && (
                <section className="tw:flex tw:flex-col tw:gap-2">
                  <span className="tw:text-sm tw:text-ink-soft">
                    {t("rota.sendShifts.example", { name: example.name })}
                  </span>
                  <div className="tw:rounded-card tw:border tw:border-line tw:bg-canvas tw:p-4 tw:wrap-anywhere">
                    <strong className="tw:font-medium">{example.subject}</strong>
                    <p className="tw:mt-2 tw:whitespace-pre-line">{example.body}</p>
                  </div>
                </section>
              )}
            </div>
          ) : (
            <Callout>{t("rota.sendShifts.nobody")}</Callout>
          )
        }
      </LoadState>
    </BaseModal>
  );
}
