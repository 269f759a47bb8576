/*
 * Buttons for lists that are edited inside a form: an icon alone for an action on a row, and a
 * labelled one that adds a row.
 */
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";

interface Props {
  icon: "trash" | "plus" | "edit";
  label: string;
  disabled?: boolean;
  /**
   * Only the explanation in the tooltip. The button is blocked by disabled, which is passed
   * separately.
   */
  whyDisabled?: string;
  /** Stands level with the inputs of labelled fields beside it. */
  isBesideFields?: boolean;
  onClick: () => void;
}

/** An action on one row of a list inside a form. */
export function RowButton({ icon, label, whyDisabled, isBesideFields, ...rest }: Props) {
  // The label is the accessible name in either case. The native title gives way to whyDisabled, so
  // that two tooltips don't show at once.
  return (
    <OverlayTrigger tooltip={whyDisabled} placement="left" offsetValue={8}>
      <Button
        {...rest}
        variant="ghost"
        size={isBesideFields ? "icon" : "icon-compact"}
        aria-label={label}
        title={whyDisabled ? undefined : label}
        startIcon={<Icon name={icon} size={16} />}
        className={cn("tw:shrink-0 tw:text-ink-soft", isBesideFields && "tw:mt-6")}
      />
    </OverlayTrigger>
  );
}

export const AddRowButton = (props: { children: string; onClick: () => void }) => (
  <Button {...props} variant="tertiary" size="sm" fitContent startIcon={<Icon name="plus" size={14} />} />
);
