/*
 * Shows how many wallet passes an event has issued and offers to message their holders or revoke
 * the passes. The counts come from a query, and each action is a dialog whose form is submitted to
 * a write on the same API path. Both writes name the event as what they refresh. If revoking also
 * turns the feature off, the parent is told, since the settings form belongs to it and not to this
 * component.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { toFiniteNumber } from "@/kernel/api/loose-values";
import { contentOf, number, readAnswer, record } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { CheckboxField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { Note } from "../cards/Note";

const Stats = record({ apple: number, google: number, revoked: number });
const Reach = record({ count: number });

/**
 * onWalletPassesTurnedOff runs after a successful revocation in which the user also chose to
 * disable the feature, and not after a plain one.
 */
interface WalletPassOperationsProps {
  eventId: string;
  onWalletPassesTurnedOff: () => void;
}

/** The passes that have been issued, and what can be done with them. */
export function WalletPassOperations({ eventId, onWalletPassesTurnedOff }: WalletPassOperationsProps) {
  const { t } = useTranslation("events", { keyPrefix: "eventSettings" });
  const format = useFormat();
  // The common base of the stats, message and revoke addresses. It contains the event id, so it
  // also tells one event's messages from another's in the write's once key.
  const path = `events/${eventId}/wallet-passes`;
  const stats = useQuery(recordQuery({ path: `${path}/stats`, of: Stats }));
  // One state for both dialogs, so at most one of them is open.
  const [dialog, setDialog] = useState<"message" | "revoke">();
  const close = () => setDialog(undefined);

  const send = useWrite({
    async write(message: { title: string; body: string }, attempt) {
      const answer = await apiClient.post(`${path}/message`, message, attempt);
      // The answer's content may be the number itself or a record with a count, and both end up as
      // { count }. The comparison with null is deliberate: a count of 0 is a valid answer, and a
      // test for truthiness would send it on to be read as a record.
      const count = toFiniteNumber(contentOf(answer.data));
      return count === null ? readAnswer(Reach, answer) : { count };
    },
    // The key consists of the event's path and the text, so an edited message, or the same one for
    // another event, has a different key.
    once: (message) => [path, message],
    refreshes: { eventId },
    // Reports the count from the server's answer, not the sum of the figures on display, which may
    // be older.
    success: ({ count }) => t("walletMessageSuccess", { count }),
  });
  const revoke = useWrite({
    // The understood checkbox exists only for the form, which requires it before submitting. It is
    // left out of the request, and alsoDisable alone is sent.
    write: ({ alsoDisable }: { understood: boolean; alsoDisable: boolean }, attempt) =>
      apiClient.post(`${path}/revoke`, { alsoDisable }, attempt),
    refreshes: { eventId },
    // Reads the choice from the submitted values, because the server's answer isn't looked at
    // here.
    onSuccess: (_, { alsoDisable }) => alsoDisable && onWalletPassesTurnedOff(),
    success: t("walletRevokeSuccess"),
  });
  // Counts Apple and Google passes but not revoked ones: with 0, 0 and 12 revoked, both buttons
  // are disabled. While there are no figures, whether still loading or failed, it is false, so a
  // failed count doesn't block the actions.
  const hasNone = !!stats.data && stats.data.apple + stats.data.google === 0;

  return (
    <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-4 tw:border-t tw:border-line tw:pt-4">
      <div className="tw:grow">
        <LoadState of={stats} loading={<LoadingPanel rows={1} />} failedTitle={t("wallet.statsFailed")}>
          {(counts) => (
            <dl className="tw:flex tw:gap-6">
              {(["apple", "google", "revoked"] as const).map((kind) => (
                <div key={kind}>
                  <dt className="tw:text-xs tw:text-ink-soft">{t(`wallet.${kind}`)}</dt>
                  <dd className="tw:text-lg tw:font-semibold tw:tabular-nums">{format.number(counts[kind])}</dd>
                </div>
              ))}
            </dl>
          )}
        </LoadState>
      </div>
      <div className="tw:flex tw:flex-wrap tw:gap-2">
        <Button variant="tertiary" size="sm" disabled={hasNone} onClick={() => setDialog("message")}>
          {t("wallet.message")}
        </Button>
        <Button variant="tertiary" size="sm" disabled={hasNone} onClick={() => setDialog("revoke")}>
          {t("wallet.revoke")}
        </Button>
      </div>
      <FormDialog
        isOpen={dialog === "message"}
        title={t("wallet.message")}
        submitLabel={t("wallet.send")}
        initialValues={{ title: "", body: "" }}
        onSubmit={send}
        onClose={close}
      >
        <Note>{t("wallet.messageIntro")}</Note>
        <TextField name="title" label={t("wallet.messageTitle")} isFirst />
        <TextAreaField name="body" label={t("wallet.messageBody")} required />
      </FormDialog>
      <FormDialog
        isOpen={dialog === "revoke"}
        title={t("wallet.revokeTitle")}
        submitLabel={t("wallet.revoke")}
        tone="danger"
        draftName={false}
        initialValues={{ understood: false, alsoDisable: false }}
        onSubmit={revoke}
        onClose={close}
      >
        <p>{t("wallet.revokeIntro")}</p>
        <CheckboxField name="understood" label={t("wallet.understood")} required={t("wallet.understoodRequired")} />
        <CheckboxField name="alsoDisable" label={t("wallet.alsoDisable")} />
      </FormDialog>
    </div>
  );
}
