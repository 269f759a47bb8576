/*
 * Draws a compact ghost button whose one label serves as both accessible name and tooltip.
 */
import { Button, type ButtonProps } from "@/kit/actions/Button";

/** A button that shows only an icon. */
export function PanelButton({ label, ...button }: ButtonProps & { label: string }) {
  // The caller's props are spread last, so a className passed in replaces the one here instead of
  // adding to it.
  return (
    <Button
      variant="ghost"
      size="icon-compact"
      aria-label={label}
      title={label}
      className="tw:touch-area tw:size-8 tw:aria-pressed:bg-accent-soft tw:aria-pressed:text-accent"
      {...button}
    />
  );
}
