import type { ComponentProps, ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { TextAreaField } from "@/kit/form/fields";
import { FormDialog, type FormDialogProps } from "./FormDialog";

type ReasonFieldProps = Partial<ComponentProps<typeof TextAreaField>>;

/** Why something is declined, cancelled or undone; blanks are no reason. Its value is `reason` unless named otherwise. */
export function ReasonField({ name = "reason", label, required, ...field }: ReasonFieldProps) {
  const { t } = useTranslation();
  return (
    <TextAreaField
      {...field}
      name={name}
      label={label ?? t("reason.label")}
      required={required ?? t("reason.required")}
    />
  );
}

interface ReasonDialogProps
  extends
    Pick<FormDialogProps<object>, "isOpen" | "title" | "tone" | "cancelLabel" | "restsOn" | "onClose">,
    Pick<ReasonFieldProps, "id" | "label" | "hint" | "placeholder" | "maxLength" | "required" | "disabled"> {
  /** What is about to happen. */
  body?: ReactNode;
  confirmLabel: string;
  /** What belongs in its form beside the field. */
  children?: ReactNode;
  /** Gets the trimmed reason. The dialog closes when it succeeds, and shows its failure. */
  onConfirm: (reason: string) => Promise<unknown>;
}

/** A confirmation that needs a reason. */
export function ReasonDialog(props: ReasonDialogProps) {
  const { isOpen, title, tone, cancelLabel, restsOn, onClose, body, confirmLabel, children, onConfirm, ...field } =
    props;
  return (
    <FormDialog
      {...{ isOpen, title, tone, cancelLabel, restsOn, onClose }}
      isQuestion
      submitLabel={confirmLabel}
      // The title doesn't say whom a kept reason was meant for.
      draftName={false}
      initialValues={{ reason: "" }}
      onSubmit={({ reason }) => onConfirm(reason.trim())}
    >
      {body && <div>{body}</div>}
      <ReasonField {...field} isFirst />
      {children}
    </FormDialog>
  );
}
