/*
 * Puts form fields into a section card, under an optional header whose title also names the
 * section for assistive technology.
 */
import { useId, type ComponentPropsWithoutRef, type ReactNode } from "react";
import { SectionHeader } from "./SectionHeader";
import type { IconSlot } from "./SlotIcon";
import { Stack } from "./Stack";
import { SurfaceCard } from "./SurfaceCard";

export interface FormSectionProps extends Omit<ComponentPropsWithoutRef<"div">, "title"> {
  /**
   * Icon and subtitle show only together with a title or a right action, since these two decide
   * whether there is a header.
   */
  icon?: IconSlot;
  title?: ReactNode;
  subtitle?: ReactNode;
  rightAction?: ReactNode;
}

/** One titled part of a form; its fields stand in a column. */
export function FormSection({ icon, title, subtitle, rightAction, children, ...rest }: FormSectionProps) {
  // Ties the card to its title. Without a title `aria-labelledby` stays off, as it would point at
  // nothing.
  const id = useId();
  return (
    <SurfaceCard as="section" aria-labelledby={title ? id : undefined} {...rest}>
      <Stack>
        {(title || rightAction) && (
          <SectionHeader icon={icon} titleId={id} title={title} subtitle={subtitle} actions={rightAction} />
        )}
        {children}
      </Stack>
    </SurfaceCard>
  );
}
