/*
 * Draws links to the places on the way, with a chevron after each one that isn't marked as the
 * last. Below the large breakpoint the unmarked crumbs are hidden along with their chevrons, which
 * leaves the current place alone on a narrow screen.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import type { Crumb } from "../navigation/navigation";

/** The way to the current place; `children` draw that place where no crumb is marked as the last. */
export function Breadcrumbs({ crumbs, children }: { crumbs: Crumb[]; children?: ReactNode }) {
  const { t } = useTranslation("nav");
  // Label and path form the key together, so two crumbs may share one of them but not both.
  return (
    <nav aria-label={t("breadcrumbs")} className="tw:flex tw:min-w-0 tw:items-center tw:gap-1.5">
      {crumbs.map(({ label, path, isLast }) => (
        <span
          key={`${label} ${path}`}
          className={cn("tw:flex tw:items-center tw:gap-1.5", isLast ? "tw:min-w-0" : "tw:max-lg:hidden")}
        >
          <Link
            to={path}
            className={cn(
              "tw:truncate tw:rounded-tag",
              isLast ? "tw:font-semibold" : "tw:text-ink-soft tw:hover:text-ink",
            )}
          >
            {label}
          </Link>
          {!isLast && <Icon name="chevron-right" size={14} className="tw:text-ink-disabled" />}
        </span>
      ))}
      {children}
    </nav>
  );
}
