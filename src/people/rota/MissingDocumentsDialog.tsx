/*
 * Lists the people who lack documents for a shift, each with what is missing, and asks for a
 * reason to go on. The parent opens it by passing people and closes it by passing null.
 */
import { useStaffDocumentsLabels } from "@/artists/useStaffDocumentsLabels";
import { FormDialog } from "@/kernel/form/FormDialog";
import { ReasonField } from "@/kernel/form/ReasonDialog";
import { comma } from "@/kit/values/sentences";
import type { MissingDocumentsPerson } from "./rota";
import { useNeedLabel } from "./useNeedLabel";

interface MissingDocumentsDialogProps {
  /** Null while nobody lacks anything. */
  people: MissingDocumentsPerson[] | null;
  /**
   * Has to set the people back to null, since nothing in here hides the dialog.
   */
  onClose: () => void;
  /** Gets the trimmed reason. */
  onConfirm: (reason: string) => Promise<unknown>;
}

/** Asks why people are put on a shift although they lack a document for it. */
export function MissingDocumentsDialog({ people, onClose, onConfirm }: MissingDocumentsDialogProps) {
  const { t } = useStaffDocumentsLabels();
  const needLabel = useNeedLabel();
  // Null renders nothing, so the form is mounted afresh with an empty reason each time it opens. A
  // reason made only of spaces keeps the submit button disabled, and the trimmed text is what gets
  // passed on.
  return (
    people && (
      <FormDialog
        size="sm"
        title={t("missing.title", { count: people.length })}
        draftName={false}
        initialValues={{ reason: "" }}
        submitLabel={t("missing.addAnyway")}
        cancelLabel={t("actions.cancel")}
        isSubmitDisabled={({ reason }) => !reason.trim()}
        onSubmit={({ reason }) => onConfirm(reason.trim())}
        onClose={onClose}
      >
        <ul className="tw:flex tw:flex-col tw:gap-2">
          {people.map(({ personName, missing }) => (
            <li key={personName}>
              <strong className="tw:font-medium">{personName}</strong>
              <div className="tw:text-sm tw:text-ink-soft">{missing.map(needLabel).join(comma())}</div>
            </li>
          ))}
        </ul>
        <ReasonField label={t("missing.reason")} hint={t("missing.reasonHint")} rows={2} maxLength={500} isFirst />
      </FormDialog>
    )
  );
}
