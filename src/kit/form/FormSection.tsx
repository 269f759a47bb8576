/*
 * Frames a group of fields as a titled card. The header appears only with a title or an action, so
 * an icon or subtitle alone shows nothing.
 */
import { useId, type ComponentPropsWithoutRef, type ReactNode } from "react";
import { SectionHeader } from "../layout/SectionHeader";
import type { IconSlot } from "../icons/SlotIcon";
import { Stack } from "../layout/Stack";
import { SurfaceCard } from "../layout/SurfaceCard";

interface FormSectionProps extends Omit<ComponentPropsWithoutRef<"div">, "title"> {
  icon?: IconSlot;
  title?: ReactNode;
  subtitle?: ReactNode;
  rightAction?: ReactNode;
}

/** One titled part of a form; its fields stand in a column. */
export function FormSection({ icon, title, subtitle, rightAction, children, ...rest }: FormSectionProps) {
  // Names the section after its title. Without a title the reference is left off, as it would
  // point at no text.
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
