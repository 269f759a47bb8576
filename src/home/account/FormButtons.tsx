/*
 * Submit and cancel buttons that follow the state of the surrounding Formik form, so they must be
 * rendered inside one. While it submits, the submit button shows as loading and cancel is
 * disabled.
 */
import { useFormikContext } from "formik";
import type { MouseEvent } from "react";
import { useTranslation } from "react-i18next";
import { Button, type ButtonProps } from "@/kit/Button";
import { cn } from "@/kit/cn";

// Leaving a field shows its error, which would move the button away between the press and its release.
const keepFocus = (event: MouseEvent) => event.preventDefault();

/**
 * The props are spread last, so a caller can replace any default here, including onMouseDown,
 * which would drop the focus handling.
 */
export function SubmitButton(props: ButtonProps) {
  return <Button type="submit" isLoading={useFormikContext().isSubmitting} onMouseDown={keepFocus} {...props} />;
}

interface Props {
  submitLabel: string;
  cancelLabel?: string;
  onCancel: () => void;
  isDanger?: boolean;
  className?: string;
}

/**
 * With isDanger the submit button takes the secondary look instead of primary.
 */
export function FormButtons({ submitLabel, cancelLabel, onCancel, isDanger, className }: Props) {
  const { t } = useTranslation();
  const { isSubmitting } = useFormikContext();
  return (
    <div className={cn("tw:flex tw:flex-wrap tw:gap-2", className)}>
      <Button variant="tertiary" disabled={isSubmitting} onMouseDown={keepFocus} onClick={onCancel}>
        {cancelLabel ?? t("cancel")}
      </Button>
      <SubmitButton variant={isDanger ? "secondary" : "primary"}>{submitLabel}</SubmitButton>
    </div>
  );
}
