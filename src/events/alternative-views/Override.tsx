import type { ReactNode } from "react";
import { ReadOnlySection } from "@/kit/layout/ReadOnlySection";
import { useField } from "@/kit/form/useForm";
import { TwCheckbox } from "@/kit/inputs/TwCheckbox";

interface OverrideProps {
  /** The name of the check's value. */
  name: string;
  label: string;
  /** Takes the checking in place of the form, to start the part from the event's own. */
  onCheck?: () => void;
  /** Shows the fields dimmed, not hidden, while the part is the event's own. */
  isAlwaysShown?: boolean;
  children: ReactNode;
}

/** A part of the event's page that a view may override, with its fields while it does. */
export function Override({ name, label, onCheck, isAlwaysShown = false, children }: OverrideProps) {
  const { value, set } = useField<boolean | undefined>(name);
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <TwCheckbox
        label={label}
        checked={!!value}
        className="tw:self-start"
        onChange={({ target }) => (target.checked && onCheck ? onCheck() : set(target.checked))}
      />
      {(value || isAlwaysShown) && (
        <ReadOnlySection disabled={!value} className="tw:flex tw:flex-col tw:gap-4 tw:pb-1 tw:sm:pl-7">
          {children}
        </ReadOnlySection>
      )}
    </div>
  );
}
