/*
 * Draws the cancel and submit buttons of the surrounding form. Both follow its `isSubmitting`, so
 * the form can't be cancelled from here while a submission runs, and the component has to be
 * rendered where `useForm` finds a form.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { useForm } from "@/kit/form/useForm";

interface Props {
  submitLabel: string;
  cancelLabel?: string;
  onCancel: () => void;
  isDanger?: boolean;
  className?: string;
}

export function FormButtons({ submitLabel, cancelLabel, onCancel, isDanger, className }: Props) {
  const { t } = useTranslation();
  const { isSubmitting } = useForm();
  return (
    <div className={cn("tw:flex tw:flex-wrap tw:gap-2", className)}>
      <Button variant="tertiary" disabled={isSubmitting} onClick={onCancel}>
        {cancelLabel ?? t("cancel")}
      </Button>
      <Button type="submit" variant={isDanger ? "secondary" : "primary"} isLoading={isSubmitting}>
        {submitLabel}
      </Button>
    </div>
  );
}
