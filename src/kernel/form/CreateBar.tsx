import { RouteLeavingGuard } from "@/kit/dialogs/RouteLeavingGuard";
import type { ButtonProps } from "@/kit/actions/Button";
import { useForm } from "@/kit/form/useForm";
import { FormFailure, SubmitButton } from "./Form";

/** The last child of a page's `Form` that makes a new record. Its button always shows; leaving with input is asked about. */
export function CreateBar(button: ButtonProps) {
  const { isDirty, isSubmitting } = useForm();
  return (
    <>
      <FormFailure />
      <SubmitButton className="tw:self-end" {...button} />
      <RouteLeavingGuard routerWillLeave={() => isSubmitting || !isDirty} />
    </>
  );
}
