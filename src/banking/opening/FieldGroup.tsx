/*
 * Sets a group of form fields apart under a heading, with the title also as the fieldset's
 * accessible name.
 */
import type { ReactNode } from "react";

interface Props {
  title: string;
  hint?: string;
  /**
   * Stands to the right of the heading and doesn't shrink. A caller may pass `false`, as from a
   * condition, to leave it out.
   */
  action?: ReactNode;
  children: ReactNode;
}

/** Fields that belong together, under a heading and a line. */
export const FieldGroup = ({ title, hint, action, children }: Props) => (
  <fieldset aria-label={title} className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4 tw:border-t tw:border-line tw:pt-4">
    <div className="tw:flex tw:items-start tw:justify-between tw:gap-3">
      <div className="tw:min-w-0">
        <h3 className="tw:text-base tw:font-semibold tw:wrap-anywhere">{title}</h3>
        {hint && <p className="tw:text-sm tw:text-ink-soft">{hint}</p>}
      </div>
      {action && <div className="tw:shrink-0">{action}</div>}
    </div>
    {children}
  </fieldset>
);
