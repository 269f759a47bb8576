/*
 * Asks before a batch of passes is issued, sends the batch, and then tells in the same dialog how
 * many were issued and how many were held back for which reason. The stored result switches
 * between the two views: while it is unset, the names and the confirm button stand; once a write
 * resolves, the outcome takes their place. From there the passes over a quota can be sent once
 * more with leave to pass it, and the answer to that write replaces the first.
 */
import { useState } from "react";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Callout } from "@/kit/status/Callout";
import { groupBy } from "@/kit/values/group-by";
import { useNamesInShort } from "@/workspace/useNamesInShort";
import type { PassRecord } from "../passes";
import { usePassesLabels } from "../usePassesLabels";
import type { IssueInput, IssueResult, PassWrites } from "./pass-writes";

interface IssuePassesDialogProps {
  passes: PassRecord[];
  /**
   * Called to send a batch, and also read for isPending, which sets both the first confirm button
   * and the one for passes over quota to loading.
   */
  issue: PassWrites["issue"];
  onClose: () => void;
}

/** Issues passes, and tells which were held back. Those over a quota can be issued all the same. */
export function IssuePassesDialog({ passes, issue, onClose }: IssuePassesDialogProps) {
  const { t } = usePassesLabels();
  // What has been issued no longer stands in the list's selection.
  const [chosen] = useState(passes);
  // Holds the last answer, not a sum. If 10 are sent, 7 are issued and 3 are over quota, then
  // sending those 3 again shows the outcome of the 3 alone.
  const [result, setResult] = useState<IssueResult>();
  const inShort = useNamesInShort();
  const count = chosen.length;
  const withoutEmail = chosen.filter(({ email }) => !email).length;
  // Pairs of a reason and its skipped passes, one line each: two over quota and one for another
  // reason give two lines, counting 2 and 1. Before the first result there are no pairs.
  const heldBack = groupBy(result?.skipped ?? [], ({ reason }) => reason);
  // Passes held back for another reason stay out of the second call. With no ids here, its button
  // is not drawn.
  const overQuota = (result?.skipped ?? []).filter(({ reason }) => reason === "over_quota").map(({ id }) => id);
  // A failure is told by the write, and leaves the dialog as it is.
  const run = (input: IssueInput) => void issue(input).then(setResult, () => {});

  return (
    <BaseModal
      isOpen
      size="md"
      title={t("issue.title", { count })}
      onClose={onClose}
      actions={
        result ? (
          <>
            {overQuota.length > 0 && (
              <Button
                variant="tertiary"
                data-confirms
                isLoading={issue.isPending}
                onClick={() => run({ passIds: overQuota, mayPassQuota: true })}
              >
                {t("issue.anyway", { count: overQuota.length })}
              </Button>
            )}
            <Button onClick={onClose}>{t("actions.done")}</Button>
          </>
        ) : (
          <>
            <Button variant="tertiary" onClick={onClose}>
              {t("actions.cancel")}
            </Button>
            <Button
              data-confirms
              isLoading={issue.isPending}
              onClick={() => run({ passIds: chosen.map(({ id }) => id) })}
            >
              {t("issue.confirm", { count })}
            </Button>
          </>
        )
      }
    >
      {result ? (
        <output className="tw:flex tw:flex-col tw:gap-3">
          <p className="tw:font-medium">{t("issue.done", { count: result.issued })}</p>
          {heldBack.length > 0 && (
            <div>
              <h3 className="tw:text-base tw:font-semibold">{t("issue.heldBack")}</h3>
              <ul>
                {heldBack.map(([reason, skipped]) => (
                  <li key={reason}>
                    {t("issue.reasonLine", {
                      count: skipped.length,
                      reason: t([`skipped.${reason}`, "skipped.other"]),
                    })}
                  </li>
                ))}
              </ul>
            </div>
          )}
        </output>
      ) : (
        <div className="tw:flex tw:flex-col tw:gap-3">
          <p className="tw:font-medium">{inShort(chosen.map(({ personName }) => personName))}</p>
          <p>{t("issue.body", { count })}</p>
          {withoutEmail > 0 && <Callout iconName="info">{t("issue.withoutEmail", { count: withoutEmail })}</Callout>}
          <p className="tw:text-sm tw:text-ink-soft">{t("issue.door")}</p>
        </div>
      )}
    </BaseModal>
  );
}
