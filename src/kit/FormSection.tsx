import { useId, type ComponentPropsWithoutRef, type ReactNode } from "react";
import { cn } from "./cn";

export interface FormSectionProps extends Omit<ComponentPropsWithoutRef<"section">, "title"> {
  icon?: ReactNode;
  title?: ReactNode;
  subtitle?: ReactNode;
  rightAction?: ReactNode;
}

/** One titled part of a form. */
export function FormSection({ icon, title, subtitle, rightAction, className, children, ...rest }: FormSectionProps) {
  const id = useId();
  return (
    <section
      aria-labelledby={title ? id : undefined}
      className={cn("tw:rounded-card tw:border tw:border-line tw:bg-surface tw:p-4 tw:md:p-5", className)}
      {...rest}
    >
      {(title || rightAction) && (
        <div className="tw:mb-4 tw:flex tw:min-h-8 tw:flex-wrap tw:items-center tw:gap-x-3 tw:gap-y-2">
          {icon && <span className="tw:inline-flex tw:shrink-0 tw:text-ink-soft">{icon}</span>}
          <div className="tw:min-w-0 tw:flex-1">
            <h2 id={id} className="tw:text-lg tw:font-semibold tw:text-ink">
              {title}
            </h2>
            {subtitle && <p className="tw:text-sm tw:text-ink-soft">{subtitle}</p>}
          </div>
          {rightAction}
        </div>
      )}
      <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">{children}</div>
    </section>
  );
}
