import { RouteLeavingGuard, type RouteLeavingGuardProps } from "@/kit/dialogs/RouteLeavingGuard";
import type { ButtonProps } from "@/kit/actions/Button";
import { useForm } from "@/kit/form/useForm";
import { FormFailure, SubmitButton } from "./Form";
import { useCountedForm } from "./open-forms";

/** The last child of a page's `Form` that makes a new record. Its button always shows; leaving with input is asked about. */
export function CreateBar(button: ButtonProps) {
  return (
    <>
      <FormFailure />
      <SubmitButton className="tw:self-end" {...button} />
      <AskOnLeaving />
    </>
  );
}

/** For a page's `Form` with a button of its own in place of a bar. */
export function AskOnLeaving({ recordParams }: Pick<RouteLeavingGuardProps, "recordParams">) {
  const { isDirty, isSubmitting } = useForm();
  useCountedForm(isDirty);
  return isDirty && <RouteLeavingGuard recordParams={recordParams} routerWillLeave={() => isSubmitting} />;
}
