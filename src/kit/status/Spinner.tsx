import { useTranslation } from "react-i18next";
import { cn } from "../cn";
import { Icon } from "../icons/Icon";

/** A small sign of work, for a line or a control; `LoadingBar` stands in for a whole section. */
export function Spinner({ size = 16, label, className }: { size?: number; label?: string; className?: string }) {
  const { t } = useTranslation();
  return (
    <output
      aria-label={label ?? t("loading")}
      className={cn("tw:inline-flex tw:align-middle tw:text-ink-faint", className)}
    >
      <Icon name="spinner" size={size} className="tw:animate-spin" />
    </output>
  );
}
