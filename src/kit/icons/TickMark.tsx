import { Check } from "lucide-react";
import { cn } from "../cn";

/** The picture of a tick box, for an option or menu entry that tells its state itself. */
export function TickMark({ isTicked }: { isTicked: boolean }) {
  return (
    <span
      className={cn(
        "tw:grid tw:size-4 tw:shrink-0 tw:place-items-center tw:rounded-tag tw:border",
        isTicked ? "tw:border-accent tw:bg-accent tw:text-on-accent" : "tw:border-line-strong tw:bg-surface",
      )}
    >
      {isTicked && <Check aria-hidden size={12} strokeWidth={3} />}
    </span>
  );
}
