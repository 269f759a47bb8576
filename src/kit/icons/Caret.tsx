import { cn } from "../cn";
import { Icon } from "./Icon";

/** Points down while something is shut and up while it is open. */
export function Caret({ isOpen, className }: { isOpen: boolean; className?: string }) {
  return (
    <Icon
      name="caret-down"
      className={cn("tw:text-ink-faint tw:transition-transform tw:duration-200", isOpen && "tw:rotate-180", className)}
    />
  );
}
