/*
 * Lists the invitations that wait for the user, and lets each be accepted or declined in its own
 * row. Accepting is first tried without a code; if the refusal calls for proof of the address, the
 * row sends a code and opens a dialog, which accepts again with the digits typed. The server's
 * list is the truth: after an answer or most refusals the query is invalidated, and a settled
 * invitation leaves by no longer being in it.
 */
import { useMutation, useQueryClient } from "@tanstack/react-query";
import { useId, useState } from "react";
import { useTranslation } from "react-i18next";
import { isOutcomeUnknown } from "@/kernel/api/failures";
import { brandKeys } from "@/kernel/brands/brand-service";
import { FETCH_EVENTS_INCREMENTAL } from "@/kernel/events/event-actions";
import { notifyError, notifySuccess } from "@/kernel/store/notices";
import { useAppSelector } from "@/kernel/store/store";
import { useFormat } from "@/kernel/format/useFormat";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Button } from "@/kit/actions/Button";
import { FormControl } from "@/kit/form/FormControl";
import { InlineAvatar } from "@/kit/display/InlineAvatar";
import { Input } from "@/kit/inputs/Input";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { NamedItem } from "@/kit/layout/NamedItem";
import { dashboardHomeWalkthrough } from "@/kit/walkthrough/definitions/account";
import {
  acceptInvitation,
  declineInvitation,
  invitationErrorKey,
  needsCode,
  pendingInvitationsKey,
  sendInvitationCode,
  type PendingInvitation,
} from "./pending-invitations";

export function YourInvitations({ invitations }: { invitations: readonly PendingInvitation[] }) {
  const { t } = useTranslation("home", { keyPrefix: "invitations" });
  return (
    <SurfaceCard
      as="section"
      aria-label={t("title")}
      data-walkthrough={dashboardHomeWalkthrough.anchors.yourInvitations}
    >
      <SectionHeader icon="invitation" title={t("title")} />
      <ul className="tw:mt-3 tw:flex tw:flex-col tw:gap-3">
        {invitations.map((invitation) => (
          <InvitationRow key={invitation.id} invitation={invitation} />
        ))}
      </ul>
    </SurfaceCard>
  );
}

/**
 * Holds the three requests of one invitation: accept, decline and send a code. While accepting or
 * declining runs, the other button is disabled, so the two can't cross.
 */
