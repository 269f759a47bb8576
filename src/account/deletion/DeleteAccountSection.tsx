/*
 * Deletes the user's account in two steps: a click asks the server what stands in the way, and
 * only an empty list opens the dialog in which the user types their email address. The check
 * mutation holds the state for both outcomes, as its data shows either the blockers or the dialog,
 * and resetting it closes the dialog. After the deletion the user is led to the page that confirms
 * it.
 */
import { useMutation } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { AuthForm } from "@/auth/AuthForm";
import { EmailField } from "@/auth/fields";
import { failureStatus } from "@/kernel/api/failures";
import type { SessionUser } from "@/kernel/session/session-user";
import { reportApiError } from "@/kernel/store/notices";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { useHasEarned } from "@/promoters/useHasEarned";
import { ACCOUNT_DELETED, DELETE_ACCOUNT } from "../settings/account";
import { FormButtons } from "../settings/FormButtons";
import { AccountDeletionBlockers } from "./AccountDeletionBlockers";
import { deleteAccount, fetchDeletionBlockers } from "./deletion-service";

export function DeleteAccountSection({ user: { id, email } }: { user: SessionUser }) {
  const { t } = useTranslation("auth");
  const navigate = useNavigate();
  // A failed check leaves no data, so neither the dialog nor the blockers appear.
  const check = useMutation({ mutationFn: fetchDeletionBlockers, onError: (failure) => reportApiError(failure) });

  // Before the check and after a reset the length is undefined, which isn't 0, so the dialog stays
  // shut.
  const isAsking = check.data?.length === 0;
  const hasEarned = useHasEarned(isAsking);

  async function remove({ ownEmail }: { ownEmail: string }): Promise<void> {
    try {
      await deleteAccount(ownEmail.trim());
    } catch (failure) {
      // The failure ends in this branch, so the navigation below follows only a deletion that went
      // through. On a 409 the new check drops the old empty list, which closes the dialog, and
      // whatever it finds appears in the section.
      reportApiError(failure, t("accountDeletion.failed"));
      // Something has come to stand in the way since the check.
      if (failureStatus(failure) === 409) check.mutate();
      return;
    }
    // That page signs out: on this one a signed-out user would be sent to sign in.
    await navigate(`/${ACCOUNT_DELETED}`, { replace: true, state: id });
  }

  // Case and outer blanks don't matter here, but remove only trims: capitals that were typed reach
  // the server as they are.
  const isOwn = (typed: string) => typed.trim().toLowerCase() === email.toLowerCase();
  return (
    <Card
      id={DELETE_ACCOUNT}
      icon="trash"
      title={t("deleteAccount")}
      aria-label={t("deleteAccount")}
      subtitle={t("accountDeletion.description")}
      className="tw:scroll-mt-20"
      contentClassName="tw:flex tw:flex-col tw:gap-3"
    >
      {!!check.data?.length && <AccountDeletionBlockers blockers={check.data} />}
      <Button variant="secondary" fitContent isLoading={check.isPending} onClick={() => check.mutate()}>
        {t("deleteAccount")}
      </Button>
      <BaseModal isOpen={isAsking} onClose={check.reset} destroyOnClose isQuestion size="sm" title={t("deleteAccount")}>
        <AuthForm
          initialValues={{ ownEmail: "" }}
          validate={({ ownEmail }) => ({ ownEmail: isOwn(ownEmail) ? undefined : t("accountDeletion.wrongEmail") })}
          onSubmit={remove}
        >
          <p className="tw:text-ink-soft">{t("deleteAccountConfirm")}</p>
          {hasEarned && <p className="tw:text-ink-soft">{t("accountDeletion.commissionFirst")}</p>}
          <EmailField
            data-autofocus
            name="ownEmail"
            label={t("accountDeletion.typeEmail")}
            hint={email}
            autoComplete="off"
          />
          <FormButtons
            isDanger
            submitLabel={t("accountDeletion.confirm")}
            onCancel={check.reset}
            className="tw:justify-end"
          />
        </AuthForm>
      </BaseModal>
    </Card>
  );
}
