import { useId, useRef, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { BaseModal, type BaseModalProps } from "@/kit/dialogs/BaseModal";
import { RouteLeavingGuard } from "@/kit/dialogs/RouteLeavingGuard";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import type { FormHandle } from "@/kit/form/useForm";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { FormBody, type FormProps } from "./Form";
import { useCountedForm } from "./open-forms";
import { useDecision } from "./useDecision";
import { dropSecondClick, useFormState } from "./useFormState";
import { useIsBehind } from "./useIsBehind";

export interface FormDialogProps<Values>
  extends
    FormProps<Values>,
    Pick<BaseModalProps, "size" | "isQuestion" | "containerId" | "containerClassName" | "data-walkthrough"> {
  /** Leave it out where the dialog is drawn only while it is open. */
  isOpen?: boolean;
  title: string;
  /** Also called after a successful submit. */
  onClose: () => void;
  /** "Save" by default. */
  submitLabel?: ReactNode | ((values: Values) => ReactNode);
  cancelLabel?: ReactNode;
  /**
   * For a question about a record that colleagues may change under it: what the answer rests on, such as a status. The
   * first press after such a change says so, and sends nothing.
   */
  restsOn?: unknown;
  /** For a submit that destroys something. */
  tone?: "default" | "danger";
  isSubmitDisabled?: boolean | ((values: Values) => boolean);
  /**
   * It can't be closed while it submits, unless it sends files. For other work that may take minutes, say false: the work
   * then goes on without it. Where work would end with it, say true: the browser's Back then asks, too.
   */
  staysWhileSubmitting?: boolean;
  /** Nothing is lost that would be worth a question when the dialog closes with these values. */
  isTrifle?: (values: Values) => boolean;
  /** Further buttons, at the start of the footer. */
  actions?: ReactNode | ((form: FormHandle<Values>) => ReactNode);
}

const holdsFile = (value: unknown): boolean =>
  value instanceof Blob || (typeof value === "object" && Object.values(value ?? {}).some(holdsFile));

/** A form in a dialog. It starts afresh each time it opens, and asks before it throws input away. */
export function FormDialog<Values extends object>({ isOpen = true, ...props }: FormDialogProps<Values>) {
  return isOpen ? <OpenFormDialog {...props} /> : null;
}

function OpenFormDialog<Values extends object>(props: FormDialogProps<Values>) {
  const { title, onClose, submitLabel, cancelLabel, tone, isSubmitDisabled, actions } = props;
  // The record's name may be in the title.
  const { draftName = props.draftPlace ? "" : title } = props;
  const { t } = useTranslation();
  const ownId = useId();
  const id = props.id ?? ownId;
  const question = useConfirm();
  const isClosing = useRef(false);
  useCountedForm();
  const onSubmit = useDecision(props.onSubmit, props.restsOn);
  const state = useFormState({ ...props, onSubmit }, leave);
  const isBehind = useIsBehind(props, state.takeSaved);
  const form = state.handle;

  const mustStay = form.isSubmitting && (props.staysWhileSubmitting ?? !holdsFile(form.values));
  const holdsInput = form.isDirty && !props.isTrifle?.(form.values);

  function leave() {
    isClosing.current = true;
    onClose();
  }

  async function close() {
    if (mustStay) return;
    const request = {
      title: t("unsavedChangesTitle"),
      message: t("unsavedChangesMessage"),
      confirmLabel: t("leave"),
      cancelLabel: t("stay"),
    };
    if (form.isSubmitting || !holdsInput || (await question.confirm({ ...request, tone: "danger" }))) leave();
  }

  return (
    <BaseModal
      isOpen
      title={title}
      containerId={props.containerId}
      containerClassName={props.containerClassName}
      size={props.size}
      isQuestion={props.isQuestion ?? tone === "danger"}
      data-walkthrough={props["data-walkthrough"]}
      shouldCloseOnOverlayClick={false}
      onClose={close}
      additionalContent={
        <>
          {question.dialog}
          {(holdsInput || (form.isSubmitting && props.staysWhileSubmitting)) && (
            <RouteLeavingGuard
              isInDialog
              header={form.isSubmitting ? t("stillSendingTitle") : undefined}
              content={form.isSubmitting ? t("stillSendingMessage") : undefined}
              routerWillLeave={() => isClosing.current || (form.isSubmitting && !props.staysWhileSubmitting)}
            />
          )}
        </>
      }
      actions={
        <>
          {actions && (
            <div className="tw:mr-auto tw:flex tw:flex-wrap tw:gap-2">
              {typeof actions === "function" ? actions(form) : actions}
            </div>
          )}
          <Button variant="tertiary" disabled={mustStay} onClick={close}>
            {cancelLabel ?? t("cancel")}
          </Button>
          {/* Another title is another step, which is read from its top: the button before gives the focus back. */}
          <Button
            key={title}
            type="submit"
            form={id}
            onClick={dropSecondClick}
            variant={tone === "danger" ? "secondary" : "primary"}
            isLoading={form.isSubmitting}
            disabled={
              isBehind || (typeof isSubmitDisabled === "function" ? isSubmitDisabled(form.values) : isSubmitDisabled)
            }
          >
            {(typeof submitLabel === "function" ? submitLabel(form.values) : submitLabel) ?? t("save")}
          </Button>
        </>
      }
    >
      <FormBody {...props} id={id} draftName={draftName} state={state}>
        {isBehind ? <LoadingBar size="sm" /> : props.children}
      </FormBody>
    </BaseModal>
  );
}
