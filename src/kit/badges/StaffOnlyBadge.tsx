/*
 * Shows a caution-coloured mark with a tooltip that explains it, either as a pill with its title
 * or as a lone icon. It only draws the mark: whether the viewer may see it is for the caller to
 * decide.
 */
import type { Placement } from "@floating-ui/react";
import { useTranslation } from "react-i18next";
import { titled } from "../values/sentences";
import { cn } from "../cn";
import { Icon } from "../icons/Icon";
import { OverlayTrigger } from "../popups/OverlayTrigger";

interface StaffOnlyBadgeProps {
  /**
   * "icon" drops the visible title, but the accessible label still holds it.
   */
  variant?: "pill" | "icon";
  placement?: Placement;
  className?: string;
}

/** Marks what only the platform's staff can see. */
export function StaffOnlyBadge({ variant = "pill", placement = "top", className }: StaffOnlyBadgeProps) {
  const { t } = useTranslation();
  // The second argument is the text shown when the translation has no such key.
  const title = t("staffOnly", "Staff only");
  const hint = t("staffOnlyHint", "Only Kestrune staff can see this. Organisers and their teams don't.");
  return (
    <OverlayTrigger tooltip={hint} placement={placement} offsetValue={6}>
      <span
        role="img"
        aria-label={titled(title, hint)}
        className={cn(
          "staff-only-badge tw:inline-flex tw:h-5 tw:shrink-0 tw:cursor-help tw:items-center tw:justify-center tw:gap-1 tw:rounded-full tw:bg-caution-soft tw:align-middle tw:text-[10px] tw:font-semibold tw:tracking-wide tw:whitespace-nowrap tw:text-caution tw:uppercase",
          variant === "pill" ? "tw:px-2" : "tw:w-5",
          className,
        )}
      >
        <Icon name="security" size={12} />
        {variant === "pill" && title}
      </span>
    </OverlayTrigger>
  );
}
