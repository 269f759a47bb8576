/*
 * Toggles a fold of further content with a button that falls back to a translated "learn more"
 * text. One state value drives the button's `aria-expanded`, the caret and the fold.
 */
import { useId, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Caret } from "../icons/Caret";
import { Fold } from "../layout/Fold";

interface DetailAccordionProps {
  trigger?: ReactNode;
  /**
   * Read only at the first render; changing it later neither opens nor closes the fold.
   */
  initiallyOpen?: boolean;
  className?: string;
  children: ReactNode;
}

/** More to read, behind a small link. */
export function DetailAccordion({ trigger, initiallyOpen = false, className, children }: DetailAccordionProps) {
  const { t } = useTranslation();
  // Shared by the fold and the button's `aria-controls`, and distinct for each accordion on a
  // page.
  const id = useId();
  const [isOpen, setOpen] = useState(initiallyOpen);
  return (
    <div className={className}>
      <button
        type="button"
        aria-expanded={isOpen}
        aria-controls={id}
        onClick={() => setOpen(!isOpen)}
        className="tw:inline-flex tw:min-h-6 tw:items-center tw:gap-1 tw:rounded-tag tw:text-sm tw:font-medium tw:text-accent"
      >
        {trigger ?? t("learnMore")}
        <Caret isOpen={isOpen} className="tw:text-current" />
      </button>
      <Fold id={id} isOpen={isOpen} className="tw:pt-2">
        {children}
      </Fold>
    </div>
  );
}
