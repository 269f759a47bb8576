/*
 * Lists passkeys from a query and offers to remove or add one. A removal goes from the row's
 * button through a confirmation to the mutation, reports by toast and then reloads the list.
 * Adding is left to `useAddPasskey`, whose failure appears above the add button instead of in a
 * toast.
 */
import { useMutation, useQuery } from "@tanstack/react-query";
import { FingerprintPattern } from "lucide-react";
import { useTranslation } from "react-i18next";
import { failureMessage } from "@/kernel/api/failures";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { LoadState } from "@/kit/status/LoadState";
import { showToast } from "@/kit/popups/toast";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { AuthLayoutWarning } from "./AuthLayoutWarning";
import { listPasskeys, passkeyKeys, removePasskey } from "./passkeys/passkey-service";
import { useAddPasskey } from "./passkeys/useAddPasskey";

/** The signed-in user's passkeys, to add to and remove from. Shown to those whom `usePasskeyAccess` admits. */
export function PasskeyList() {
  const { t } = useTranslation("auth");
  const format = useFormat();
  // Coming back from the browser in which one was added shows it.
  const passkeys = useQuery({ queryKey: passkeyKeys.list, queryFn: listPasskeys, refetchOnWindowFocus: "always" });
  const { add, isRunning, failure } = useAddPasskey();
  // `confirm` gives the answer as a promise, while `dialog` is the element to render; it stands at
  // the end of the markup below.
  const { confirm, dialog } = useConfirm();
  // One mutation serves all the rows. Its `variables` hold the id last passed to `mutate`, and
  // comparing that with the row's id makes just the clicked row's button show the loading state.
  const removal = useMutation({
    mutationFn: removePasskey,
    onSuccess: () => showToast(t("passkeys.list.removed")),
    onError: (error) => showToast(failureMessage(error, t("passkeys.list.removeFailed")), "error"),
    // Runs after a failure too, since the list on screen may then be out of date. The returned
    // promise keeps the mutation pending until the reload ends, so the button stays busy as long
    // as its row may still vanish.
    onSettled: () => passkeys.refetch(),
  });

  // Nothing is sent unless the user agrees. `mutate` returns no promise and hands errors to
  // `onError`, so the click handler can drop this function's promise.
  async function remove(id: string): Promise<void> {
    const title = t("passkeys.list.remove");
    if (await confirm({ title, message: t("passkeys.list.removeExplain"), confirmLabel: title, tone: "danger" }))
      removal.mutate(id);
  }

  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <LoadState of={passkeys} empty={<p className="tw:text-ink-soft">{t("passkeys.list.none")}</p>}>
        {(rows) => (
          <ul className="tw:divide-y tw:divide-line tw:rounded-control tw:border tw:border-line">
            {rows.map(({ id, name, createdAt }) => (
              <li key={id} className="tw:flex tw:items-center tw:gap-3 tw:px-3 tw:py-2.5">
                <FingerprintPattern aria-hidden size={20} className="tw:shrink-0 tw:text-ink-soft" />
                <div className="tw:min-w-0 tw:grow">
                  <p className="tw:truncate tw:font-medium">{name}</p>
                  <p className="tw:text-xs tw:text-ink-soft">
                    {t("passkeys.list.addedOn", { date: format.day(createdAt) })}
                  </p>
                </div>
                <Button
                  variant="ghost"
                  size="icon"
                  aria-label={t("passkeys.list.remove")}
                  isLoading={removal.isPending && removal.variables === id}
                  onClick={() => void remove(id)}
                >
                  <Icon name="trash" />
                </Button>
              </li>
            ))}
          </ul>
        )}
      </LoadState>
      {failure && <AuthLayoutWarning>{failure}</AuthLayoutWarning>}
      <Button variant="tertiary" className="tw:self-start" isLoading={isRunning} onClick={add}>
        {t("passkeys.prompt.add")}
      </Button>
      {dialog}
    </div>
  );
}
