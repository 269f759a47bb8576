/*
 * Asks for a reason and cancels a statement, guarded by the version the user was looking at. A
 * version conflict is held in the dialog: submitting and typing stay disabled until the user picks
 * a way on. A statement that is no longer open, or no longer found, is refreshed instead, and
 * other failures go back to the form.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { recordQuery } from "@/kernel/cache/queries";
import { refresh } from "@/kernel/cache/refresh";
import { ConflictChoice } from "@/kernel/form/ConflictChoice";
import { useConflict } from "@/kernel/form/useConflict";
import { FormDialog } from "@/kernel/form/FormDialog";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useWrite } from "@/kernel/form/useWrite";
import { showToast } from "@/kit/popups/toast";
import { parsePayoutFailure, payoutErrorText } from "../commission/commission-failures";
import { COMMISSION } from "../commission-paths";
import { isReasonValid, PayoutReasonField } from "./PayoutReasonField";
import { CommissionStatement } from "./statement-records";

interface CancelStatementDialogProps {
  path: string;
  statement: CommissionStatement;
  name: string;
  onClose: () => void;
}

export function CancelStatementDialog({ path, statement, name, onClose }: CancelStatementDialogProps) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "statements.cancel" });
  // The cache key of this very statement, so that a held conflict concerns the same entry that the
  // record query reads.
  const { queryKey } = recordQuery({ path, of: CommissionStatement });
  const { conflict, hold } = useConflict(CommissionStatement, queryKey);
  const cancel = useWrite({
    // The version comes from the form's values, not from the statement, so that keepMine can move
    // it. If the form opened at 7 and the server is at 8, keepMine sets 8, leaves the reason as
    // typed, and the next submit expects 8.
    write: ({ version, reason }: { version: number; reason: string }, attempt) =>
      apiClient.post(`${path}/cancel`, { expected_version: version, reason: reason.trim() }, attempt),
    refreshes: { path: COMMISSION },
    success: t("cancelled", { name }),
    failure: payoutErrorText,
  });

  return (
    <FormDialog
      title={t("title", { name })}
      tone="danger"
      submitLabel={t("confirm")}
      cancelLabel={t("keep")}
      draftName={false}
      initialValues={{ version: statement.version, reason: "" }}
      isSubmitDisabled={({ reason }) => !!conflict || !isReasonValid(reason)}
      onClose={onClose}
      onSubmit={(values, { form, keepEditing }) =>
        cancel(values).catch((failure: unknown) => {
          const { code } = parsePayoutFailure(failure);
          if (code !== "statement_not_open" && code !== "statement_not_found") {
            // Typing on is offered only while the server's copy can still be cancelled. Otherwise
            // the sole choice is to load that copy, which here means closing the dialog.
            const isHeld = hold(failure, ({ canCancel, version }) =>
              canCancel
                ? { loadTheirs: form.reset, keepMine: () => form.set("version", version) }
                : { loadTheirs: onClose },
            );
            // The failure wasn't a conflict that could be held, so the form has to get it.
            if (!isHeld) throw failure;
            return keepEditing();
          }
          claimFailure(failure);
          // Of a statement that is gone, the drawer tells as it reads it again.
          if (code === "statement_not_open") showToast(payoutErrorText(failure), "warning");
          // Reached only for the two codes tested above, where the statement on screen is known to
          // be outdated.
          return refresh({ path });
        })
      }
    >
      {({ isSubmitting }) => (
        <>
          <p>{t("body")}</p>
          {conflict && (
            <ConflictChoice
              conflict={conflict}
              texts={{ message: t("conflict"), loadTheirs: t("reload"), keepMine: t("keepEditing") }}
            />
          )}
          <PayoutReasonField texts="statements.cancel" disabled={isSubmitting || !!conflict} />
        </>
      )}
    </FormDialog>
  );
}
