import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { recordQuery } from "@/kernel/cache/queries";
import { refresh } from "@/kernel/cache/refresh";
import { FormDialog } from "@/kernel/form/FormDialog";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useWrite } from "@/kernel/form/useWrite";
import { showToast } from "@/kit/popups/toast";
import { parsePayoutFailure, payoutErrorText } from "../commission-failures";
import { COMMISSION } from "../commission-paths";
import { isReasonValid, PayoutReasonField } from "../PayoutReasonField";
import { CommissionStatement } from "../statement-records";
import { ConflictChoice, useConflict } from "./ConflictChoice";

interface CancelStatementDialogProps {
  path: string;
  statement: CommissionStatement;
  name: string;
  onClose: () => void;
}

export function CancelStatementDialog({ path, statement, name, onClose }: CancelStatementDialogProps) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "statements.cancel" });
  const { queryKey } = recordQuery({ path, of: CommissionStatement });
  const { conflict, hold, settle } = useConflict(CommissionStatement, queryKey, ({ canCancel }) => canCancel);
  const cancel = useWrite({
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
      staysWhileSubmitting
      draftName={false}
      initialValues={{ version: statement.version, reason: "" }}
      isSubmitDisabled={({ reason }) => !!conflict || !isReasonValid(reason)}
      onClose={onClose}
      onSubmit={(values, { keepEditing }) =>
        cancel(values).catch((failure: unknown) => {
          const { code } = parsePayoutFailure(failure);
          if (code !== "statement_not_open" && code !== "statement_not_found") {
            hold(failure);
            return keepEditing();
          }
          claimFailure(failure);
          // Of a statement that is gone, the drawer tells as it reads it again.
          if (code === "statement_not_open") showToast(payoutErrorText(failure), "warning");
          return refresh({ path });
        })
      }
    >
      {({ isSubmitting }) => (
        <>
          <p className="tw:m-0">{t("body")}</p>
          {conflict && (
            <ConflictChoice
              message={t("conflict")}
              conflict={conflict}
              onSettled={conflict.canKeepEditing ? settle : onClose}
            />
          )}
          <PayoutReasonField texts="statements.cancel" disabled={isSubmitting || !!conflict} />
        </>
      )}
    </FormDialog>
  );
}