function InvitationRow({ invitation }: { invitation: PendingInvitation }) {
  const { id, resourceName: name, brandName, role, invitedBy, sentAt } = invitation;
  const { t } = useTranslation("home");
  const format = useFormat();
  const client = useQueryClient();
  const { confirm, dialog } = useConfirm();
  const [isAskingCode, setIsAskingCode] = useState(false);

  // Handlers return this promise so that the mutation stays pending, and its button loading, until
  // the list has been fetched again.
  const refreshList = () => client.invalidateQueries({ queryKey: pendingInvitationsKey });
  // Joining a team can bring new events and brands, so those are refreshed too, but only the
  // invitation list is waited for.
  function refreshAll() {
    void FETCH_EVENTS_INCREMENTAL();
    void client.invalidateQueries({ queryKey: brandKeys.all });
    return refreshList();
  }
  const explain = (failure: unknown) => t(`invitations.errors.${invitationErrorKey(failure)}`);
  // The list is fetched again after a refusal as well, since the invitation may no longer be
  // waiting.
  function showRefusal(failure: unknown) {
    notifyError(explain(failure));
    return refreshList();
  }

  const sending = useMutation({ mutationFn: sendInvitationCode });
  const declining = useMutation({
    mutationFn: () => declineInvitation(id),
    onSuccess: refreshList,
    onError: showRefusal,
  });
  const accepting = useMutation({
    // `code` is undefined on the first try and holds the digits when the dialog submits. The error
    // handler and `failure` tell the two cases apart by it.
    mutationFn: (code?: string) => acceptInvitation(id, code),
    onSuccess() {
      notifySuccess(t("invitations.joined", { name }));
      return refreshAll();
    },
    onError(failure, code) {
      // They may have joined all the same.
      if (isOutcomeUnknown(failure)) void refreshAll();
      // A failure with a code stays in the open dialog, as the error under its field, and needs no
      // notice.
      if (code) return;
      // Refusals that a code can't mend, such as "not_waiting", are shown as a notice and open no
      // dialog.
      if (!needsCode(failure)) return void showRefusal(failure);
      // The dialog opens before the code has been sent, so a failure to send it can be shown
      // there.
      setIsAskingCode(true);
      sending.mutate();
    },
  });

  async function decline() {
    const question = { title: t("invitations.declineTitle", { name }), message: t("invitations.declineMessage") };
    // Nothing is sent unless the user confirms.
    if (await confirm({ ...question, confirmLabel: t("invitations.decline"), tone: "danger" })) declining.mutate();
  }

  // After a try with a code, the error of that try counts; before it, the only error of interest
  // is that of sending the code. The refusal that opened the dialog is thereby not shown as a
  // mistake of the user's.
  const failure = accepting.variables ? accepting.error : sending.error;
  // An unknown role falls back to its raw name. Missing facts are filtered out before joining, so
  // no separator is left over: without a brand and an inviter, only the role and the time remain.
  const facts = [
    t(`common:teamInvitationRoles.${role}.title`, role),
    brandName,
    invitedBy && t("invitations.invitedBy", { name: invitedBy }),
    sentAt && format.relative(sentAt),
  ];
  return (
    <NamedItem as="li" aria-label={name} className="tw:flex tw:flex-wrap tw:items-center tw:gap-3">
      <InlineAvatar name={name} size={36} shape="rounded" ariaHidden />
      <div className="tw:min-w-0 tw:grow tw:basis-48">
        <p className="tw:font-medium tw:wrap-anywhere">{name}</p>
        <p className="tw:text-sm tw:text-ink-soft">{facts.filter(Boolean).join(" · ")}</p>
      </div>
      <div className="tw:ml-auto tw:flex tw:gap-2">
        <Button
          variant="tertiary"
          size="sm"
          isLoading={declining.isPending}
          disabled={accepting.isPending}
          onClick={decline}
        >
          {t("invitations.decline")}
        </Button>
        <Button
          size="sm"
          isLoading={accepting.isPending}
          disabled={declining.isPending}
          onClick={() => accepting.mutate(undefined)}
        >
          {t("invitations.accept")}
        </Button>
      </div>
      {dialog}
      {isAskingCode && (
        <CodeDialog
          error={failure && explain(failure)}
          isChecking={accepting.isPending}
          isSending={sending.isPending}
          onSubmit={accepting.mutate}
          onResend={() => {
            // The reset clears the variables along with the error, so `failure` turns to the
            // result of the new sending and a stale "wrong code" goes away.
            accepting.reset();
            sending.mutate();
          }}
          onClose={() => setIsAskingCode(false)}
        />
      )}
    </NamedItem>
  );
}

interface CodeDialogProps {
  /**
   * Null while there is nothing to explain.
   */
  error: string | null;
  isChecking: boolean;
  isSending: boolean;
  onSubmit: (code: string) => void;
  /**
   * Also clears the error of the last code, which the typed text outlives.
   */
  onResend: () => void;
  onClose: () => void;
}

/**
 * Keeps only the typed text itself; errors and progress come from the row. Closing it unmounts it,
 * so a reopened dialog starts with an empty field.
 */
function CodeDialog({ error, isChecking, isSending, onSubmit, onResend, onClose }: CodeDialogProps) {
  const { t } = useTranslation("home", { keyPrefix: "invitations" });
  const email = useAppSelector((state) => state.auth.user?.email);
  // Ties the submit button, which is passed in `actions` outside the form, to the form, and
  // prefixes the input's id.
  const id = useId();
  const [code, setCode] = useState("");
  return (
    <BaseModal
      isOpen
      size="sm"
      title={t("codeTitle")}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" isLoading={isSending} onClick={onResend}>
            {t("resend")}
          </Button>
          <Button type="submit" form={id} isLoading={isChecking} disabled={!code}>
            {t("accept")}
          </Button>
        </>
      }
    >
      <form
        id={id}
        onSubmit={(event) => {
          // Keeps the browser from submitting the form itself and reloading the page.
          event.preventDefault();
          // NFKC turns full-width digits into ASCII ones before everything else is dropped, so
          // "１２３ 456" and "123-456" both become "123456". In the other order, the full-width
          // digits would be lost.
          onSubmit(code.normalize("NFKC").replace(/\D/g, ""));
        }}
      >
        <p className="tw:mb-4 tw:text-ink-soft">{t("codeIntro", { email })}</p>
        <FormControl label={t("code")} htmlFor={`${id}-code`} error={error}>
          <Input
            id={`${id}-code`}
            data-autofocus
            inputMode="numeric"
            autoComplete="one-time-code"
            value={code}
            onChange={({ target }) => setCode(target.value)}
          />
        </FormControl>
      </form>
    </BaseModal>
  );
}
