/*
 * Asks for a reason in a dialog and hands it, trimmed, to `onConfirm` together with the decision.
 * The dialog is open as long as `mode` is set, and `mode.kind` selects its texts and buttons. A
 * decline has one way to submit; an override has two, approve as the main button and decline as
 * the second, and both use the same reason field.
 */
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { ReasonField } from "@/kernel/form/ReasonDialog";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";

type Decision = "approve" | "decline";

export interface DecideMode {
  /** A decline by who was asked, or a decision in their place. */
  kind: "decline" | "override";
  /** How many requests. */
  count?: number;
  /** In whose place. */
  names?: string[];
}

interface DecideModalProps {
  mode: DecideMode | undefined;
  onClose: () => void;
  onConfirm: (decision: Decision, reason: string) => Promise<unknown>;
}

/** Asks why before a request is declined, or decided for somebody else. */
export function DecideModal({ mode, onClose, onConfirm }: DecideModalProps) {
  const { t } = useTranslation("eventApprovals");
  const format = useFormat();
  // The form is unmounted without a mode, so the next request starts again from the empty
  // `initialValues`.
  if (!mode) return null;
  const { kind, count = 1, names = [] } = mode;
  // The main button submits without an intent, the second one with "decline". An override without
  // an intent is thus an approval, while the other kind always gives "decline".
  const isOverride = kind === "override";
  const asked = { count, names: format.and(names) };
  return (
    <FormDialog
      size="sm"
      title={t(`decide.${kind}Title`, asked)}
      submitLabel={t(isOverride ? "decide.approveForThem" : "decide.declineConfirm", asked)}
      draftName={false}
      initialValues={{ reason: "" }}
      onSubmit={({ reason }, { intent }) => onConfirm(isOverride && !intent ? "approve" : "decline", reason.trim())}
      onClose={onClose}
      actions={({ submit, isSubmitting }) =>
        isOverride && (
          <Button variant="secondary" disabled={isSubmitting} onClick={() => submit("decline")}>
            {t("decide.declineForThem", asked)}
          </Button>
        )
      }
    >
      {isOverride ? <Callout>{t("decide.overrideBody", asked)}</Callout> : <p>{t("decide.declineBody", asked)}</p>}
      <ReasonField
        isFirst
        id="approval-reason"
        label={t(`decide.${kind}Reason`)}
        required={t("decide.reasonRequired")}
      />
    </FormDialog>
  );
}
